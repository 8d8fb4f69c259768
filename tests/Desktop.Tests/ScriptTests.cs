using System.Numerics;
using Kelvarin.Data;
using Kelvarin.Desktop.Drive;
using Kelvarin.Engine;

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
        string file = Path.GetTempFileName();
        File.WriteAllText(file, script);
        // What comes in a later frame may take its time on a busy machine.
        var run = new ScriptRun(ScriptFile.Read(file), new Steps(_world, null, null) { Patience = inFrame is null ? 0.05 : 10 });
        File.Delete(file);
        try
        {
            run.Check();
            int frame = 0;
            do
            {
                _time.Advance(1 / 60.0);
                inFrame?.Invoke(frame++);
                _world.NextFrame();
            }
            while (run.GoOn());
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
        Assert.StartsWith("1: the name means 2 things: canvas/shop/ok, canvas/bag/ok", Play("tap ok"));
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
    [InlineData("wait hidden 0.01", "1: canvas/hidden is switched off (waited 0 s)")]
    [InlineData("tap away", "1: canvas/away is out of view")]
    [InlineData("tap locked", "1: canvas/locked is locked")]
    [InlineData("type 你好", "1: no text field has the focus")]
    [InlineData("expect text nothing", "1: no text in view has it")]
    [InlineData("expect no text hear", "1: \"hear me\" is in view")]
    [InlineData("wait canvas\n\ntap x y", "3: \"x\" should be a number")]
    [InlineData("wait canvas\nfly home", "2: there is no such step")]
    [InlineData("server kill", "1: this game has no services")]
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

    internal sealed class Dragger : Component, IDrag, IEndDrag
    {
        public Vector2 End;
        public void OnDrag(PointerEvent e) { }
        public void OnEndDrag(PointerEvent e) => End = e.Position;
    }
}
