/*
 * Builds three panels, each with its own kind of animation. BuildEases and BuildChest each make
 * one sequence up front and keep it alive, so that their buttons only replay it. BuildCard instead
 * gives a card an Animator, whose states and clips CardController describes as data; its buttons
 * merely set parameters. Clip events reach TalkingCard by method name, and it writes their text
 * into the panel's label.
 */
using System.Numerics;
using Kelvarin.Data;
using Kelvarin.Engine;

namespace Kelvarin.Desktop.Gallery;

/// <summary>Eases side by side, a sequence, and a card that an animator turns.</summary>
[GalleryPage("motion", "动画", Order = 6)]
static class MotionPage
{
    /// <summary>
    /// Path data in a square of 48 units, which Paint.Sign scales to the size wanted.
    /// </summary>
    const string Bolt = "M28 3 L10 27 L22 27 L18 45 L38 19 L25 19 Z";

    public static void Build(SceneObject page)
    {
        BuildEases(page);
        BuildChest(page);
        BuildCard(page);
    }

    static void BuildEases(SceneObject page)
    {
        // The x at which the dots' centres start and end; a dot is 44 wide, hence the 22 taken off
        // wherever one is placed or moved.
        const float left = 300, right = 900;
        (Ease Ease, string Name)[] eases =
            [
                (Ease.Linear, "匀速"),
                (Ease.OutQuad, "轻轻停下"),
                (Ease.InOutQuart, "慢快慢"),
                (Ease.OutBack, "冲过一点"),
                (Ease.OutElastic, "像弹簧"),
                (Ease.OutBounce, "像皮球"),
            ];
        var panel = page.Area("eases", 48, 20, 984, 572, Parts.Panel).Object;
        var race = panel.Sequence();
        for (int i = 0; i < eases.Length; i++)
        {
            float top = 24 + i * 72;
            panel.Text(eases[i].Name, 48, top, 220, 72, 32, Look.Haze);
            panel.Area("lane", left, top + 33, right - left, 6, new Shape(3, Color.White, Color.White) { Height = 6 }).Color = Look.Slate;
            // Painted white and tinted through Color below, so the six dots share one cached
            // picture despite their different colours.
            var dot = panel.Area($"dot {i}", left - 22, top + 14, 44, 44,
                new Shape(22, Color.White, Color.White) { Height = 44, Shadow = 6 });
            dot.Color = Look.Elements[i % 4];
            // Inserted at time 0, so all the dots start together and take 1.2 seconds; only their
            // eases differ.
            race.Insert(0, dot.RectTransform.MoveXTo(right - 22, 1.2f).Ease(eases[i].Ease));
        }
        // Without this the sequence would not outlast its first run, and both buttons need it
        // afterwards.
        race.KeepAlive();
        panel.Button("race", "再跑一次", 48, 468, 432, Parts.PlainButton, () => race.Restart(), 80);
        panel.Button("back", "倒着走", 504, 468, 432, Parts.PlainButton, () => race.PlayBackwards(), 80);
    }

