namespace Script.UI.Diary;

/// <summary>Another player in the room. It carries out what the server reports in order, one movement after the other.</summary>
[StoredName("DiaryAgent")]
public sealed partial class Agent : Actor, IRecyclable, INotifierEventListener
{
    const float FadeSeconds = 0.5f;

    /// <summary>Where the name stands.</summary>
    [Stored] SceneObject _titleAnchor;

    /// <summary>The animator's bool for walking.</summary>
    [Stored] string _walkingAnimation = "Walk";

    readonly Queue<AgentSync> _syncs = [];
    readonly ActionAwaiter _fadeAwaiter = new();
    FreeUsedList<Agent> _freeUsedList = null!;
    Label _nameText = null!;
    RectTransform _titleParent = null!;
    SpriteRenderer _spriteRenderer = null!;
    Animator _animator = null!;
    PathLerp _pathMover = null!;
    long _playerId;
    bool _isReady, _isExecSync;

    /// <summary>False once the player has left, also while the figure fades out.</summary>
    public bool IsInArea { get; private set; }

    bool IsWalking { set => _animator.SetBool(_walkingAnimation, value); }

    public NotifierEventType AttentionEvents => NotifierEventType.PlayerInfoUpdate;

    protected override void OnWake()
    {
        _animator = Get<Animator>()!;
        _spriteRenderer = Get<SpriteRenderer>()!;
        _pathMover = Get<PathLerp>()!;
        _spriteRenderer.Color = Color.White.WithAlpha(0);
    }

    /// <summary>Call it once, for a new copy.</summary>
    public Agent Initialized(FreeUsedList<Agent> freeUsedList)
    {
        var ui = DiaryScene.Current.DiaryUIController;
        _freeUsedList = freeUsedList;
        _titleParent = ui.AgentTitleAnchor;
        _nameText = ui.CreateAgentTitle();
        _nameText.Object.SetParent(_titleParent.Object);
        _isReady = true;
        return this;
    }

    public void Enter(long playerId, Vector2 position)
    {
        IsInArea = true;
        Object.IsActive = true;
        // A pooled figure would set off for its last goal.
        _pathMover.Destination = position;
        _pathMover.Teleport(position);
        ModifyAlpha(1, FadeSeconds);
        Get<WalkFrames>()!.Dress(playerId);
        RefreshPlayerInfo(playerId);
    }

    public void OnSync(AgentSync sync) => _syncs.Enqueue(sync);

    /// <summary>Fades figure and name; the result completes when they have.</summary>
    ActionAwaiter ModifyAlpha(float to, float duration)
    {
        _spriteRenderer.KillTweens();
        _nameText.KillTweens();
        _spriteRenderer.FadeTo(to, duration);
        _nameText.FadeTo(to, duration).OnComplete(_fadeAwaiter.Invoke);
        return _fadeAwaiter;
    }

    void RefreshPlayerInfo(long playerId)
    {
        _playerId = playerId;
        _nameText.Object.IsActive = true;
        _nameText.Text = DynamicCaches.GetPlayerCache(playerId).Name;
    }

    public void DispatchEvent(NotifierEvent e)
    {
        if (_playerId != 0 && e is PlayerInfoUpdateEvent update && update.PlayerId == _playerId) RefreshPlayerInfo(_playerId);
    }

    protected override void OnFrame()
    {
        if (!_isReady) return;
        HandleSync();
        if (_isExecSync && _pathMover.ReachedEndOfPath) _isExecSync = false;
    }

    /// <summary>After the camera has moved.</summary>
    protected override void OnLateFrame()
    {
        if (!_isReady) return;
        var point = DiaryScene.Current.UICamera.ToScreen(_titleAnchor.Transform.Position);
        _nameText.Transform.Position = new(point.AsVector2(), 0);
    }

    void HandleSync()
    {
        if (_isExecSync || !_syncs.TryDequeue(out var sync)) return;
        switch (sync)
        {
            case MoveTo move:
                _isExecSync = true;
                IsWalking = true;
                _pathMover.Destination = move.Position;
                Face(move.Position.X - Transform.Position.X);
                break;
            case Stoped:
                IsWalking = false;
                break;
            case ExitArea:
                Exit(FadeSeconds);
                break;
        }
    }

    async void Exit(float duration)
    {
        if (!IsInArea) return;
        IsInArea = false;
        await ModifyAlpha(0, duration);
        _freeUsedList.Free(this);
    }

    public void Recycle()
    {
        _syncs.Clear();
        IsInArea = _isExecSync = false;
        IsWalking = false;
        _playerId = 0;
        _spriteRenderer.KillTweens();
        _spriteRenderer.Color = _spriteRenderer.Color.WithAlpha(0);
        // Otherwise a departure that was cut short would end the figure's next visit.
        _fadeAwaiter.Forget();
        if (_nameText.Live() is { } label)
        {
            label.KillTweens();
            label.Text = "";
            label.Object.IsActive = false;
        }
        Object.IsActive = false;
    }

    public void Dispose()
    {
        _nameText.Live()?.Object.Destroy();
        Object.Destroy();
    }
}
