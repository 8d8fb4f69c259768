namespace Kelvarin.Game;

/// <summary>A star of the star game. It always moves towards its cell, which is only ever below it or to its left.</summary>
public partial class Star : Widget, IRecyclable
{
    const float _burstTime = 0.5f, _vanishTime = 0.16f, _landTime = 0.18f;

    /// <summary>Holds a burst for each kind that this star has played.</summary>
    [Stored] Transform _effectAnchor;
    [Stored] Image _starIcon;

    RectTransform _rectTrans = null!;
    AudioSource _audioSource = null!;
    Button _starBtn = null!;

    /// <summary>Canvas units, per second for the speed.</summary>
    float _moveSpeed, _dropOffset;
    Action<Star>? _deleteAction;
    bool _isMoving;
    readonly TimerValueRef _burstTimer = new();

    /// <summary>Its index in <see cref="PopStarCfg.StarIcons"/>.</summary>
    public int Color
    {
        get;
        set
        {
            field = value;
            _starIcon.Sprite = Helper.getCfg<PopStarCfg>(AssetRoot).StarIcons[value].LoadSprite(AssetRoot);
        }
    }

    /// <summary>The row, from the bottom, and the column of its cell.</summary>
    public int IndexI { get; private set; }
    public int IndexJ { get; private set; }

    protected override void OnCreate()
    {
        _rectTrans = Object.Rect!;
        _audioSource = Get<AudioSource>()!;
        _starBtn = Get<Button>()!;
        _starBtn.Clicked.Add(() => ParallelWorldManager.Instance?.StarPanel.OnStarClick(this));
    }

    /// <summary>Places it above its cell, from which <see cref="StartMove"/> lets it fall.</summary>
    public void Initialize(PopStarCfg cfg, int color, int i, int j)
    {
        _dropOffset = CanvasHelper.ScreenHeight / 2;
        _moveSpeed = _dropOffset / cfg.DropTime;
        Color = color;
        _rectTrans.AnchoredPosition = GetPositionByIndex(i, j) + new Vector2(0, _dropOffset);
    }

    public Vector2 GetPositionByIndex(int i, int j) => new(_rectTrans.Width * j, _rectTrans.Height * i);

    public void SetDesPosition(int i, int j) => (IndexI, IndexJ) = (i, j);

    public void StartMove() => _isMoving = true;

    /// <summary>Whether it has reached its cell.</summary>
    public bool IsAtRest => _rectTrans.AnchoredPosition == GetPositionByIndex(IndexI, IndexJ);

    protected override void OnFrame()
    {
        if (!_isMoving) return;
        var target = GetPositionByIndex(IndexI, IndexJ);
        var place = _rectTrans.AnchoredPosition;
        if (place == target) return;
        var way = target - place;
        float step = _moveSpeed * World.Clock.Delta;
        place = way.Length() > 0.1f ? place + Vector2.Normalize(way) * step : target;
        place = Vector2.Max(place, target);
        _rectTrans.AnchoredPosition = place;
        if (place == target) Land();
    }

    void Land()
    {
        _starIcon.Transform.LocalScale = new(1.08f, 0.88f, 1);
        _starIcon.Transform.ScaleTo(1, _landTime).Ease(Ease.OutBack);
    }

    /// <summary>Bursts. When the burst is over, <paramref name="delete"/> puts the star away.</summary>
    /// <param name="pitch">1 for the sound as it is; larger groups rise from star to star.</param>
    public void OnDelete(string deAudio, string deParticle, Action<Star> delete, float pitch = 1)
    {
        _deleteAction = delete;
        _starBtn.Interactable = false;
        _audioSource.Pitch = pitch;
        _audioSource.PlayEffect(deAudio.LoadAudioClip(AssetRoot));

        string name = deParticle.Prefab();
        var burst = _effectAnchor.Object.Find(name);
        if (burst is null)
        {
            burst = deParticle.LoadGameObject(AssetRoot).Copy(_effectAnchor.Object);
            burst.Name = name;
        }
        Object.MoveToFront();
        burst.IsActive = true;
        _starIcon.Transform.KillTweens();
        _starIcon.Transform.ScaleTo(1.3f, _vanishTime).Ease(Ease.OutQuad);
        _starIcon.FadeTo(0, _vanishTime);
        this.AddTimer(_burstTime, EndBurst, valueRef: _burstTimer);
    }

    void EndBurst() => _deleteAction?.Invoke(this);

    public void Recycle()
    {
        _isMoving = false;
        _deleteAction = null;
        _burstTimer.Stop();
        Object.IsActive = false;
        _starBtn.Interactable = true;
        _starIcon.KillTweens();
        _starIcon.Transform.KillTweens();
        _starIcon.Transform.LocalScale = Vector3.One;
        _starIcon.Color = Data.Color.White;
        for (int i = 0; i < _effectAnchor.Object.ChildCount; i++) _effectAnchor.Object.Child(i).IsActive = false;
    }

    public void Dispose() => Object.Destroy();
}