    /// <summary>Shakes, bursts and sends a star to the counter, where the number is counted out.</summary>
    static void BuildChest(SceneObject page)
    {
        var panel = page.Area("chest", 48, 624, 984, 420, Parts.Panel).Object;
        var count = panel.Text("+ 0", 560, 36, 376, 80, 60, Look.Lamp, Alignment.Right, bold: true, name: "count");
        var box = panel.Area("box", 84, 180, 200, 160,
            new Shape(24, Look.Lamp, Look.Lamp.Shade(-0.3f)) { Height = 160, Shadow = 16 }).RectTransform;
        // Shaking and squeezing act around the pivot, so it has to be in the middle.
        box.CenterPivot();
        box.Object.Area("lid", 0, 56, 200, 8, new Shape(2, Color.White, Color.White) { Height = 8 }).Color = Look.Ink.WithAlpha(0.5f);
        box.Object.Area("lock", 82, 42, 36, 44, new Shape(10, Look.Ink, Look.Ink) { Height = 44 });
        var star = panel.Sign(Parts.Star, 124, 190, 120, Color.White, strokeWidth: 0);
        star.RectTransform.CenterPivot();
        // The default vector is zero, which hides the star until the sequence scales it to 1.
        star.RectTransform.LocalScale = default;
        var line = panel.Text("", 330, 200, 606, 100, 34, name: "said");

        // The total over all openings: raised by 120 when the sequence plays and read when it
        // completes, so the second full run counts up to 240.
        int stars = 0;
        const string found = "宝箱里有一颗<color=#FFB454><b>星星</b></color>，它自己飞走了。";
        // Append starts a step after those before it, and Join runs beside the step appended last.
        // So the box shakes alone, then the star and the text appear while it is squeezed, then
        // the star flies and turns for the same 0.7 seconds, and fades last. Pause holds it all
        // back until the button is pressed.
        var opening = panel.Sequence()
            .Append(box.ShakeAngles(new(0, 0, 14), 0.4f, perSecond: 16))
            .Append(box.ScaleTo(new Vector3(1.15f, 0.8f, 1), 0.1f).BackAndForth(2))
            .Join(star.RectTransform.ScaleTo(1, 0.3f).Ease(Ease.OutBack))
            .Join(line.TypeTo(found, 0.8f))
            .Append(star.RectTransform.MoveAlong([new(420, -90, 0), new(840, -76, 0)], 0.7f).Ease(Ease.InOutQuad))
            .Join(star.RectTransform.TurnBy(360, 0.7f))
            .Append(star.FadeTo(0, 0.15f))
            .OnPlay(() => stars += 120)
            .OnComplete(() => count.TypeTo($"+ {stars}", 0.4f, Scramble.Digits))
            .KeepAlive().Pause();
        panel.Button("open", "打开宝箱", 560, 316, 376, Parts.MainButton, () => opening.Restart(), 80);
    }

    static void BuildCard(SceneObject page)
    {
        var panel = page.Area("animator", 48, 1076, 984, 520, Parts.Panel).Object;
        var front = new Shape(24, Look.Elements[2].Shade(0.1f), Look.Elements[2].Shade(-0.45f)) { Height = 400, Shadow = 16 };
        var card = panel.Area("card", 84, 56, 290, 400, front);
        // A turn squeezes the card's width to almost nothing, which has to happen around its
        // middle.
        card.RectTransform.CenterPivot();
        card.Object.Sign(Bolt, 55, 110, 180, Color.White, strokeWidth: 0);
        var told = panel.Text("点按钮，卡牌会回话。", 430, 56, 506, 90, 34, Look.Haze, name: "told");
        // Sits on the same object as the animator, whose clips call its Say.
        card.Object.Add<TalkingCard>().Told = told;
        var back = new Shape(24, Look.Slate, Look.Ink) { Line = Look.Lamp, LineWidth = 6, Height = 400, Shadow = 16 };
        var animator = (Animator)card.Object.Add(new Animator { Controller = CardController(back.Sprite()) });

        // The names here must match the controller's parameters. A trigger asks for one
        // transition, while "sleep" below is a state that lasts until it is switched off.
        panel.Button("turn", "翻面", 430, 172, 506, Parts.PlainButton, () => animator.SetTrigger("turn"), 80);
        panel.Button("hurt", "受伤", 430, 276, 506, Parts.PlainButton, () => animator.SetTrigger("hurt"), 80);
        panel.Text("睡着", 430, 392, 200, 64, 36);
        panel.Switch("sleep", 824, 392, isOn: false, on => animator.SetBool("sleep", on));
    }

