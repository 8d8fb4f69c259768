using NetMsg.App;
using NetMsg.Music;

namespace Kelvarin.Game;

partial class Player
{
    public Music Music { get; } = new();
}

/// <summary>The home page's music, and the pinball table that belongs to each track.</summary>
public sealed class Music() : ServerModule(ModuleEnum.Music, AppType.Music)
{
    readonly SyncedPhoneSetting _current = new(() => Gate.Send(new GetCurrMusicQ()),
        () => Player.Current.Persistent.MusicId, id => Player.Current.Persistent.MusicId = id);
    int _unlocks;
    bool _synced;

    /// <summary>0 for silence. Setting it sends no request.</summary>
    public int MusicId { get => _current.Id; set => _current.Id = value; }

    public override void Dispatch(IUnPackable msg, IServerCallbackable? request)
    {
        switch (msg)
        {
            case GetCurrMusicP current when !_current.Is(current.MusicId):
                _current.Id = current.MusicId;
                if (current.MusicId != 0) Notifier.Dispatch(new RefreshMusic(current.MusicId));
                break;
            case GetMusicInfoP info:
                _unlocks = info.Unlocks.Data;
                break;
        }
    }

    public override void OnUpgrade(int newLevel)
    {
        if (!_synced) return;
        foreach (int track in Player.Current.Cfg<MusicCfgs>().GetUnLockByLevel(newLevel)) _unlocks |= 1 << track;
    }

    /// <summary>Returns this model after the unlocked tracks have been loaded.</summary>
    public async CoroutineTask<Music> GetMusicAsync()
    {
        if (!_synced)
        {
            await Gate.SendAsync(new GetMusicInfoQ());
            _synced = true;
        }
        return this;
    }

    /// <summary>False for every track until <see cref="GetMusicAsync"/> has completed.</summary>
    public bool IsUnLocks(int cfgId) => (_unlocks & 1 << cfgId) != 0;

    public void PlayMusicReq(int musicId)
    {
        // Reading MusicId could send a query, whose answer would bring back the previous track.
        if (_current.Is(musicId)) return;
        _current.Id = musicId;
        Gate.Send(new PlayMusicQ(musicId));
    }

    public void StopMusicReq()
    {
        _current.Id = 0;
        Gate.Send(new StopMusicQ());
    }

    /// <summary>Reports the start of a game. The caller has deducted the stamina.</summary>
    public void StartPinball() => Gate.Send(new StartQ());

    /// <summary>Reports a revival. The caller has deducted its price.</summary>
    public void Revive() => Gate.Send(new ReStartQ());

    /// <summary>Reports the end of a game and adds its gold. The server pushes the foods.</summary>
    public void GetPinballReward(bool isWin, int gold, List<PinballFoodReward> foods)
    {
        Gate.Send(new GetRewardQ(isWin, gold, foods));
        Player.Current.ModifyGold(PinballReward.LimitGold(gold));
    }
}
