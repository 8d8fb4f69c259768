using NetMsg.Card;

namespace Logics.Players;

/// <summary>The player's cards and everything that duels bring.</summary>
public sealed class Card : ServerModule
{
    /// <summary>Duel coins.</summary>
    public int Gold { get; set; }

    public override void Dispatch(IUnPackable msg)
    {
        if (msg is GetCardsInfoP info) Gold = info.Gold;
    }

    /// <summary>The server has given it.</summary>
    public void AddSkin(int skinId) { }
}
