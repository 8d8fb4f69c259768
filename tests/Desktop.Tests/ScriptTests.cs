using System.Numerics;
using System.Text.RegularExpressions;
using Kelvarin.Data;
using Kelvarin.Desktop.Drive;
using Kelvarin.Engine;
using SkiaSharp;

namespace Kelvarin.Desktop.Tests;

/// <summary>Scripts against a small screen of their own, without a window.</summary>
public sealed class ScriptTests : IDisposable
{
    readonly ManualTime _time = new();
    readonly World _world;
    readonly SceneObject _canvas;
    readonly List<string> _clicked = [];

    public ScriptTests()
    {
        _world = new World(_time);
        _canvas = new SceneObject("canvas");
        _canvas.Add<Canvas>();
    }

    public void Dispose() => _world.Dispose();

    SceneObject Panel(string name, SceneObject? parent = null, float y = 0, float width = 400, float height = 100)
    {
        var panel = new SceneObject(name, parent ?? _canvas).Add<Image>();
        panel.RectTransform.Size = new(width, height);
        panel.RectTransform.LocalPosition = new(0, y, 0);
        return panel.Object;
    }

    SceneObject Button(string name, SceneObject? parent = null, float y = 0)
    {
        var panel = Panel(name, parent, y);
        panel.Add<EventTrigger>().On(PointerEventKind.Click).Add(_ => _clicked.Add(panel.Path));
        return panel;
    }

    void Say(string text, SceneObject parent) => new SceneObject("caption", parent).Add<Label>().Text = text;

    /// <summary>Plays a script and gives the failed line and its reason, or nothing.</summary>
    string Play(string script, Action<int>? inFrame = null)
    {
        var steps = ScriptFile.Parse(script.Split('\n'));
        // What comes in a later frame may take its time on a busy machine.
        using var driver = new Driver(_world) { Timeout = inFrame is null ? 0.05 : 10 };
        var run = new ScriptRun(steps, driver);
        try
        {
            run.Validate(steps);
            int frame = 0;
            do
            {
                _time.Advance(1 / 60.0);
                inFrame?.Invoke(frame++);
                _world.NextFrame();
            }
            while (run.Advance());
            return "";
        }
        catch (StepException e)
        {
            return $"{run.Current!.Line}: {e.Message}";
        }
    }

    [Fact]
    public void A_name_is_the_thing_that_can_be_touched()
    {
        var below = Button("ok", Panel("shop", y: 300));
        Say("<color=#ff0000>买</color>下", below);
        var bag = Panel("bag", y: -300);
        Button("ok", bag);
        Assert.StartsWith("1: the name matches 2 objects: canvas/shop/ok, canvas/bag/ok", Play("tap ok"));
        Assert.Equal("", Play("tap shop/ok\ntap ok[2]\nexpect text 买下"));
        Assert.Equal(["canvas/shop/ok", "canvas/bag/ok"], _clicked);

        // With a shade over one of them only the other one can be meant.
        Panel("shade", y: -300, width: 2000, height: 300);
        Assert.Equal("", Play("tap ok"));
        Assert.Equal("canvas/shop/ok", _clicked[^1]);
        Assert.StartsWith("2: canvas/bag/ok is covered by canvas/shade", Play("# comment\ntap bag/ok # another"));
    }

