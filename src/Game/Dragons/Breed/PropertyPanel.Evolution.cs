namespace Kelvarin.Game;

// Evolving and breaking, and the card that each of them brings.
public sealed partial class PropertyPanel
{
    /// <summary>Which screen shows the next card that the server grants.</summary>
    public enum GetMailableReceiverType { Evolve, Break }

    [Stored] EvolveAnimPanel _evolveAnimPanel;
    [Stored] GainCardPanel _gainCardPanel;
    [Stored] MergeSelectPanel _mergeSelectPanel;
    [Stored] BreakAnimPanel _breakAnimPanel;

    GetMailableReceiverType _getMailableReceiver;

    /// <summary>Holds the card back until the animation has ended. Null until the dragon evolves or breaks.</summary>
    AsyncCompletedWaiter? _getMailableWaiter;

    public NotifierEventType AttentionEvents => NotifierEventType.GetMailableCard;

    async void Evolve()
    {
        var dragon = Dragon;
        if (GetEvolveRefusal(dragon) is { } refusal)
        {
            FlyTip.Refuse(refusal);
            return;
        }
        UpgradeBt.Interactable = false;
        if (await Manager.MessageBox.ShowEvole() == MessageBoxButton.Ok)
        {
            var waiter = ExpectCard(GetMailableReceiverType.Evolve);
            var (oldId, newId) = (dragon.CfgId, dragon.Cfg.EvoId);
            Player.Current.Dragons.EvolveDragon(dragon.Id, newId);
            await _evolveAnimPanel.Display(oldId, newId, EvolveRefresh);
            waiter.Signal();
        }
        UpgradeBt.Interactable = true;
    }

    static string? GetEvolveRefusal(Dragon dragon)
    {
        if (dragon.Level < dragon.Cfg.EvoLv) return Strings.NeedMoreLv;
        int needed = Manager.BreedCfg.EvolutionLvlLimit;
        bool isReady = dragon.IsEquiped() && dragon.Equip!.Level >= needed;
        return isReady ? null : string.Format(Strings.EvoloveNeedEquipment, needed);
    }

    /// <summary>Shows the new kind; called while the animation covers the stage.</summary>
    public void EvolveRefresh()
    {
        // The connection may have ended during the animation.
        if (Player.Instance is null) return;
        Manager.OnEvolveComplete();
        Refresh();
    }

    public void OnFriendshipClick()
    {
        if (GetBreakRefusal(Dragon) is { } refusal)
        {
            FlyTip.Refuse(refusal);
            return;
        }
        var waiter = ExpectCard(GetMailableReceiverType.Break);
        Player.Current.Dragons.BreakDragon(Dragon.Id);
        waiter.Signal();
    }

    static string? GetBreakRefusal(Dragon dragon)
    {
        if (!dragon.IsActiveFriendShip()) return Strings.FriendShipInactive;
        if (dragon.FriendExp < Dragon.MaxPropertyValue) return Strings.FriendShipNotEnough;
        return dragon.IsBreaked ? Strings.AlreadyBreak : null;
    }

    AsyncCompletedWaiter ExpectCard(GetMailableReceiverType receiver)
    {
        _getMailableReceiver = receiver;
        return _getMailableWaiter = new(1);
    }

    public async void DispatchEvent(NotifierEvent e)
    {
        if (e is not GetMailableCardEvent gained || _getMailableWaiter is null) return;
        var card = Helper.getCfg<MailableCardCfgs>(AssetRoot).Mailables.GetValueOrDefault(gained.MailableCfgId);
        if (card is not { Type: MailableCardType.Skin }) return;
        await _getMailableWaiter.While(this);
        if (_getMailableReceiver == GetMailableReceiverType.Evolve) _gainCardPanel.DisplayByEvolve(card.CfgId);
        else _breakAnimPanel.Display(gained);
    }
}
