namespace Kelvarin.Engine.Tests;

public sealed class SequenceTests : TestWorld
{
    readonly RectTransform _rect;
    readonly List<string> _diary = [];

    public SequenceTests() : base(frame: 0.1)
    {
        _rect = new SceneObject("box").Add<RectTransform>();
    }

    Action Write(string line) => () => _diary.Add($"{line} {_rect.AnchoredPosition.X:0}");

    Tween Story() => _rect.Sequence()
        .Append(_rect.MoveXTo(100, 0.3f).Ease(Ease.Linear).OnStart(Write("go")).OnComplete(Write("there")))
        .Join(_rect.ScaleTo(2, 0.15f).OnComplete(Write("grown")))
        .Wait(0.2f)
        .Append(Write("call"))
        .Append(_rect.MoveXTo(50, 0.2f).Ease(Ease.Linear).Delay(0.1f).OnStart(Write("back")))
        .Insert(0.2f, Write("inserted"))
        .OnComplete(Write("end"));

    static readonly string[] Told = ["go 0", "grown 50", "inserted 67", "there 100", "call 100", "back 100", "end 50"];

    [Theory]
    [InlineData(0.01)]
    [InlineData(0.07)]
    [InlineData(0.33)]
    public void A_sequence_tells_the_same_story_in_short_and_long_frames(double frame)
    {
        Story();
        Frames((int)(1.5 / frame) + 2, frame);
        Assert.Equal(Told, _diary);
        Assert.False(_rect.IsTweening);
    }

    [Fact]
    public void Completed_at_once_it_tells_all_and_restarted_it_tells_it_again()
    {
        var story = Story().KeepAlive().Pause();
        story.Complete();
        Assert.Equal(Told, _diary);
        _diary.Clear();
        story.Restart();
        Assert.Equal((0, 1), (_rect.AnchoredPosition.X, _rect.LocalScale.X));
        Frames(15);
        Assert.Equal(Told.Where(line => line is not ("go 0" or "back 100")), _diary);

        _diary.Clear();
        story.PlayBackwards();
        Frames(7);
        Assert.Equal(67, _rect.AnchoredPosition.X, 0.5);
        story.Play();
        Frames(5);
        Assert.Equal(["there 100", "call 100"], _diary);
        story.GoTo(0.15f);
        Assert.Equal(50, _rect.AnchoredPosition.X, 0.5);
    }

    [Fact]
    public void Sequences_nest_and_repeat()
    {
        var inner = _rect.Sequence().Append(_rect.MoveXTo(10, 0.1f).Ease(Ease.Linear)).Append(Write("inner"));
        _rect.Sequence().Append(Write("outer")).Append(inner).Wait(0.1f).Repeat(3).OnComplete(Write("end"));
        Frames(12);
        Assert.Equal(["outer 0", "inner 10", "outer 0", "inner 10", "outer 0", "inner 10", "end 10"], _diary);
    }

    [Fact]
    public void On_the_way_back_what_it_did_at_once_lasts_until_the_start()
    {
        var there = _rect.Sequence()
            .Append(_rect.SizeTo(new(9, 9), 0))
            .Append(_rect.MoveXTo(100, 1).Ease(Ease.Linear))
            .BackAndForth(2)
            .KeepAlive();
        Frames(16);
        Assert.Equal((9, 50), (_rect.Size.X, _rect.AnchoredPosition.X), (a, b) => a.Item1 == b.Item1 && Math.Abs(a.Item2 - b.Item2) < 0.1);
        Frames(6);
        Assert.Equal((100, 0), (_rect.Size.X, _rect.AnchoredPosition.X));

        var atOnce = _rect.Sequence().Append(_rect.SizeTo(new(9, 9), 0)).KeepAlive();
        Frames(2);
        atOnce.PlayBackwards();
        Frames(2);
        Assert.Equal((100, false), (_rect.Size.X, there.IsPlaying));
    }

    [Fact]
    public void Ended_from_inside_or_with_a_part_that_is_gone_it_breaks_nothing()
    {
        var doomed = new SceneObject("doomed").Add<RectTransform>();
        _rect.Sequence().Append(doomed.Object.Destroy).Append(doomed.MoveXTo(9, 0.2f)).Append(Write("went on"));
        Tween second = default;
        second = _rect.Sequence().Append(_rect.MoveYTo(9, 0.1f)).Append(() => second.Kill()).Append(Write("never"));
        Tween third = default;
        int runs = 0;
        third = _rect.Sequence().Wait(0.05f).Append(() =>
        {
            if (++runs < 3) third.Restart();
        });
        var owner = new SceneObject("owner");
        owner.Sequence().Wait(0.2f).Append(Write("never"));
        owner.Destroy();
        _rect.Sequence().Append(_rect.ScaleTo(2, 0.1f).Repeat()).Append(default(Tween)).Append(Write("no end"));
        Assert.Throws<InvalidOperationException>(() => _rect.MoveXTo(0, 0).Append(Write("no sequence")));
        Frames(12);
        Assert.Equal(["no end 0", "went on 0"], _diary);
        Assert.Equal(3, runs);
        Assert.False(_rect.IsTweening);
    }
}
