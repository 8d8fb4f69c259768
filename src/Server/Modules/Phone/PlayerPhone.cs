using NetMsg.Phone;

namespace Kelvarin.Server;

/// <summary>A player's contacts. Friendship between two players is stored on both sides; bots store nothing.</summary>
sealed partial class PlayerPhone
{
    [Stored] public List<long> Friends = [];
    [Stored] public List<long> BlackList = [];
    [Stored] public CallerSetup CallerSetup;
}
