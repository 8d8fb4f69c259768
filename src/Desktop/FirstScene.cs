using Kelvarin.Data;
using Kelvarin.Engine;

namespace Kelvarin.Desktop;

/// <summary>What stands on the screen until the game's own scenes are there.</summary>
static class FirstScene
{
    public static void Show()
    {
        var canvas = new SceneObject("canvas");
        canvas.Add<Canvas>();
        var title = new SceneObject("title", canvas).Add<Label>();
        title.RectTransform.Size = new(1000, 300);
        (title.Text, title.FontSize, title.FontStyle, title.Alignment) = ("Kelvarin", 150, FontStyle.Bold, Alignment.Center);
        title.Color = Color.Parse("#EEF1FF");
    }
}
