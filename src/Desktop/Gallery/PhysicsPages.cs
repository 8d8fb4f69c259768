/*
 * Builds a 3D pinball table and a 2D box of crates, both run by physics. Controls don't animate
 * anything themselves: they set the flipper's target, or the disc's velocity or position, and the
 * simulation carries on from there. Contacts come back through ContactCallback, which hands them
 * to a delegate that the page has set; it changes the status text or, at the drain, sends a ball
 * back to the top.
 */
using System.Numerics;
using Kelvarin.Data;
using Kelvarin.Engine;

namespace Kelvarin.Desktop.Gallery;

/// <summary>Balls roll down a tilted table onto a flipper, which a key or a finger raises.</summary>
[GalleryPage("table", "弹珠")]
static class TablePage
{
    /// <summary>
    /// In the table's own coordinates, near the raised end; used for the first start and, turned
    /// into world space, for each return.
    /// </summary>
    static readonly Vector3 Start = new(-2.5f, 0.5f, 6);

    public static void Build(SceneObject page)
    {
        var stage = page.AddStage();
        stage.Camera.Transform.Position = new(0, 22.5f, -14);
        stage.Camera.Transform.LookAt(new(0, 0, -0.6f));
        stage.Camera.FieldOfView = 50;
        stage.Add<Light>("sun").Transform.LocalAngles = new(55, 30, 0);
        var cube = MeshShapes.Cube().ToMesh("cube");
        var sphere = MeshShapes.Sphere().ToMesh("sphere");
        var table = new SceneObject("table", stage.Root);
        // The tilt makes the balls roll towards negative z. Parts below are children of the table,
        // so their places can be given as if it lay flat.
        table.Transform.LocalAngles = new(-25, 0, 0);

        SceneObject Solid(string name, Vector3 at, Vector3 size, Color color, bool isRound = false, SceneObject? parent = null)
        {
            var renderer = stage.Add<MeshRenderer>(name, at, parent ?? table);
            renderer.Mesh = isRound ? sphere : cube;
            renderer.Color = color;
            // The meshes and colliders are left at their own size, so this scale sizes the picture
            // and the collision alike.
            renderer.Transform.LocalScale = size;
            renderer.Object.Add(isRound ? new SphereCollider() : new BoxCollider());
            return renderer.Object;
        }

        var rail = Color.Parse("#8A7BD8");
        Solid("floor", new(0, -0.5f, 0), new(11, 1, 17), Color.Parse("#3A4488"));
        Solid("left rail", new(-5.2f, 0.4f, 0), new(0.6f, 1, 17), rail);
        Solid("right rail", new(5.2f, 0.4f, 0), new(0.6f, 1, 17), rail);
        Solid("top rail", new(0, 0.4f, 8.2f), new(9.8f, 1, 0.6f), rail);
        Solid("guide", new(-3.6f, 0.4f, -3.9f), new(3.6f, 1, 0.4f), rail).Transform.LocalAngles = new(0, 32, 0);
        // An unseen lid from y 1.2 to 2.2. The floor's top is at 0 and a ball is 1 high, so it
        // rolls freely with 0.2 to spare but can't jump over the rails, which end at 0.9.
        table.Add(new BoxCollider { Center = new(0, 1.7f, 0), Size = new(11, 1, 17) });
        // Maximum takes the higher bounciness of the two partners, so a bumper throws a ball back
        // by 0.9 even if the ball's own material is duller.
        var bouncy = new PhysicsMaterial { Bounciness = 0.9f, BounceCombine = MaterialCombine.Maximum };
        foreach (var at in (Vector3[])[new(-2.2f, 0.5f, 2.5f), new(2.2f, 0.5f, 3.5f), new(0.4f, 0.5f, 0.4f)])
            Solid("bumper", at, new(1.5f), Color.Parse("#FF7FA8"), isRound: true).Get<Collider3D>()!.Material = bouncy;

        var flipper = stage.Add<Flipper>("flipper", new(-2.1f, 0.45f, -5), table);
        // Kinematic: the flipper follows its angle from code and isn't pushed away by the balls or
        // pulled down by gravity.
        flipper.Object.Add(new Body3D { IsKinematic = true });
        // Centred at x 2 with a length of 4, the blade reaches from 0 to 4, so it swings about its
        // end rather than its middle. The flipper itself stays unscaled, or the blade would be
        // stretched with it.
        Solid("blade", new(2, 0, 0), new(4, 0.9f, 0.5f), Color.Parse("#FFB84F"), parent: flipper.Object);
        for (int i = 0; i < 5; i++) Solid("ball", Start, Vector3.One, Color.White, isRound: true).Add<Body3D>();

        var bar = page.Area("bar", 24, 24, 1032, 112, Parts.Panel).Object;
        var status = bar.Text("球正在滚下来", 36, 0, 640, 112);
        bar.Text("轮廓", 784, 0, 100, 112, 32, Look.Haze);
        bar.Switch("outlines", 872, 24, false, isOn => page.World.Part<Gizmos>().IsShown = isOn);
        flipper.Object.Add<ContactCallback>().Begun = _ => status.Text = "球碰到了挡板";
        var drain = stage.Add<ContactCallback>("drain", new(0, 0, -10.5f), table);
        // Reaches from z -12 to -9, while the floor ends at -8.5, so a ball first leaves the
        // table. The great width and height also catch balls that come off at an angle.
        drain.Object.Add(new BoxCollider { Size = new(40, 20, 3), IsTrigger = true });
        drain.Begun = contact =>
        {
            var ball = contact.Other.Get<Body3D>()!;
            // Body positions are in world space, whereas Start belongs to the tilted table.
            ball.Position = table.Transform.ToWorldPoint(Start);
            // Replaces the speed gained in falling; otherwise the ball would keep it at the top.
            ball.Velocity = Vector3.UnitX * 3;
        };

        // The click does nothing, as it comes with the release. The flipper has to follow press
        // and release separately, which the event trigger below does.
        var button = page.Button("flip", "挡板", 48, 1460, 288, Parts.MainButton, () => { });
        button.Object.Add(new KeyBinding { Key = Key.Space, AlternateKey = Key.Left });
        var state = page.Text("挡板已放下", 372, 1460, 400, 112, 34, Look.Haze);
        void Raise(bool isRaised)
        {
            flipper.IsRaised = isRaised;
            state.Text = isRaised ? "挡板已抬起" : "挡板已放下";
        }

        var events = button.Object.Add<EventTrigger>();
        events.On(PointerEventKind.Down).Add(_ => Raise(true));
        events.On(PointerEventKind.Up).Add(_ => Raise(false));
    }

