/*
 * Fills three independent panels: wells whose contents adapt to a changing height, a pair of
 * buttons faded and locked through one CanvasGroup, and a paper plane that follows a path. Stripes
 * paints the texture that scrolls in one of the wells. The plane's path and the bump on arrival
 * are components created with AutoPlay off; the buttons start the path, and its completion starts
 * the bump.
 */
using System.Numerics;
using Kelvarin.Data;
using Kelvarin.Engine;

namespace Kelvarin.Desktop.Gallery;

/// <summary>Pictures and a text that adapt to their room, a group that is faded and locked, and tweens as templates set them up.</summary>
[GalleryPage("extras", "更多", Order = 7)]
static class ExtrasPage
{
    public static void Build(SceneObject page)
    {
        BuildRoom(page.Area("room", 48, 20, 984, 590, Parts.Panel).Object);
        BuildGroup(page.Area("group", 48, 642, 984, 400, Parts.Panel).Object);
        BuildFlight(page.Area("flight", 48, 1074, 984, 520, Parts.Panel).Object);
    }

    static void BuildRoom(SceneObject panel)
    {
        // Well reads the count of this list to place the next one, so the third stands at 36 + 2 *
        // 234 = 504. The slider later resizes all that were collected.
        var wells = new List<RectTransform>();
        SceneObject Well(string name, string caption)
        {
            float left = 36 + wells.Count * 234;
            panel.Text(caption, left, 404, 210, 48, 30, Look.Haze, Alignment.Center);
            wells.Add(panel.Area(name, left, 48, 210, 330, Parts.Well).RectTransform);
            var inside = wells[^1].Object.Box("inside", 0, 0, 10, 10);
            inside.Rect!.Pivot = new(0.5f);
            inside.Rect.Fill(15, 15, 15, 15);
            return inside;
        }

        var tiled = Well("tiled", "平铺").Add<Image>();
        (tiled.Sprite, tiled.Type, tiled.Color) = (Paint.Sign(Parts.Star, 52, 0), ImageType.Tiled, Look.Sky);
        var whole = Well("aspect", "不变形").Add<Image>();
        (whole.Sprite, whole.PreserveAspect, whole.Color) = (Paint.Sign(Parts.Star, 180, 0), true, Look.Lamp);
        var raw = Well("raw", "纹理").Add<RawImage>();
        raw.Texture = Stripes();
        // Moves the texture sideways by one full width in two seconds; as it wraps, the restart at
        // 0 shows no jump. The height is read at each step: at 300 units there are 5 repeats,
        // which matches 3 repeats over a width of 180, so the stripes keep their proportions as
        // the well shrinks.
        raw.TweenTo(() => 0f, way => raw.UvRect = new(way, 0, 3, raw.RectTransform.Height / 60), 1, 2).Ease(Ease.Linear).Repeat();
        var fitting = Well("fit", "字号自适应").Text("地方小了，字就小一点", 0, 0, 10, 10, alignment: Alignment.Center, bold: true);
        fitting.RectTransform.Fill();
        (fitting.ResizeTextForBestFit, fitting.ResizeTextMinSize, fitting.ResizeTextMaxSize) = (true, 26, 60);

        panel.Text("高度", 48, 474, 160, 88, 36);
        // Heights run from 120 to 330; the slider starts at 1, the height the wells were built
        // with.
        panel.Slider("height", 200, 474, 724, 1, share => wells.ForEach(well => well.Height = 120 + share * 210));
    }

    /// <summary>Painted by code; it repeats without a seam.</summary>
    static Texture Stripes()
    {
        const int side = 64;
        var texture = new Texture("stripes", side, side) { WrapX = TextureWrap.Repeat, WrapY = TextureWrap.Repeat };
        for (int i = 0; i < side * side; i++)
        {
            // The phase depends on the sum of column and row, which makes the stripes diagonal.
            // One full turn over 64 pixels lets column 63 run on into column 0, and likewise for
            // the rows.
            float wave = MathF.Sin((i % side + i / side) * MathF.Tau / side);
            // The factor 4 with the clamp gives flat stripes with narrow soft edges: the blend is
            // full once the wave passes 0.125 and nil below -0.125. The 0.6 then holds the
            // brighter colour back. Each pixel takes four bytes.
            BitConverter.TryWriteBytes(texture.Pixels.AsSpan(i * 4),
                Color.Lerp(Look.Dusk, Look.Sky, Math.Clamp(wave * 4 + 0.5f, 0, 1) * 0.6f).Rgba);
        }
        return texture;
    }

