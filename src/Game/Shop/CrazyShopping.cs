using NetMsg.CrazyShopping;

namespace Kelvarin.Game;

/// <summary>A number that the server tells when it is first asked for.</summary>
public sealed class SyncValue
{
    /// <summary>Null while it is not known.</summary>
    public int? Value { get; internal set; }

    /// <summary>Does nothing while the number is not known: the server will tell the new one.</summary>
    public void Modify(int value) => Value = Balance.Add(Value, value);
}

public sealed class CrazyShopping : ServerModule
{
    public SyncValue PostMoney { get; } = new();
    public SyncValue Ticket { get; } = new();

    /// <summary>A gift pack has arrived among the mailable cards.</summary>
    public void NoticeNewGiftPack() { }

    public override void Dispatch(IUnPackable msg)
    {
        if (msg is GetPostInfoP post) (PostMoney.Value, Ticket.Value) = (post.Gold, post.Ticket);
    }
}
