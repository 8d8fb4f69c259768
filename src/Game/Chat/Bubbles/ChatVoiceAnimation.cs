namespace Kelvarin.Game;

/// <summary>The sound waves of a voice line: its images light up one after another while it plays.</summary>
public sealed partial class ChatVoiceAnimation : Component
{
    const float SecondsBetweenWaves = 0.3f;

    /// <summary>A wave's alpha over time. It repeats.</summary>
    [Stored] public Curve Curve = new();
    [Stored] Color _restingColor = new(0, 0, 0, 0.5f);

    List<Image> _images = [];

    public void PlayAnimation()
    {
        StopRoutines();
        Run(Animate());
    }

    public void StopAnimation()
    {
        StopRoutines();
        foreach (var image in _images) image.Color = _restingColor;
    }

    protected override void OnWake()
    {
        _images = Object.GetAllInChildren<Image>();
        Curve.Before = Curve.After = CurveWrap.Repeat;
    }

    protected override void OnDisable() => StopAnimation();

    IEnumerator<Wait> Animate()
    {
        for (float time = 0; ; time += World.Clock.Delta)
        {
            for (int i = 0; i < _images.Count; i++)
                _images[i].Color = Color.White.WithAlpha(Curve.At(time - SecondsBetweenWaves * i));
            yield return Wait.EndOfFrame;
        }
    }
}
