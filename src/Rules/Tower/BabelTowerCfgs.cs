/*
 * Describes towers as nested data: a tower has floors, and a floor has one spawn room, one boss
 * room and a list of normal rooms. Boss and normal rooms name the actors to place by their ids in
 * BabelActorCfgs, and TowerChecks verifies these references. The table itself adds settings that
 * its towers share.
 */
using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Rules;

public sealed partial class NpcGenerateCfg
{
    /// <summary>
    /// May name monsters, traps, obstacles and props other than weapon props.
    /// </summary>
    [Stored] public int[] Ids = [];
    [Stored] public int Number;
    [Stored] public List<Vector2> SpawnPos = [];
}

public abstract partial class RoomCfg
{
    [Stored, Template] public string Prefab = "";
}

/// <summary>Where the player begins a floor.</summary>
public sealed partial class SpawnRoomCfg : RoomCfg
{
    [Stored] public int Health;
    [Stored] public int WeaponId;
    [Stored, Graph] public string Dialog = "";
}

public sealed partial class BossRoomCfg : RoomCfg
{
    [Stored] public string Describe = "";
    /// <summary>
    /// At least one entry must list monsters only, as in a normal room.
    /// </summary>
    [Stored] public NpcGenerateCfg[] NpcGenerates = [];
}

public sealed partial class NormalRoomCfg : RoomCfg
{
    [Stored] public NpcGenerateCfg[] NpcGenerates = [];
}

public sealed partial class FloorCfg
{
    /// <summary>More health for every monster of the floor.</summary>
    [Stored] public int HpIncrement;
    [Stored] public SpawnRoomCfg SpawnRoom = new();
    [Stored] public BossRoomCfg BossRoom = new();
    [Stored] public List<NormalRoomCfg> NormalRooms = [];
}

/// <summary>Triggers of the banner.</summary>
public sealed partial class BabelAniCfg
{
    [Stored] public string PlayDeath = "";
    [Stored] public string ReConnect = "";
    [Stored] public string Clear = "";
    [Stored] public string GameOver = "";
}

public sealed partial class BabelTowerCfg
{
    [Stored] public int Id;
    [Stored, Sound] public string BGM = "";

    /// <summary>Least number of floors, and the number below which it stays.</summary>
    [Stored] public Vector2i FloorNumber;
    /// <summary>
    /// Needs a row for the highest possible floor: a FloorNumber of (3, 6) allows 3 to 5 floors and
    /// so needs 5 rows.
    /// </summary>
    [Stored] public FloorCfg[] Floors = [];
}

[AtLeast(1)]
public sealed partial class BabelTowerCfgs : ScriptIdCfg<BabelTowerCfg>
{
    [Stored] public float DrawbackDuration;

    /// <summary>Seconds that a health bar stays after a hit.</summary>
    [Stored] public float HpShowDuration;
    [Stored, Sound] public string NoAmmoAudio = "";
    /// <summary>
    /// The qualifier is needed, since plain StringCfg would mean the class in Kelvarin.Rules.
    /// </summary>
    [Stored] public BabelTower.StringCfg StringCfg = new();
    [Stored] public BabelAniCfg BabelAniCfg = new();
    [Stored, Material] public string BeAttackMat = "";
}
