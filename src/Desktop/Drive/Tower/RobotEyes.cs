/*
 * Turns the actors of a room into a blurred, delayed picture by which positions can be rated for
 * danger. Look needs regular calls with a clock that doesn't run backwards: it records a glance,
 * queues it, and makes the newest one that is old enough the known state. NearestMonster and
 * DangerAt read only that state, and DangerAt moves each danger on from the time of its glance.
 */
using System.Numerics;
using Kelvarin.Engine;
using Script.UI.BabelTowers;

namespace Kelvarin.Desktop.Drive;

/// <summary>What the <see cref="TowerRobot"/> knows of a fight: only what is on the screen, late and inexact.</summary>
sealed class RobotEyes(Random random)
{
    const double ReactionSeconds = 0.25;

    /// <summary>The largest error of a position in world units, and of a flight as a share of its speed.</summary>
    const float PositionError = 0.25f, VelocityError = 0.12f;

    readonly record struct Danger(Vector2 Position, Vector2 Velocity, float Radius, float Weight);

    sealed record Glance(double Time, List<Danger> Dangers, List<Vector2> Monsters);

    readonly Queue<Glance> _pending = [];
    Glance _known = new(0, [], []);
    Room? _room;

    public void Look(Room room, double now)
    {
        if (room != _room)
        {
            (_room, _known) = (room, new(now, [], []));
            // Glances of the former room would otherwise become known here. Until the first new
            // one is old enough, the robot knows of no monster or danger.
            _pending.Clear();
        }

        var glance = new Glance(now, [], []);
        foreach (var child in room.ActorAnchor.Object.Children) Note(child.Get<Actor>()!, glance);
        _pending.Enqueue(glance);
        while (_pending.TryPeek(out var oldest) && oldest.Time <= now - ReactionSeconds + 0.001) _known = _pending.Dequeue();
    }

    public Vector2? NearestMonster(Vector2 from) =>
        _known.Monsters.Count == 0 ? null : _known.Monsters.MinBy(monster => Vector2.Distance(from, monster));

    /// <summary>0 is safe, and about 1 is a hit, if all things keep their course.</summary>
    public float DangerAt(Vector2 position, double time)
    {
        float sum = 0;
        foreach (var danger in _known.Dangers)
        {
            float distance = Vector2.Distance(position, danger.Position + danger.Velocity * (float)(time - _known.Time));
            // The share rises towards the middle: a bullet of radius 0.8 and weight 1.5 adds 1.2
            // at distance 0.4, and still about 0.45 just inside the edge. Overlapping dangers add
            // up.
            if (distance < danger.Radius) sum += danger.Weight * (1.3f - distance / danger.Radius);
        }
        return sum;
    }

    void Note(Actor actor, Glance glance)
    {
        if (!actor.IsAlive || actor is Player) return;
        var position = actor.Position + Error() * PositionError;
        bool isHostile = actor.Object.Layer == Layers.Named("MonsterBullet");
        switch (actor)
        {
            case Explosive bomb when isHostile:
                glance.Dangers.Add(new(position, default, bomb.ExplosionRange + 0.4f, 1));
                break;
            case Bullet bullet when isHostile:
                // The error grows with the speed: at 10 units a second, each axis is off by up to
                // 1.2.
                glance.Dangers.Add(new(position, bullet.Velocity + Error() * (VelocityError * bullet.Velocity.Length()), 0.8f, 1.5f));
                break;
            case Trap when actor.Object.Find("spikes")!.IsActive:
                glance.Dangers.Add(new(position, default, 1, 1.5f));
                break;
            case Monster:
                glance.Monsters.Add(position);
                glance.Dangers.Add(new(position, default, actor is Boss ? 2.2f : 1.6f, 0.4f));
                NoteWarnings(actor.Object, position, glance);
                break;
        }
    }

    static void NoteWarnings(SceneObject monster, Vector2 position, Glance glance)
    {
        if (monster.Find("_effectAnchor/reach") is { IsActive: true } reach)
            glance.Dangers.Add(new(position, default, reach.Transform.LocalScale.X + 0.4f, 1));
        if (monster.Find("_effectAnchor/lane") is not { IsActive: true } lane) return;
        var size = lane.Get<SpriteRenderer>()!.Size;
        // A lane becomes a row of circles one unit apart: a size.X of 3.5 gives four, at 0, 1, 2
        // and 3.
        for (float along = 0; along <= size.X; along++)
            glance.Dangers.Add(new(position + lane.Transform.Right.AsVector2() * along, default, size.Y, 0.6f));
    }

    /// <summary>
    /// Each axis lies from -1 up to, but not including, 1.
    /// </summary>
    Vector2 Error() => new Vector2(random.NextSingle(), random.NextSingle()) * 2 - Vector2.One;
}
