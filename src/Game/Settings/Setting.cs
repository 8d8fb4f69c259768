using System.Collections;
using NetMsg.Player;
using NetMsg.Setting;

namespace Kelvarin.Game;

partial class Player
{
    public Setting Setting { get; } = new();
}

/// <summary>The theme, heads and frames, achievements, and gift codes.</summary>
public sealed class Setting() : ServerModule(ModuleEnum.Setting)
{
    readonly SyncedPhoneSetting _theme = new(() => Gate.Send(new GetThemeIndexQ()),
        () => Player.Current.Persistent.Theme, id => Player.Current.Persistent.Theme = id);
    BitArray? _heads;
    Dictionary<int, FrameInfo>? _frames;
    Dictionary<AchievementType, int>? _achievementInfos;

    /// <summary>Setting it changes this machine only; <see cref="SetTheme"/> tells the server too.</summary>
    public int ThemeId { get => _theme.Id; set => _theme.Id = value; }

    /// <summary>The player's own name, head and frame.</summary>
    public static PlayerCache Card => DynamicCaches.GetPlayerCache(Player.Current.PlayerId);

    /// <summary>Asks for the server's version of <see cref="Card"/>: it filters names, and may have missed a change.</summary>
    public static void RequestCard() => DynamicCaches.TriggerPlayerCacheRefresh([Player.Current.PlayerId],
        (int)(PlayerDynamicTag.Head | PlayerDynamicTag.HeadFrame | PlayerDynamicTag.Name));

    public void SetTheme(int index)
    {
        _theme.Id = index;
        Gate.Send(new SetThemeIndexQ(index));
    }

    public override void Dispatch(IUnPackable msg, IServerCallbackable? request)
    {
        switch (msg)
        {
            case NoticeThemeIndexP theme when !_theme.Is(theme.Index):
                _theme.Id = theme.Index;
                Notifier.Dispatch(new RefreshThemeEvent(theme.Index));
                break;
            case NoticeAchievementP notice when _achievementInfos is not null:
                _achievementInfos[(AchievementType)notice.Info.AchievementId] = notice.Info.Times;
                break;
            case NewHeadFrameP frame:
                _frames?.TryAdd(frame.Frame, new(frame.Frame, false));
                break;
        }
    }

    /// <summary>A bit for each head that the player owns.</summary>
    public async CoroutineTask<BitArray> GetHeadAsync()
    {
        if (_heads is null)
        {
            var owned = (await Gate.SendAsync(new GetHeadsInfoQ())).Heads;
            owned.Length = Player.Current.Cfg<HeadCfgs>().Length;
            _heads ??= owned;
        }
        return _heads;
    }

    public async CoroutineTask<bool> IsHeadUnlocked(int index) => (await GetHeadAsync())[index];

    /// <summary>The server has given it.</summary>
    public async CoroutineTask UnlockHead(int index)
    {
        var heads = await GetHeadAsync();
        if ((uint)index < (uint)heads.Length) heads[index] = true;
    }

    /// <summary>Wears a head that the player owns.</summary>
    public async CoroutineTask SetHead(int index)
    {
        if (!await IsHeadUnlocked(index) || Card.Head == index) return;
        Gate.Send(new SetHeadQ(index));
        DynamicCaches.Change(Player.Current.PlayerId, own => own.Head = index);
    }

    public async CoroutineTask<BuyHeadResult> BuyHead(BuyHeadCfg cfg)
    {
        int? balance = cfg.MoneyType switch
        {
            MoneyType.Gold => Player.Current.Gold,
            MoneyType.Diamond => Player.Current.Diamond,
            _ => null,
        };
        if (balance < cfg.Price) return BuyHeadResult.NoMoney;
        var result = (await Gate.SendAsync(new BuyHeadQ(cfg.HeadId))).Result;
        if (result != BuyHeadResult.Success) return result;
        await UnlockHead(cfg.HeadId);
        if (cfg.MoneyType == MoneyType.Gold) Player.Current.Gold -= cfg.Price;
        if (cfg.MoneyType == MoneyType.Diamond) Player.Current.Diamond -= cfg.Price;
        return result;
    }

    /// <summary>Loads the frames that were earned.</summary>
    public async CoroutineTask SynchronizedFrames()
    {
        if (_frames is not null) return;
        var reply = await Gate.SendAsync(new GetHeadFramesQ());
        _frames ??= reply.Frames.ToDictionary(frame => frame.FrameId);
    }

    /// <summary>Collects the reward of a frame, which the caller books and shows, or wears it once that is done.</summary>
    public async CoroutineTask<ClickFrameResult> ClickHeadFrame(int index)
    {
        var result = (await Gate.SendAsync(new ClickFrameQ(index))).Result;
        if (result == ClickFrameResult.GetedReward && _frames?.GetValueOrDefault(index) is { } frame) frame.GetedReward = true;
        if (result == ClickFrameResult.ChangedFrame) DynamicCaches.Change(Player.Current.PlayerId, own => own.Frame = index);
        return result;
    }

    /// <summary>Frame 0 is none, which everybody has. For the others load the frames first.</summary>
    public bool IsFrameUnlock(int index) => index == 0 || _frames!.ContainsKey(index);

    /// <inheritdoc cref="IsFrameUnlock"/>
    public bool IsFrameRwdGeted(int index) => index == 0 || _frames!.TryGetValue(index, out var frame) && frame.GetedReward;

    /// <summary>How often the player has done what counts.</summary>
    public async CoroutineTask<Dictionary<AchievementType, int>> GetAchievementAsync()
    {
        if (_achievementInfos is null)
        {
            var reply = await Gate.SendAsync(new GetAchievementInfoQ());
            var infos = new Dictionary<AchievementType, int>();
            for (var type = AchievementType.None; type < AchievementType.End; type++) infos[type] = 0;
            foreach (var info in reply.Infos) infos[(AchievementType)info.AchievementId] = info.Times;
            _achievementInfos ??= infos;
        }
        return _achievementInfos;
    }

    /// <summary>The reward is booked; there may be none.</summary>
    public async CoroutineTask<UseGiftCodeP> UseGiftCode(string giftCode)
    {
        var reply = await Gate.SendAsync(new UseGiftCodeQ(giftCode));
        if (reply is { Result: UseGiftCodeResult.Success, Reward: { } reward }) Player.Current.AddReward(reward);
        return reply;
    }
}
