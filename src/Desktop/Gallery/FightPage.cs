/*
 * Shows a spawned fight scene through that scene's own camera, above a bar with a speed slider and
 * a button for the frame counter. The slider scales the clock of the page's world, and the button
 * creates the counter or destroys the one that is shown.
 */
using Kelvarin.Engine;
using Kelvarin.Game;

namespace Kelvarin.Desktop.Gallery;

/// <summary>The staged fight that <c>./bench models</c> measures. Its animators run in game time, which the slider scales.</summary>
[GalleryPage("fight", "战斗", NeedsContent = true)]
static class FightPage
{
    public static void Build(SceneObject page)
    {
        var stage = page.AddStage();
        // The fight's camera takes over the stage camera's part of the screen before that camera
        // is switched off.
        stage.Spawn("FightSample").GetInChildren<Camera>()!.Rect = stage.Camera.Rect;
        stage.Camera.IsEnabled = false;

        var bar = page.Area("bar", 48, 1500, 984, 108, Parts.Panel with { Radius = 54 }).Object;
        var speed = bar.Text("速度 1.0", 44, 0, 180, 108, 34, name: "speed_text");
        bar.Slider("speed", 240, 10, 500, 0.5f, share =>
        {
            // A share of 0 stops game time, 0.5 is normal speed and 1 is double.
            page.World.Clock.Scale = 2 * share;
            speed.Text = FormattableString.Invariant($"速度 {2 * share:0.0}");
        });
        ShowFPS? counter = null;
        bar.Button("show_fps", "帧率", 790, 14, 170, Parts.PlainButton, ToggleCounter, 80);

        void ToggleCounter()
        {
            // Live also rules out a counter that was destroyed elsewhere, so the next press makes
            // a new one.
            if (counter.Live() is { } shown) shown.Object.Destroy();
            else counter = ShowFPS.Begin();
        }
    }
}
