using Kelvarin.Data;

namespace Kelvarin.Rules;

public enum MailableCardType { Card, Skin, GiftPack }

public sealed partial class MailableCardCfg
{
    [Stored] public MailableCardType Type;
    [Stored] public int CfgId;
}

/// <summary>What can be sent by post, and the diamonds that breaking it down gives instead.</summary>
public sealed partial class MailableCardCfgs
{
    [Stored] public string CardResolveHint = "";
    [Stored] public string PackResolveHint = "";
    [Stored] public int CardResolveRwd;
    [Stored] public int PackResolveRwd;
    [Stored] public Dictionary<int, MailableCardCfg> Mailables = [];

    /// <summary>Returns the key of a gift pack, given by its row of <see cref="PayCfg"/>.</summary>
    public int IdOfGiftPack(int payCfgId) =>
        Mailables.First(row => row.Value.Type == MailableCardType.GiftPack && row.Value.CfgId == payCfgId).Key;
}