    [Theory]
    [InlineData("tap nobody", "1: nothing has this name")]
    [InlineData("wait hidden 0.01", "1: canvas/hidden is inactive (waited 0 s)")]
    [InlineData("tap away", "1: canvas/away is out of view")]
    [InlineData("tap locked", "1: canvas/locked is not interactable")]
    [InlineData("type 你好", "1: no text field has the focus")]
    [InlineData("expect text nothing", "1: no visible text contains it")]
    [InlineData("expect no text hear", "1: \"hear me\" is visible")]
    [InlineData("wait canvas\n\ntap x y", "3: \"x\" should be a number")]
    [InlineData("wait canvas\nfly home", "2: there is no such step")]
    [InlineData("server kill", "1: this game has no window and no services")]
    [InlineData("hold locked", "1: expected one of: hold NAME SECONDS")]
    [InlineData("key 10", "1: there is no key")]
    [InlineData("wait gone locked", "1: canvas/locked is visible")]
    [InlineData("expect caption is hear", "1: canvas/caption shows \"hear me\"")]
    [InlineData("expect number caption != 1", "1: canvas/caption shows \"hear me\"")]
    [InlineData("expect text $never", "1: $never was not remembered")]
    [InlineData("finger 1 up", "1: that finger is not down")]
    [InlineData("repeat 2\nwait canvas", "1: its \"end\" is missing")]
    [InlineData("repeat 2\nfly home\nend", "2: there is no such step")]
    [InlineData("repeat until tap ok\nend", "1: \"tap ok\" is not a condition")]
    [InlineData("repeat 3 until wait hidden\nwait canvas\nend", "2: the loop has not ended after 3 rounds")]
    [InlineData("client b fly home", "1: there is no such step")]
    public void A_failure_names_its_line_and_its_reason(string script, string expected)
    {
        Panel("hidden").IsActive = false;
        Panel("away", y: 3000);
        Panel("locked", y: 500).Add<Button>().Interactable = false;
        Say("hear me", _canvas);
        Assert.StartsWith(expected, Play(script));
    }

    [Fact]
    public void Things_of_the_world_are_touched_where_the_camera_shows_them()
    {
        var eye = new SceneObject("eye").Add<Camera>();
        eye.Transform.Position = new(0, 0, -10);
        (eye.Orthographic, eye.OrthographicSize) = (true, 9.6f);
        var ball = new SceneObject("ball").Add<SpriteRenderer>();
        ball.Sprite = new Sprite("ball", new Texture("ball", 4, 4), new Rect(0, 0, 4, 4));
        ball.Transform.Position = new(2, 3, 0);
        Vector2 touched = default;
        Assert.Equal("", Play("tap ball", _ => touched = _world.Input.Pointers is [var pointer, ..] ? pointer.Position : touched));
        Assert.Equal(new(740, 1260), touched);

        ball.Transform.Position = new(2, 3, -20);
        Assert.StartsWith("1: ball is out of view", Play("tap ball"));
    }

    [Fact]
    public void A_step_waits_for_things_to_come_and_to_rest()
    {
        SceneObject? button = null;
        Assert.Equal("", Play("tap late", frame =>
        {
            if (frame == 3) button = Button("late", y: 900);
            if (frame is > 3 and < 20) button!.Transform.LocalPosition -= new Vector3(0, 50, 0);
        }));
        Assert.Single(_clicked);
    }

    [Fact]
    public void Text_and_drags_go_the_players_way()
    {
        var heard = new List<string>();
        var card = Panel("card", y: 600);
        card.Add<EventTrigger>().On(PointerEventKind.BeginDrag).Add(_ => heard.Add("begin"));
        card.Add<Dragger>();
        Panel("place", y: -600);
        _world.Input.StartText(default);
        Assert.Equal("", Play("drag card place\ntype \"a # b\" # c\nkey left", _ =>
        {
            foreach (var input in _world.Input.Events)
                if (input.Kind == InputEventKind.Text) heard.Add(input.Text);
        }));
        Assert.Equal("begin a # b", $"{heard[0]} {string.Concat(heard[1..])}");
        Assert.Equal(new(540, 360), card.Get<Dragger>()!.End);
    }

    [Fact]
    public void Keys_fingers_and_the_wheel_work_at_the_same_time()
    {
        var input = _world.Input;
        input.MultiTouch = true;
        Button("stick", y: -500);
        var frames = new List<(bool W, bool One, int Fingers, float Wheel)>();
        const string script = """
            key down w
            finger 1 down stick
            finger 2 down 900 100
            finger 2 move 900 500
            key hold 1 0.5
            finger 1 up
            finger 2 up
            key up w
            move stick
            wheel stick -2
            move 300 400
            """;
        void Record(int _) => frames.Add((input.IsHeld(Key.W), input.IsHeld(Key.Digit1), input.Pointers.Length, input.Wheel.Y));
        Assert.Equal("", Play(script, Record));
        Assert.InRange(frames.Count(frame => frame is (true, true, 2, 0)), 30, 32);
        Assert.Single(frames, frame => frame is (false, false, 0, -2));
        Assert.Equal(new(300, 400), input.MousePosition);
    }

