using NetMsg.Card;

namespace Logics.Players;

// Skins, and the daily draw that gives them.
partial class Card
{
    HashSet<int>? _skins;
    int _drawSkinLeftTimes, _currentSkinPoolIndex;

    /// <summary>The skin that the gallery marks as new; 0 for none.</summary>
    public int NewSkinId { get; private set; }

    void OnSkins(GetSkinInfoP info)
    {
        _skins = [.. info.Skins];
        _drawSkinLeftTimes = info.PickTime;
        _currentSkinPoolIndex = Math.Max(0, info.SystemLevel - 1);
        NewSkinId = info.NewSkin;
    }

    void OnSkinPicked(PickSkinP pick)
    {
        if (pick.Result is PickSkinResult.Success or PickSkinResult.Miss) ModifyDrawSkinTimes(-1);
        if (pick.Result == PickSkinResult.Success) AddSkin(pick.SkinId);
    }

    /// <summary>Loads the skins, the draws and the current pool, unless they are loaded.</summary>
    public async CoroutineTask SyncSkinInfo()
    {
        if (_skins is null) await Gate.SendAsync(new GetSkinInfoQ());
    }

    /// <summary>The owned skins, base skins included: the model's own set.</summary>
    public async CoroutineTask<HashSet<int>> GetSkins()
    {
        await SyncSkinInfo();
        return _skins!;
    }

    /// <summary>An index into <see cref="DuelCfg.SkinPools"/>.</summary>
    public async CoroutineTask<int> GetCurrentSkinPool()
    {
        await SyncSkinInfo();
        return _currentSkinPoolIndex;
    }

    public async CoroutineTask<int> GetDrawSkinLeftTimes()
    {
        await SyncSkinInfo();
        return _drawSkinLeftTimes;
    }

    /// <summary>False for every skin until the skins are loaded.</summary>
    public bool OwnsSkin(int skinId) => _skins?.Contains(skinId) == true;

    /// <summary>Adds a skin that the server has granted, and marks it as new unless it was owned.</summary>
    public void AddSkin(int skinId)
    {
        if (_skins?.Add(skinId) == true) NewSkinId = skinId;
    }

    /// <summary>Changes the number of draws on the client only.</summary>
    public void ModifyDrawSkinTimes(int value) => _drawSkinLeftTimes = Balance.Add(_drawSkinLeftTimes, value);

    /// <summary>Puts an owned skin on an owned card; does nothing otherwise, or if the card wears it already.</summary>
    public void SwapSkin(int cardId, int skinId)
    {
        if (_cards?.GetValueOrDefault(cardId) is not { } card || card.SkinId == skinId || !OwnsSkin(skinId)) return;
        card.SkinId = skinId;
        Gate.Send(new SwapSkinQ(cardId, skinId));
    }

    /// <summary>Makes this the pool to draw from. Returns false if it is already.</summary>
    public bool SwithSkinPool(int selectIndex)
    {
        if (selectIndex == _currentSkinPoolIndex) return false;
        _currentSkinPoolIndex = selectIndex;
        Gate.Send(new ChangeSystemLevelQ(selectIndex + 1));
        return true;
    }

    /// <summary>Uses a draw. A skin that is won is owned and marked as new when this completes.</summary>
    public async CoroutineTask<PickSkinP> PickSkin()
    {
        if (await GetDrawSkinLeftTimes() <= 0) return new(PickSkinResult.NoTimes, 0);
        return await Gate.SendAsync(new PickSkinQ());
    }

    public bool HasNewSkin(int cardId) => Player.Current.Cfg<CardCfgs>()[cardId]?.Skins.Contains(NewSkinId) == true;

    /// <summary>The player has looked at this card, which takes the mark from its new skin.</summary>
    public void InspectCard(int cardId)
    {
        if (!HasNewSkin(cardId)) return;
        NewSkinId = 0;
        Gate.Send(new ClickNewQ());
    }
}
