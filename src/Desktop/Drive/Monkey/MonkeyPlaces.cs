using NetMsg.App;

namespace Kelvarin.Desktop.Drive;

/// <summary>
/// Where the monkey plays, as steps that start at the home page and are separated by semicolons, and what goes wrong meanwhile.
/// </summary>
sealed class MonkeyPlaces(Random dice)
{
    public const string Home = "sleep 0";

    /// <summary>Ends with the questions for a new player. The number sign stands for a number that is new each time.</summary>
    const string Registration = "server kick; tap _confirmBtn; tap _registerButton; tap _account; type moon#; key tab; type secret12; "
        + "key tab; type secret12; key enter; wait _startButton; tap _startButton; wait enter 20";

    static readonly string[] All =
    [
        Home, "open dragon 1", "battle Offensive", "battle Defensive", "fight open 1", "tower open", "pinball open 1", "diary open 1",
        // Through the notice to the login screens.
        "server kick",
        Registration,
        "server ring 雷鸣酱; tap PickUpButton",
        "open Chat; tap contactsTab; tap text 林小满; tap _sendBtn",
        "open Chat; tap contactsTab; tap FindGroupBt; tap type5; tap text 新手村茶馆; tap confirm",
        "open Chat; tap text 新手村茶馆; tap _setBtn",
        "open Buy; tap store",
        "open Buy; tap recharge",
        "open Buy; tap cards",
        "open Buy; tap _postBtn; tap place1",
        "open SIMSet; tap _systemSettingsBtn",
        "open SIMSet; tap _mailBtn",
        "open PrisonBreak; tap _inputField; type 0417; tap _loginBtn; wait gone _loginPanel",
        "open PrisonBreak; tap _backStageBtn",
        "open dragon 1; tap FriendshipBt",
        "open Egg; tap Egg1; tap IdentifyBt; tap confirm",
        "open ParallelWorld; tap _starBtn; tap _startBtn",
        "open Duel; tap rank; tap _rankBoardBtn",
        "open Duel; tap galleryTab; tap _poolBtn; tap _drawBtn",
        "open Chat; tap text 白老师",
        "open Duel; tap sport; tap _fightBtn",
        "open Duel; tap rank",
        "open Duel; tap galleryTab",
        "open Duel; tap storeTab",
        "open Duel; tap _diaryTab",
        .. from app in Enum.GetValues<AppType>()
            where app is not (AppType.Invalid or AppType.Breed or AppType.End)
            select $"open {app}",
    ];

    readonly Queue<string> _next = [];

    int _tours;

    /// <summary>Whether each place has been seen as often as the others.</summary>
    public bool IsTourOver => _next.Count == 0;

    /// <summary>Each place once, in a new order, before any comes again.</summary>
    public string Next()
    {
        if (_next.Count == 0)
        {
            string[] order = [.. All];
            dice.Shuffle(order);
            _tours++;
            foreach (string place in order) _next.Enqueue(place.Replace("#", $"{_tours}"));
        }
        return _next.Dequeue();
    }

    /// <summary>Some are refused in some situations, such as a call for a player who has just left.</summary>
    public string Trouble() => dice.Next(19) switch
    {
        0 or 1 => "server kill",
        2 or 3 => "server pause",
        4 => $"size {dice.Next(200, 1000)}x{dice.Next(200, 1000)}",
        5 => "server kick",
        15 or 16 => "minimize",
        6 => "server day",
        7 => "server announce 今晚有雨 1",
        8 => "server ring 雷鸣酱",
        9 => "server challenge 1",
        10 => "server friendrequest 阿木",
        11 => "server friendline 雷鸣酱 来一局？",
        12 => "server unfriend 雷鸣酱",
        17 => "server roominvite 阿木 长安夜话",
        13 => "server give Egg 1 5",
        14 => "server write 晚安 早点休息。",
        _ => $"server stamina {dice.Next(100)}",
    };

    /// <summary>What ends a trouble; null if it ends by itself, as the game restarts services that have died.</summary>
    public static string? CureOf(string trouble) => trouble switch
    {
        "server pause" => "server resume",
        "minimize" => "restore",
        ['s', 'i', 'z', 'e', ..] => "size 540x960",
        _ => null,
    };
}
