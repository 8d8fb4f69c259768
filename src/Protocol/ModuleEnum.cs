/*
 * Gives each server module one bit for masks and the reply id at which its block starts.
 */
namespace NetMsg;

/// <summary>The server's modules; a listener's mask holds the bits of those that it wants.</summary>
[Flags]
public enum ModuleEnum
{
    /// <summary>
    /// A block ends where the next higher one starts: Mail has 153 and 154, as Journal starts at
    /// 155. Bits rise while ids fall.
    /// </summary>
    [Replies(162)] PrisonBreak = 1,
    [Replies(155)] Journal = 2,
    [Replies(153)] Mail = 4,
    [Replies(144)] Setting = 8,
    [Replies(132)] CrazyShopping = 16,
    [Replies(130)] CardBattle = 32,
    [Replies(128)] WishMission = 64,
    [Replies(126)] Food = 128,
    [Replies(119)] Hatch = 256,
    [Replies(113)] Player = 512,
    [Replies(111)] Music = 1024,
    [Replies(107)] Wallpaper = 2048,
    [Replies(97)] ParallelWorld = 4096,
    [Replies(68)] Card = 8192,
    [Replies(35)] Chat = 16384,
    [Replies(19)] Phone = 32768,
    [Replies(15)] Dragon = 65536,
    [Replies(12)] Equip = 131072,
    [Replies(10)] Map = 262144,
    [Replies(6)] App = 524288,
    [Replies(0)] Gate = 1048576,
}
