using System.Collections;
using NetMsg.Player;

namespace Kelvarin.Game;

// Data for real-money purchases, requested once.
partial class Player
{
    string _payUrl = "";
    BitArray? _payFlags;

    /// <summary>The address that a payment is reported to.</summary>
    public async CoroutineTask<string> GetPayUrl()
    {
        if (string.IsNullOrWhiteSpace(_payUrl)) _payUrl = (await Gate.SendAsync(new GetPayNotifyUrlQ())).Url;
        return _payUrl;
    }

    /// <summary>A bit for each kind of purchase that was made before.</summary>
    public async CoroutineTask<BitArray> GetPayFlags()
    {
        if (_payFlags is null)
        {
            var reply = await Gate.SendAsync(new GetPayFlagsQ());
            _payFlags ??= reply.Flags;
        }
        return _payFlags;
    }

    /// <summary>Records a purchase. Flags that aren't loaded yet will contain it.</summary>
    public void ModifyPayFlags(int cfgId)
    {
        if (_payFlags is null) return;
        if (cfgId >= _payFlags.Length) _payFlags.Length = 2 * cfgId;
        _payFlags[cfgId] = true;
    }
}