    internal sealed class Flipper : Component
    {
        const float RestAngle = 25, DegreesPerSecond = 420;

        float _angle = RestAngle;

        public bool IsRaised { get; set; }

        protected override void OnFixedStep()
        {
            // The most it may turn in one step. With a step of 0.02 s that is 8.4 degrees, so the
            // full swing of 50 takes six steps; the clamp lets the last one end exactly on the
            // target.
            float most = DegreesPerSecond * World.Clock.FixedStep;
            _angle += Math.Clamp((IsRaised ? -RestAngle : RestAngle) - _angle, -most, most);
            Transform.LocalAngles = new(0, _angle, 0);
        }
    }
}

/// <summary>2D bodies and an area, shown by their outlines: the stick moves a disc that pushes crates about.</summary>
/// <remarks>The stick measures the game's canvas, which is only there together with the content.</remarks>
[GalleryPage("bodies", "碰撞", NeedsContent = true)]
static class BodiesPage
{
    public static void Build(SceneObject page)
    {
        var stage = page.AddStage();
        stage.Camera.Transform.Position = new(0, -1.5f, -16);
        // Nothing on this stage has a picture, so without the outlines it would look empty.
        page.World.Part<Gizmos>().IsShown = true;
        // Two nested rings: the inner one cuts a hole into the outer, which leaves a wall 0.4
        // thick around the crates and the disc.
        stage.Add<PolygonCollider2D>("walls").Points = [Square(5), Square(4.6f)];
        for (int i = 0; i < 4; i++)
        {
            var crate = stage.Add<BoxCollider2D>("crate", new(i * 1.6f - 2.2f, 1.6f, 0));
            // Seen from above, so there is no gravity; the drag brings a pushed crate to rest.
            crate.Object.Add(new Body2D { GravityScale = 0, Drag = 4, AngularDrag = 4 });
        }
        var disc = stage.Add<CircleCollider2D>("disc", new(-2, -2, 0)).Object.Add<Body2D>();
        disc.GravityScale = 0;

        var status = page.Area("bar", 24, 24, 1032, 112, Parts.Panel).Object.Text("走进黄色区域", 36, 0, 900, 112);
        var area = stage.Add<ContactCallback>("area", new(3.2f, -2, 0));
        area.Object.Add(new BoxCollider2D { Size = new(2.4f), IsTrigger = true });
        area.Begun = _ => status.Text = "进入了区域";
        GalleryStick.Add(page, "回中间", way => disc.Velocity = way * 5).Clicked.Add(() => disc.Position = default);
    }

    static Vector2[] Square(float half) => [new(-half, -half), new(half, -half), new(half, half), new(-half, half)];
}

/// <summary>
/// Lets a page answer contacts with a lambda, in 3D as in 2D. It must sit on the object that
/// receives the contact; while Begun is null, contacts are ignored.
/// </summary>
sealed class ContactCallback : Component, IContactBegin
{
    public Action<Contact>? Begun { get; set; }

    public void OnContactBegin(Contact contact) => Begun?.Invoke(contact);
}
