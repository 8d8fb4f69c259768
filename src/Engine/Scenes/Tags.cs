namespace Kelvarin.Engine;

/// <summary>The tags that code looks for. Content can't use any other.</summary>
public static class Tags
{
    public static IReadOnlyList<string> Names { get; } =
        ["MainCamera", "Guide", "Player", "Monster", "Prop", "Obstacle", "Trap", "PlayerBullet", "MonsterBullet", "Ammunition", "Wall"];
}
