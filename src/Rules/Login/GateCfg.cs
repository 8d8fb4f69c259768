using Kelvarin.Data;

namespace Kelvarin.Rules;

/// <summary>The link to the game server.</summary>
public sealed partial class GateCfg
{
    [Stored] public float HeartTime;
    [Stored] public float WaitTime;
    [Stored] public string KickByRelogin = "";
    [Stored] public string ConnectLost = "";
}
