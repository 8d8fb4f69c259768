using System.Numerics;
using Kelvarin.Engine;
using Script.UI.Diary;

namespace Kelvarin.Desktop.Drive;

/// <summary>Walks about in the diary and talks to people, by keys. Call one of its methods every frame.</summary>
public sealed class DiaryRobot(World world)
{
    /// <summary>From here on, nobody hears the player.</summary>
    const float Earshot = 2.6f;

    readonly HashSet<Key> _held = [];
    bool _isLeaving;

    static DiaryScene Scene => DiaryScene.Current;

    /// <summary>The character whose talk holds the player or can begin; null for none.</summary>
    public static Npc? Partner => Scene.Npcs.FirstOrDefault(npc => npc.State != Npc.DialogueState.Invalid);

    /// <summary>Walks to a character until the two can talk, first away from it if they just have.</summary>
    /// <returns>True when they can talk, or do already.</returns>
    public bool Approach(Npc npc)
    {
        if (npc.State != Npc.DialogueState.Invalid)
        {
            ReleaseKeys();
            _isLeaving = false;
            return true;
        }
        var way = npc.Transform.Position.AsVector2() - Scene.Player.Position;
        if (way.Length() < Earshot - 1) _isLeaving = true;
        else if (way.Length() > Earshot) _isLeaving = false;
        Walk(_isLeaving ? new(way.X > 0 ? -1 : 1, 0) : way);
        return false;
    }

    /// <summary>Walks in a direction, as well as keys can.</summary>
    public void Walk(Vector2 way)
    {
        Hold(Key.D, way.X > 0.2f);
        Hold(Key.A, way.X < -0.2f);
        Hold(Key.W, way.Y > 0.2f);
        Hold(Key.S, way.Y < -0.2f);
    }

    /// <summary>Presses the action key.</summary>
    public void Talk()
    {
        Hold(Key.Space, !_held.Contains(Key.Space));
    }

    public void ReleaseKeys()
    {
        foreach (var key in _held.ToArray()) Hold(key, false);
    }

    void Hold(Key key, bool isHeld)
    {
        if (isHeld ? _held.Add(key) : _held.Remove(key)) world.Input.Feed(isHeld ? InputEvent.KeyDown(key) : InputEvent.KeyUp(key));
    }
}
