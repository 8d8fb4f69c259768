using Kelvarin.Data;
using Kelvarin.Engine;

namespace Kelvarin.Game;

/// <summary>The character who lives on a wallpaper.</summary>
public partial class CharacterProxy : Component
{
    [Stored] public int sceneNo;

    /// <summary>An empty name: nobody.</summary>
    public void ShowModel(string model) { }

    public void SetVisible(bool visible) { }
}