    static void BuildGroup(SceneObject panel)
    {
        var told = panel.Text("两个按钮在同一组里。", 48, 24, 888, 72, 34, Look.Haze, name: "told");
        var members = panel.Box("members", 48, 112, 888, 112);
        // Holds only the two answer buttons. The lock switch and the fade button hang on the panel
        // instead, so they go on working while the group is locked.
        var group = members.Add<CanvasGroup>();
        members.Button("yes", "好呀", 0, 0, 432, Parts.PlainButton, () => told.Text = "点了「好呀」");
        members.Button("no", "不了", 456, 0, 432, Parts.PlainButton, () => told.Text = "点了「不了」");
        panel.Text("锁住", 48, 280, 120, 64, 36);
        panel.Switch("lock", 168, 280, isOn: false, on => group.Interactable = !on);

        var trigger = panel.Button("fade", "按住变淡", 504, 268, 432, Parts.PlainButton, () => { }, 88).Object.Add<EventTrigger>();
        void Fade(float alpha, string text)
        {
            // A quick press and release would otherwise leave two fades pulling the same alpha in
            // opposite directions.
            group.KillTweens();
            group.FadeTo(alpha, 0.25f);
            told.Text = text;
        }
        // The button's own click does nothing; the effect hangs on pressing and releasing, which
        // the trigger reports separately.
        trigger.On(PointerEventKind.Down).Add(_ => Fade(0.2f, "整组一起变淡。"));
        trigger.On(PointerEventKind.Up).Add(_ => Fade(1, "松手就回来了。"));
    }

    static void BuildFlight(SceneObject panel)
    {
        var told = panel.Text("路线和节奏都写在组件里。", 48, 24, 888, 72, 34, Look.Haze, name: "told");
        // These points have y upwards, hence the negative values, while Area and Sign count down
        // from the top; that is why y changes its sign wherever a point is passed to them.
        Vector3[] way = [new(110, -320, 0), new(360, -160, 0), new(620, -320, 0), new(870, -170, 0)];
        var route = new WaypointPath(way);
        for (int i = 0; i <= 24; i++)
        {
            // Spaces 25 dots evenly by length along the route, with both ends included.
            var at = route.PointAt(route.Length * i / 24);
            panel.Area("dot", at.X - 8, -at.Y - 8, 16, 16,
                new Shape(8, Color.White, Color.White) { Height = 16 }).Color = Look.Slate.Shade(0.2f);
        }
        // The sign is 96 wide, so taking off 48 centres it on the first point: 110 - 48 = 62 and
        // 320 - 48 = 272. With the pivot in the centre as well, the path moves the middle of the
        // plane over the dots.
        var plane = panel.Sign("M45 24 L3 7 L13 24 L3 41 Z M13 24 L45 24", way[0].X - 48, -way[0].Y - 48, 96, Look.Lamp, strokeWidth: 3);
        plane.RectTransform.CenterPivot();

        // It lingers half way.
        var pace = Curve.Smooth((0, 0), (0.35f, 0.45f), (0.65f, 0.55f), (1, 1));
        // The first point is left out because the plane already stands there and the path starts
        // from its position.
        var path = new TweenPath { Waypoints = way[1..], Duration = 1.6f, EaseCurve = pace, Facing = new(), AutoPlay = false };
        var bump = new TweenAnimation
        {
            AnimationType = TweenAnimationType.PunchScale,
            EndValueV3 = new(0.3f),
            Duration = 0.6f,
            PerSecond = 4,
            AutoPlay = false,
        };
        path.OnComplete.Add(() => told.Text = "纸飞机到站了。");
        // The bump waits for the arrival, as it does not play by itself; Restart lets it run again
        // after every flight.
        path.OnComplete.Add(() => bump.Restart());
        plane.Object.Add(path);
        plane.Object.Add(bump);
        panel.Button("fly", "出发", 48, 404, 432, Parts.MainButton, () => path.Restart(), 88);
        panel.Button("return", "原路返回", 504, 404, 432, Parts.PlainButton, path.PlayBackwards, 88);
    }
}
