using System.Numerics;

namespace Kelvarin.Engine.Tests;

/// <summary>A world with tiled rooms and bodies. The lower left corner of a room's rows lies at the world's origin.</summary>
public abstract class TileWorld : TestWorld
{
    protected static Tilemap Room(string rows)
    {
        var room = new SceneObject("room");
        Tile[] legend = [new() { Letter = "#", ColliderType = TileCollider.Grid }];
        var map = (Tilemap)room.Add(new Tilemap { Legend = legend, Rows = rows, Origin = new(0, 0) });
        room.Add<TilemapCollider2D>();
        return map;
    }

    protected static SceneObject At(Vector2 position) => new("actor") { Transform = { Position = new(position, 0) } };

    protected static Body2D AddBody(SceneObject owner, Collider2D collider)
    {
        owner.Add(collider);
        return (Body2D)owner.Add(new Body2D { GravityScale = 0, FreezeRotation = true });
    }
}
