using System.Numerics;
using Kelvarin.Engine;

namespace Kelvarin.Desktop.Gallery;

/// <summary>A figure walks a tiled room under a follow camera, while a pack that is run by behaviour trees finds its way to it.</summary>
[GalleryPage("room", "房间", NeedsContent = true)]
static class RoomPage
{
    const float Speed = 4;

    public static void Build(SceneObject page)
    {
        var stage = page.AddStage();
        stage.Camera.SortAxis = Vector3.UnitY;
        stage.Camera.Object.Add<CameraBrain>();
        var room = stage.Spawn("TiledRoom");
        var hero = room.Find("hero")!.Get<Body2D>()!;
        var pack = room.Find("pack")!.GetAllInChildren<BehaviourTree>();
        foreach (var hunter in pack) hunter.SetVariable("Home", hunter.Transform.Position);

        var bar = page.Area("bar", 24, 24, 1032, 112, Parts.Panel).Object;
        var status = page.Add<RoomStatus>();
        (status.Hero, status.Pack, status.Map) = (hero, pack, room.GetInChildren<Tilemap>()!);
        status.Label = bar.Text("", 36, 0, 640, 112);
        bar.OutlineSwitch("网格");

        bool isHunting = false;
        var hunt = GalleryStick.Add(page, "来追我", way => Walk(hero, way));
        var caption = hunt.Object.GetInChildren<Label>()!;
        hunt.Clicked.Add(() =>
        {
            isHunting = !isHunting;
            foreach (var hunter in pack) hunter.SendEvent(isHunting ? "Hunt" : "Rest");
            caption.Text = isHunting ? "回去吧" : "来追我";
        });
    }

    internal static void Walk(Body2D hero, Vector2 way)
    {
        // The stick also reports its release while the page is being destroyed.
        if (hero.IsDestroyed) return;
        hero.Velocity = way * Speed;
        hero.Get<Animator>()!.SetBool("walk", way != Vector2.Zero);
        if (way.X != 0) hero.Object.Find("body")!.Get<SpriteRenderer>()!.FlipX = way.X < 0;
    }

    /// <summary>Says on which cell the figure stands and how many of the pack are with it.</summary>
    internal sealed class RoomStatus : Component
    {
        const float Near = 2;

        (Data.Vector2i Cell, int Caught)? _shown;

        public Component Hero { get; set; } = null!;
        public List<BehaviourTree> Pack { get; set; } = [];
        public Tilemap Map { get; set; } = null!;
        public Label Label { get; set; } = null!;

        protected override void OnLateFrame()
        {
            var position = Hero.Transform.Position;
            int caught = 0;
            foreach (var hunter in Pack)
                if (Vector3.Distance(hunter.Transform.Position, position) < Near) caught++;
            var cell = Map.WorldToCell(position);
            if (_shown == (cell, caught)) return;
            _shown = (cell, caught);
            Label.Text = $"第 {cell.X} 列 第 {cell.Y} 行 · 追上 {caught} / {Pack.Count}";
        }
    }
}
