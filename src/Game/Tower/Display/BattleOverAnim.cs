namespace Script.UI.BabelTowers;

/// <summary>The victory screen: its title, its cup and its button grow in turn, while stars appear.</summary>
public sealed partial class BattleOverAnim : Component
{
    [Stored] public RectTransform NameBg, CupBg;

    /// <summary>Carries the continue button.</summary>
    [Stored] public RectTransform ContinueBg;
    [Stored] Transform _starFather;
    [Stored] SceneObject _star;
    [Stored] int _starNum;
    [Stored] float _starWaitTime = 0.2f;

    /// <summary>The continue button was pressed.</summary>
    public Signal Continued { get; } = new();

    public void StartAnim()
    {
        var sequence = this.Sequence();
        foreach (var (part, seconds) in new[] { (NameBg, 0.2f), (CupBg, 0.5f), (ContinueBg, 0.2f) })
        {
            part.Object.IsActive = false;
            part.LocalScale = Vector3.UnitZ;
            sequence.Append(() => part.Object.IsActive = true).Append(part.ScaleTo(Vector3.One, seconds).Ease(Ease.Linear));
        }
        for (int i = 1; i <= _starNum; i++) sequence.Insert(i * _starWaitTime, PlayFireAnim);
    }

    public void ContinueClick()
    {
        Object.Destroy();
        Continued.Invoke();
    }

    /// <summary>Adds one star.</summary>
    public void PlayFireAnim() => _star.Copy(_starFather.Object).IsActive = true;

    protected override void OnCreate() => ContinueBg.Get<Button>()!.Clicked.Add(ContinueClick);
}

/// <summary>A sparkle that jumps to a new place in its parent every 0.8 seconds.</summary>
public sealed class FireStarAnim : Component
{
    const float _seconds = 0.8f;
    const int _width = 1080, _height = 646;

    public void FireStar()
    {
        StopRoutines();
        Run(WaitAndJump());
    }

    public void ChangePos()
    {
        Transform.LocalPosition = new Vector3(World.Random.Next(_width), World.Random.Next(_height), 0);
        FireStar();
    }

    protected override void OnFirstFrame() => ChangePos();

    IEnumerator<Wait> WaitAndJump()
    {
        yield return Wait.RealSeconds(_seconds);
        ChangePos();
    }
}
