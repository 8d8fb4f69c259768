/*
 * Builds a gallery page around a spawned yard whose objects are looked up by name, so the names
 * here must match those in the yard. The stick moves the hero, contacts with the rug switch the
 * close-up object on and off, and the button sends the crane off through Messenger. Rug and crane
 * write to the same status text, so the latest event replaces the other's message.
 */
using System.Numerics;
using Kelvarin.Engine;

namespace Kelvarin.Desktop.Gallery;

/// <summary>
/// A figure pushes 2D bodies about. On the rug, which is a trigger, the camera blends to a close-up; the action key calls a crane that
/// follows its path by <see cref="PathLerp"/>.
/// </summary>
[GalleryPage("bodies", "碰撞", NeedsContent = true)]
static class BodiesPage
{
    const string Invitation = "推开杂物，走上地毯";

    public static void Build(SceneObject page)
    {
        var stage = page.AddStage();
        stage.Camera.SortAxis = Vector3.UnitY;
        stage.Camera.Object.Add<CameraBrain>();
        var yard = stage.Spawn("GalleryYard");
        var hero = yard.Find("hero")!.Get<Body2D>()!;

        var bar = page.Area("bar", 24, 24, 1032, 112, Parts.Panel).Object;
        var status = bar.Text(Invitation, 36, 0, 440, 112);
        bar.OutlineSwitch("轮廓");
        var pixels = new PixelPerfectCamera { IsEnabled = false, AssetsPPU = 16, RefResolutionX = 160, RefResolutionY = 200 };
        pixels.UpscaleRT = true;
        stage.Camera.Object.Add(pixels);
        bar.Text("像素", 504, 0, 100, 112, 32, Look.Haze);
        bar.Switch("pixels", 592, 24, false, isOn => pixels.IsEnabled = isOn);

        var closeUp = yard.Find("close-up")!;
        // Other bodies can be pushed onto the rug too; only the hero's contacts count.
        void OnRug(Contact contact, bool isOn)
        {
            // Contacts also end when the page is destroyed.
            if (contact.Other.Object != hero.Object || closeUp.IsDestroyed) return;
            closeUp.IsActive = isOn;
            status.Text = isOn ? "走上了地毯" : Invitation;
        }

        var rug = yard.Find("area")!.Add<ContactCallback>();
        rug.Begun = contact => OnRug(contact, true);
        rug.Ended = contact => OnRug(contact, false);

        var crane = yard.Find("crane")!.Add<Messenger>();
        crane.Arrived = () => status.Text = "纸鹤到了";
        // The crane is sent to a point one unit to the left of where the hero stands at the click;
        // it doesn't follow him afterwards.
        GalleryStick.Add(page, "叫纸鹤", way => RoomPage.Walk(hero, way)).Clicked.Add(() => crane.Call(hero.Position - Vector2.UnitX));
    }

    internal sealed class Messenger : Component
    {
        PathLerp _follower = null!;

        public Action? Arrived { get; set; }

        public void Call(Vector2 point) => _follower.Destination = point;

        /// <summary>
        /// The object must already have its PathLerp when this component wakes, and Call works only
        /// after that.
        /// </summary>
        protected override void OnWake() => _follower = Get<PathLerp>()!;

        protected override void OnFrame()
        {
            if (!_follower.ReachedEndOfPath) return;
            // Cleared before the callback, so that a handler that calls the crane again keeps its
            // new destination.
            _follower.Destination = null;
            Arrived?.Invoke();
        }
    }
}