    static AnimatorController CardController(Sprite back)
    {
        // Values for the sprite keys: 0 is the back in the controller's Sprites, and -1, which is
        // no index there, is used for the front.
        const int own = -1, reverse = 0;
        static ClipTrack Track(string component, string member, params ClipKey[] keys) =>
            new() { Component = component, Member = member, Keys = keys };
        // The path is the name of the card's child that shows the bolt; 1 makes it active and 0
        // hides it.
        static ClipTrack Sign(params ClipKey[] keys) => new() { Path = "sign", Member = ClipTrack.Active, Keys = keys };
        // Without a parameter, the transition waits for the end of the clip. With one, it waits
        // for that value: To("front", "sleep", 0) wakes the card. Only "sleep" blends, for 0.3
        // seconds; the others cut at once.
        static AnimatorTransition To(string state, string? on = null, float value = 1) => on is null
            ? new() { To = state, ExitTime = 1 }
            : new() { To = state, Conditions = [new(on, value)], Duration = on == "sleep" ? 0.3f : 0 };
        // Half a turn, played as a squeeze. At 0.16 seconds the card is at 2% of its width, and
        // there the sprite, the sign and the spoken line all change, so the swap is hardly seen.
        // Move these times together.
        AnimatorState Turn(string name, int from, int to, string then, string says) => new()
        {
            Name = name,
            Transitions = [To(then)],
            Clip = new()
            {
                Length = 0.36f,
                Tracks =
                [
                    Track("Transform", "Scale.X", new(0, 1), new(0.16f, 0.02f, Ease.InQuad), new(0.36f, 1, Ease.OutBack)),
                    Track("Image", "Sprite", new(0, from), new(0.16f, to)),
                    Sign(new(0, from == own ? 1 : 0), new(0.16f, to == own ? 1 : 0)),
                ],
                Events = [new(0.16f, "Say", says)],
            },
        };
        // Starts and ends at scale 1, so the loop has no jump. The tilt and the tint have a single
        // key each and hold throughout.
        var asleep = new AnimationClip
        {
            Length = 2,
            Loops = true,
            Tracks =
            [
                Track("Transform", "Scale.Y", new(0, 1), new(1, 0.95f, Ease.InOutSine), new(2, 1, Ease.InOutSine)),
                Track("Transform", "Rotation.Z", new ClipKey(0, -6)),
                Track("Image", "Color", new ClipKey(0, new Vector4(0.55f, 0.6f, 0.8f, 1))),
            ],
            Events = [new(1, "Say", "呼……")],
        };
        // Rotation and colour end at their neutral values, so the card is upright and untinted
        // when it goes on to the front.
        var hurt = new AnimationClip
        {
            Length = 0.4f,
            Tracks =
            [
                Track("Transform", "Rotation.Z", new(0, 0), new(0.08f, -9), new(0.18f, 7), new(0.28f, -4), new(0.4f, 0)),
                Track("Image", "Color", new(0, new Vector4(1, 0.3f, 0.25f, 1)), new(0.4f, Vector4.One)),
            ],
            Events = [new(0, "Say", "好痛！"), new(0.4f, "Say", "没事了。")],
        };
        // States refer to each other by name. The front alone leads to "hurt" and "asleep"; from
        // the back only a turn leads on. The back has a clip of its own that holds its sprite and
        // keeps the sign hidden.
        return new()
        {
            Name = "card",
            Sprites = [back],
            Parameters = [new("turn", ParameterType.Trigger), new("hurt", ParameterType.Trigger), new("sleep", ParameterType.Bool)],
            States =
            [
                new() { Name = "front", Transitions = [To("to back", "turn"), To("hurt", "hurt"), To("asleep", "sleep")] },
                Turn("to back", own, reverse, "back", "现在看到背面。"),
                new()
                {
                    Name = "back",
                    Clip = new() { Tracks = [Track("Image", "Sprite", new ClipKey(0, reverse)), Sign(new ClipKey(0, 0))] },
                    Transitions = [To("to front", "turn")],
                },
                Turn("to front", reverse, own, "front", "又是正面了。"),
                new() { Name = "hurt", Clip = hurt, Transitions = [To("front")] },
                new() { Name = "asleep", Clip = asleep, Transitions = [To("front", "sleep", 0)] },
            ],
        };
    }
}

sealed class TalkingCard : Component
{
    public Label? Told { get; set; }

    /// <summary>
    /// Called through the clips' events by its name, so renaming it means changing the "Say" in
    /// each event.
    /// </summary>
    [ClipCall]
    void Say(string text)
    {
        if (Told is not null) Told.Text = text;
    }
}
