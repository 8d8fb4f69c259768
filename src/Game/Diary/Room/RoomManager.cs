using NetMsg.Journal;

namespace Script.UI.Diary;

/// <summary>The room in which players who read the same chapter see each other, on the client's side.</summary>
public sealed class RoomManager(long selfId, PathGraph pathFinder, FreeUsedList<Agent> agents) : IMessageListener
{
    const float _syncInterval = 0.5f;

    /// <summary>The squared distance, in parts of a unit, up to which the player counts as standing still.</summary>
    const float _minSyncDistance = 1;

    readonly Dictionary<long, Agent> _agents = [];
    readonly TimerValueRef _syncTimer = new();
    DiaryAreaCfg _areaCfg = null!;
    Vector2i _lastPosition;
    int _roomId;
    bool _opened, _delayOneFrame;

    /// <summary>Every line since the player joined, oldest first.</summary>
    public List<NoticeChatP> ChatHistory { get; } = [];

    public IReadOnlyDictionary<long, Agent> Agents => _agents;

    public ModuleEnum ModuleEnum => ModuleEnum.Journal;

    /// <summary>From the request for a room until the player leaves it.</summary>
    public bool Opened
    {
        get => _opened;
        private set
        {
            _opened = value;
            pathFinder.IsEnabled = value;
            if (value) UIRouter.Register(this);
            else UIRouter.UnRegister(this);
        }
    }

    static Player Avatar => DiaryScene.Current.Player;

    public void RequireRoom()
    {
        if (Opened) return;
        Opened = true;
        Gate.Send(new RequireRoomQ());
    }

    public void ExitRoom()
    {
        if (!Opened) return;
        Opened = false;
        ClearAgent();
        ChatHistory.Clear();
        _syncTimer.Stop();
        // Also before the room is granted, or the server would keep a place in it for this player.
        Gate.Send(new ExitRoomQ());
    }

    /// <summary>The player is in another area, or elsewhere in this one.</summary>
    public void EnterArea(DiaryAreaCfg areaCfg)
    {
        _areaCfg = areaCfg;
        if (!Opened || _roomId == 0) return;
        ClearAgent();
        pathFinder.SetDimensions(areaCfg.ScanRange.X, areaCfg.ScanRange.Y, 1);
        pathFinder.Center = areaCfg.ScanCentre.AsVector2();
        pathFinder.Scan();
        var position = GetSyncPosition();
        Push(new EnterArea(selfId, areaCfg.Id, position.X, position.Y));
    }

    public void ClearAgent()
    {
        agents.Recycle();
        _agents.Clear();
    }

    /// <summary>The player's position as it travels.</summary>
    public static Vector2i GetSyncPosition()
    {
        var position = Avatar.Transform.Position.AsVector2() * SyncData.Precision;
        return new((int)position.X, (int)position.Y);
    }

    /// <summary>The line is shown when the server sends it back.</summary>
    public void SendChat(string message)
    {
        if (Opened) Gate.Send(new SendChatQ(_roomId, message));
    }

    public void Dispatch(ModuleEnum setTag, uint messageTag, IUnPackable iUnPackable)
    {
        switch (iUnPackable)
        {
            case RequireRoomP granted:
                OnReplyRequire(granted);
                break;
            case SyncDiaryRoomP moves:
                OnSyncRoomData(moves);
                break;
            case NoticeChatP line:
                OnReceiveMsg(line);
                break;
        }
    }

    void OnReplyRequire(RequireRoomP msg)
    {
        if (!Opened) return;
        _roomId = msg.RoomId;
        EnterArea(_areaCfg);
        _lastPosition = GetSyncPosition();
        // Two quick requests are granted twice.
        _syncTimer.Stop();
        Avatar.AddTimer(_syncInterval, PushPosition, cycle: true, _syncTimer);
    }

    void OnSyncRoomData(SyncDiaryRoomP msg)
    {
        if (!Opened || msg.AreaId != _areaCfg.Id) return;
        // The newest stands first.
        for (int i = msg.Infos.Count - 1; i >= 0; i--)
            if (msg.Infos[i].PlayerId != selfId) HandleSync(msg.Infos[i]);
    }

    void HandleSync(SyncData data)
    {
        var agent = _agents.GetValueOrDefault(data.PlayerId);
        switch (data)
        {
            case EnterArea enter when agent is null:
                _agents[data.PlayerId] = agent = agents.Alloc();
                agent.Enter(data.PlayerId, enter.Position);
                break;
            case PositionData position:
                agent?.OnSync(new MoveTo(position.Position));
                break;
            case StopedData:
                agent?.OnSync(new Stoped());
                break;
            case ExitData:
                agent?.OnSync(new ExitArea());
                _agents.Remove(data.PlayerId);
                break;
        }
    }

    void OnReceiveMsg(NoticeChatP msg)
    {
        if (!Opened) return;
        ChatHistory.Add(msg);
        DiaryScene.Current.DiaryUIController.OnReceiveChatMsg(msg);
    }

    /// <summary>Reports what the player has done since the last time. One tick on which nothing moved is skipped.</summary>
    void PushPosition()
    {
        if (!Opened || Avatar.SyncState == Player.PlayerStateType.None) return;
        var position = GetSyncPosition();
        var way = new Vector2(position.X - _lastPosition.X, position.Y - _lastPosition.Y);
        if (way.LengthSquared() <= _minSyncDistance && !_delayOneFrame)
        {
            _delayOneFrame = true;
            return;
        }
        (_delayOneFrame, _lastPosition) = (false, position);
        if (Avatar.SyncState.HasFlag(Player.PlayerStateType.HasMoved)) Push(new PositionData(selfId, position.X, position.Y));
        if (Avatar.SyncState.HasFlag(Player.PlayerStateType.HasStoped)) Push(new StopedData(selfId));
        Avatar.SyncState = Player.PlayerStateType.None;
    }

    void Push(SyncData data) => Gate.Send(new PushSyncDataQ(_roomId, data));
}
