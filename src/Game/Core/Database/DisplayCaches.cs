using NetMsg.Card;

namespace Kelvarin.Game;

/// <summary>A player's display data, as last received from the server.</summary>
public partial class PlayerCache
{
    [Stored] public long PlayerId;
    [Stored] public int Head;
    [Stored] public int Frame;
    [Stored] public string Name = "";
    [Stored] public bool Online;
    [Stored] public bool Idle;
    [Stored] public TutorialProgress CardTutorial;

    /// <summary>Changed since it was last stored.</summary>
    public bool IsDirty;
}

/// <summary>A chat room's display data.</summary>
public partial class RoomCache
{
    [Stored] public long RoomId;
    [Stored] public int Head;
    [Stored] public int Frame;
    /// <summary>The server's time at which the room ends.</summary>
    [Stored] public int LifeTime;
    [Stored] public string Name = "";

    /// <summary>Changed since it was last stored.</summary>
    public bool IsDirty;
}
