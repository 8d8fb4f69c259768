/*
 * Puts up a title built in code, so that it needs no scene, and then opens the asset database and
 * loads the launcher scene from it. Nothing is shown if the game's logic fails to initialize.
 */
using Kelvarin.Data;
using Kelvarin.Engine;
using Kelvarin.Game;
using Script.AssetManagers;

namespace Kelvarin.Desktop;

/// <summary>What stands on the screen until the game's own scenes are there.</summary>
static class FirstScene
{
    const string Launcher = "diarylaunch";

    public static void Show()
    {
        if (!Logic.Initialize()) return;
        var canvas = new SceneObject("canvas");
        canvas.Add<Canvas>();
        var title = new SceneObject("title", canvas).Add<Label>();
        title.RectTransform.Size = new(1000, 300);
        (title.Text, title.FontSize, title.FontStyle, title.Alignment) = ("Kelvarin", 150, FontStyle.Bold, Alignment.Center);
        title.Color = Color.Parse("#EEF1FF");

        AssetManager.InitDatabase();
        // Without a positive update time the launcher isn't loaded, and the title stays.
        if (AssetManager.GetResourceUpdateTime(Launcher.Scene()) > 0) Launcher.LoadScene();
    }
}
