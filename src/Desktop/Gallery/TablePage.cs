using System.Numerics;
using Kelvarin.Engine;

namespace Kelvarin.Desktop.Gallery;

/// <summary>Balls roll down a tilted table onto two flippers, which keys or fingers raise.</summary>
[GalleryPage("table", "弹珠", NeedsContent = true)]
static class TablePage
{
    static readonly Vector3 LaunchPoint = new(-6.4f, 0.5f, 16);

    public static void Build(SceneObject page)
    {
        var stage = page.AddStage();
        var table = stage.Spawn("GalleryTable").Find("table")!;
        stage.Camera.FieldOfView = 32;
        stage.Camera.Transform.Position = table.Transform.ToWorldPoint(new(0, 56, -12));
        stage.Camera.Transform.LookAt(table.Transform.ToWorldPoint(new(0, 0, 12)));

        var bar = page.Area("bar", 24, 24, 1032, 112, Parts.Panel).Object;
        var status = bar.Text("球正在滚下来", 36, 0, 640, 112);
        bar.OutlineSwitch("轮廓");
        table.Find("drain")!.Add<ContactCallback>().Begun = contact => Launch(contact.Other.Get<Body3D>()!, table.Transform);

        var flippers = table.Children.Where(child => child.Name == "flipper").ToList();
        AddFlipper(page, flippers[0], "left", "左挡板", 48, -56, new KeyBinding { Key = Key.Left, AlternateKey = Key.A });
        AddFlipper(page, flippers[1], "right", "右挡板", 744, 56, new KeyBinding { Key = Key.Right, AlternateKey = Key.D });
        foreach (var flipper in flippers) flipper.Add<ContactCallback>().Begun = _ => status.Text = "球碰到了挡板";
    }

    static void Launch(Body3D ball, Transform table)
    {
        ball.Position = table.ToWorldPoint(LaunchPoint);
        ball.Velocity = table.Forward * ball.World.Random.Range(12f, 26f);
    }

    static void AddFlipper(SceneObject page, SceneObject blade, string name, string caption, float x, float swing, KeyBinding keys)
    {
        var flipper = blade.Add<SwingingBlade>();
        var button = page.Button(name, caption, x, 1496, 288, Parts.MainButton, () => { });
        button.Object.Add(keys);
        var label = button.Object.GetInChildren<Label>()!;
        var events = button.Object.Add<EventTrigger>();
        events.On(PointerEventKind.Down).Add(_ => (flipper.Swing, label.Text) = (swing, "已抬起"));
        events.On(PointerEventKind.Up).Add(_ => (flipper.Swing, label.Text) = (0, caption));
    }

    /// <summary>Turns its kinematic body by the transform, once a frame.</summary>
    internal sealed class SwingingBlade : Component
    {
        const float DegreesPerSecond = 600;

        float _restAngle, _swung;

        /// <summary>Degrees from the rest pose to the one that it is heading for.</summary>
        public float Swing { get; set; }

        protected override void OnWake() => _restAngle = Transform.LocalAngles.Y;

        protected override void OnFrame()
        {
            float most = DegreesPerSecond * World.Clock.Delta;
            _swung += Math.Clamp(Swing - _swung, -most, most);
            Transform.LocalAngles = new(0, _restAngle + _swung, 0);
        }
    }
}
