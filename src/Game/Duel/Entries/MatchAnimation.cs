namespace Kelvarin.Game;

/// <summary>The scene on the normal match's entry: two rivals slide in, a word drops between them and hops, and a light flashes.</summary>
public sealed partial class MatchAnimation : Component, IContentValidator
{
    const float FlashFadeTime = 0.1f, FlashHoldTime = 0.5f;

    /// <summary>The first rival, the second rival and the word. Each moves from where it is stored to <see cref="MovePos"/>.</summary>
    [Stored] public List<RectTransform> EffectRTList = [];

    /// <summary>The flash.</summary>
    [Stored] public Image EffectTreeCG;

    /// <summary>Seconds before the first rival moves, and that it takes.</summary>
    [Stored] public float DelayTime, OneSpeed;

    /// <summary>Seconds that the second rival takes, and that it waits before.</summary>
    [Stored] public float TwoSpeed, TwoSpeed2;

    /// <summary>Seconds between two flashes.</summary>
    [Stored] public float TreeSpeed;

    /// <summary>Seconds of one move of the word, and from one hop to the next.</summary>
    [Stored] public float FontSpeed, FontDelaySpeed;
    [Stored] public Vector2 MovePos, FontPos;

    RectTransform Word => EffectRTList[2];

    protected override void OnWake()
    {
        EffectTreeCG.Color = EffectTreeCG.Color.WithAlpha(0);
        EffectRTList[0].MoveTo(MovePos, OneSpeed).Delay(DelayTime).OnComplete(BringInTheRest);
    }

    void BringInTheRest()
    {
        Word.MoveTo(MovePos, FontSpeed).Delay(2 * TwoSpeed2).OnComplete(LoopWord);
        EffectRTList[1].MoveTo(MovePos, TwoSpeed).Ease(Ease.Linear).Delay(TwoSpeed2).OnComplete(LoopFlash);
    }

    void LoopWord() => this.Sequence()
        .Append(Word.MoveTo(FontPos, FontSpeed).BackAndForth(2))
        .Wait(FontDelaySpeed - 2 * FontSpeed)
        .Repeat();

    void LoopFlash() => this.Sequence()
        .Append(EffectTreeCG.FadeTo(1, FlashFadeTime).Repeat(2))
        .Wait(FlashHoldTime)
        .Append(EffectTreeCG.FadeTo(0, 0))
        .Wait(TreeSpeed)
        .Repeat();

    public IEnumerable<string> Validate()
    {
        if (EffectRTList.Count != 3) yield return "EffectRTList needs the two rivals and the word";
        if (FontDelaySpeed < 2 * FontSpeed) yield return "FontDelaySpeed must leave time for the word to rise and fall";
    }
}
