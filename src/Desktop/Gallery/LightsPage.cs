/*
 * Shows a lit scene behind a panel of six switches. Build creates the stage first, because its
 * camera and its Spawn are needed for the rest, then aims the camera, spawns the set and gives the
 * world's Cameras part a light map. Each switch changes the set, the camera or that shared part
 * directly, and reports it in one label.
 */
using Kelvarin.Data;
using Kelvarin.Engine;
using Script.AssetManagers;

namespace Kelvarin.Desktop.Gallery;

/// <summary>Solids under three kinds of light, with projected shadows, a light map, sky, fog, a scrolling texture and a monitor.</summary>
[GalleryPage("lights", "灯光", NeedsContent = true)]
static class LightsPage
{
    public static void Build(SceneObject page)
    {
        var stage = page.AddStage();
        var (camera, cameras) = (stage.Camera, page.World.Part<Cameras>());
        (camera.Transform.Position, camera.FieldOfView) = (new(0, 5, -13), 50);
        camera.Transform.LookAt(new(0, 0.1f, 0));
        var set = stage.Spawn("GalleryLights");
        cameras.LightMaps = [AssetManager.RequireTexture2D("gallery_pool", null)];
        var fog = new FogData { FogMode = FogMode.Linear, FogColor = Color.Parse("#8A549E"), FogStartDistance = 9, FogEndDistance = 20 };

        var panel = page.Area("panel", 48, 1276, 984, 330, Parts.Panel).Object;
        var told = panel.Text("屏幕里是另一台相机看到的画面。", 48, 24, 888, 72, 34, Look.Haze, name: "told");
        void Option(int index, string name, string caption, bool isOn, Action<bool> apply)
        {
            // Three switches to a row: index 4 lands in column 1 of row 1, at left 352 and top
            // 216.
            float left = 48 + index % 3 * 304, top = 116 + index / 3 * 100;
            panel.Text(caption, left, top, 160, 64, 34);
            panel.Switch(name, left + 124, top, isOn, on =>
            {
                apply(on);
                told.Text = $"{caption}已{(on ? "打开" : "关闭")}";
            });
        }

        // The names looked up here and below must exist in the GalleryLights template; they are
        // searched for at each flip.
        Option(0, "shadow switch", "影子", true, on => set.Find("shadows")!.IsActive = on);
        Option(1, "lamp switch", "彩灯", true, on => set.Find("lamp")!.IsActive = set.Find("spot")!.IsActive = on);
        Option(2, "fog switch", "雾", false, on => cameras.Fog = on ? fog : null);
        Option(3, "smooth switch", "平滑", true, on => camera.SmoothEdges = on);
        Option(4, "scale switch", "省电", false, on => camera.SoftwareScale = on ? 0.5f : 1);
        // Inverted, because the switch says "running" while the field says "paused".
        Option(5, "belt switch", "传送带", true, on => set.GetInChildren<UVAnimation>()!.pauseTimer = !on);
    }
}
