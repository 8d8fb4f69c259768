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
}
