/*
 * Builds a cinema set with a flying dragon and one video player, whose film can be drawn in the
 * scene or on the far or near plane of the stage's camera. The three buttons switch the player's
 * RenderMode and start it, the slider sets its speed, and its Ended event reports to the label the
 * buttons also write to.
 */
using System.Numerics;
using Kelvarin.Engine;
using Script.AssetManagers;

namespace Kelvarin.Desktop.Gallery;

/// <summary>A film on a wall, behind the world or in front of it, and a sound that comes from where its dragon flies.</summary>
[GalleryPage("cinema", "影院", NeedsContent = true)]
static class CinemaPage
{
    public static void Build(SceneObject page)
    {
        var stage = page.AddStage();
        var camera = stage.Camera;
        (camera.Transform.Position, camera.FieldOfView) = (new(0, 1.4f, -9), 50);
        // The listener sits on the camera, so the sound's left and right agree with the picture.
        camera.Object.Add<AudioListener>();
        var set = stage.Spawn("GalleryCinema");
        stage.Spawn("DragonFireYoung").SetParent(set.Find("flight"));

        // The camera and its alpha are set once here, so the mode buttons have only RenderMode to
        // change.
        var film = set.GetInChildren<VideoPlayer>()!;
        (film.TargetCamera, film.TargetCameraAlpha) = (camera, 0.6f);
        film.Source = Path.Combine(AssetManager.VideoPath, "opening.mp4");

        var panel = page.Area("panel", 48, 1276, 984, 330, Parts.Panel).Object;
        var told = panel.Text("小火龙在哪边，声音就在哪边。", 48, 24, 888, 72, 34, Look.Haze, name: "told");
        void Mode(int index, string name, string caption, VideoRenderMode mode) =>
            panel.Button(name, caption, 48 + index * 304, 112, 280, Parts.PlainButton, () =>
            {
                film.RenderMode = mode;
                film.Play();
                told.Text = $"影片放在{caption}";
            }, 80);
        Mode(0, "wall", "墙上", VideoRenderMode.Renderer);
        Mode(1, "far", "天边", VideoRenderMode.CameraFarPlane);
        Mode(2, "near", "眼前", VideoRenderMode.CameraNearPlane);
        // Added before the first Play, so that a film that fails at once is reported too.
        film.Ended.Add(wasShown => told.Text = wasShown ? "影片放完了" : "这台电脑放不了影片");
        film.Play();

        panel.Text("快慢", 48, 222, 160, 88, 36);
        // The share from 0 to 1 becomes a speed from 0.5 to 1.5; the starting share of 0.5 gives
        // normal speed.
        panel.Slider("speed", 200, 222, 724, 0.5f, share => film.PlaybackSpeed = 0.5f + share);
    }
}