    [Fact]
    public void Numbers_are_remembered_and_compared_and_loops_end_with_their_condition()
    {
        var buy = Button("buy");
        Say("金币 1,500", Panel("gold", y: 400));
        var caption = _canvas.GetInChildren<Label>()!;
        int gold = 1500;
        buy.Get<EventTrigger>()!.On(PointerEventKind.Click).Add(_ => caption.Text = $"金币 {gold -= 100}");
        const string script = """
            remember gold as before
            repeat 2
              tap buy
            end
            expect number gold = $before - 150 - 50
            expect gold is not $before
            repeat until expect number gold < 1000
              tap buy
            end
            expect gold is 金币 900
            read gold
            # The condition is met while a step of the body waits for something that never comes.
            repeat until expect gold contains 800
              tap buy
              tap never
            end
            within 1 wait gone never
            """;
        Assert.Equal("", Play(script, _ => { }));
        Assert.Equal(800, gold);
    }

    [Fact]
    public void A_seed_repeats_the_random_numbers()
    {
        int Roll(int seed) => Play($"seed {seed}") == "" ? _world.Random.Next(int.MaxValue) : -1;
        Assert.Equal(Roll(7), Roll(7));
        Assert.NotEqual(Roll(7), Roll(8));
    }

    [Fact]
    public void The_microphone_records_the_sample()
    {
        float[] Record() => _world.Part<SoundMixer>().Microphone.Start(1, 8000).ReadSamples();
        Assert.Equal("", Play("microphone tone 1000"));
        Assert.Equal([0, 0.5f, 0, -0.5f], Record().Where((_, i) => i is 0 or 2 or 4 or 6).Select(sample => MathF.Round(sample, 3) + 0));

        Assert.Equal("", Play($"microphone \"{Path.Combine(AppContext.BaseDirectory, "chord.ogg")}\""));
        Assert.InRange(Record().Count(sample => Math.Abs(sample) > 0.01f), 100, 8000);
    }

    [Fact]
    public void The_camera_shows_the_middle_of_the_sample_and_nothing_without_a_device()
    {
        var camera = _world.Part<DeviceCamera>();
        using var target = new Texture("camera", 2, 2);
        camera.Start(target);
        Assert.Equal("", Play("sleep 0.1"));
        Assert.False(camera.HasPicture);

        using var image = new SKBitmap(3, 1);
        image.Pixels = [SKColors.Blue, SKColors.Red, SKColors.Blue];
        string file = Path.GetTempFileName();
        File.WriteAllBytes(file, image.Encode(SKEncodedImageFormat.Png, 100).ToArray());
        Assert.Equal("", Play($"camera \"{file}\"\nsleep 0.1"));
        File.Delete(file);
        Assert.True(camera.HasPicture);
        Assert.All(target.Pixels.Chunk(4), pixel => Assert.Equal([255, 0, 0, 255], pixel));

        Assert.Equal("", Play("camera none\nsleep 0.1"));
        Assert.Equal((true, false), (camera.IsRunning, camera.HasPicture));
    }

    [Fact]
    public void No_two_steps_have_the_same_form()
    {
        var forms = StepRegistry.All.Select(step => Regex.Replace(step.Syntax, @"(?<![a-z])[A-Z][A-Zx.]*", "_"));
        Assert.Empty(forms.CountBy(form => form).Where(form => form.Value > 1).ToArray());
    }

    internal sealed class Dragger : Component, IDrag, IEndDrag
    {
        public Vector2 End;
        public void OnDrag(PointerEvent e) { }
        public void OnEndDrag(PointerEvent e) => End = e.Position;
    }
}
