using Kelvarin.Engine;
using Kelvarin.Game;

namespace Kelvarin.Desktop.Gallery;

/// <summary>
/// A dragon circles a podium, and the camera blends between a wide shot, one that aims at it, one that follows it, and one that keeps it
/// in view together with a pearl.
/// </summary>
[GalleryPage("rig", "镜头", NeedsContent = true)]
static class RigPage
{
    static readonly (string Name, string Caption)[] Shots = [("wide", "全景"), ("aim", "注视"), ("follow", "跟随"), ("group", "同框")];

    public static void Build(SceneObject page)
    {
        var stage = page.AddStage();
        stage.Camera.BackgroundColor = Look.Dusk;
        var brain = stage.Camera.Object.Add<CameraBrain>();
        var rig = stage.Spawn("GalleryRig");
        var dragon = stage.Spawn("DragonFireGrown");
        dragon.SetParent(rig.Find("orbit/rider")!);
        dragon.Transform.LocalPosition = default;
        dragon.Transform.LocalAngles = default;
        dragon.Transform.LocalScale = new(1);
        dragon.Add<AnimatorBehaviour>().PlayFlyAnimation();

        var status = page.Area("bar", 24, 24, 1032, 112, Parts.Panel).Object.Text("", 36, 0, 900, 112);
        var captions = Shots.ToDictionary();
        brain.CameraActivatedEvent.Add(change => status.Text = $"当前镜头：{captions[change.Incoming.Object.Name]}");
        var shots = rig.Find("shots")!.Children;
        void Show(string name)
        {
            foreach (var shot in shots) shot.IsActive = shot.Name == name;
        }

        var look = Parts.PlainButton with { Top = Look.Ink, Bottom = Look.Ink };
        foreach (var (i, (name, caption)) in Shots.Index())
        {
            var button = page.Button(name, caption, 48 + i * 252, 1496, 228, look, () => Show(name));
            button.Caption!.Color = Look.Mist;
            button.Object.Add(new KeyBinding { Key = Key.Digit1 + (byte)i });
        }
    }
}
