namespace Kelvarin.Game;

/// <summary>The character who lives on a wallpaper.</summary>
public partial class CharacterProxy : Component
{
    [Stored] public int sceneNo;

    /// <summary>An empty name: nobody.</summary>
    public void ShowModel(string model) { }

    public void SetVisible(bool visible) { }

    /// <summary>A finger beside the icons, at this point of the screen; whoever is shown may follow it.</summary>
    public static void TouchBegan(Vector2 point) { }

    public static void TouchMoved(Vector2 point) { }

    public static void TouchEnded(Vector2 point) { }
}
