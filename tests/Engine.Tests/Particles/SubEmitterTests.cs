/*
 * Checks that a particle system sets off its sub-emitters at the right moment and place, and that
 * ribbons of their particles join or stay apart as set. Each test places the child system first,
 * names it in the parent's SubEmitters, plays some time and then inspects the child's particles or
 * the drawn vertices.
 */
using System.Numerics;

namespace Kelvarin.Engine.Tests;

public sealed class SubEmitterTests : ParticleWorldTest
{
    [Theory]
    [InlineData(SubEmitterType.Collision)]
    [InlineData(SubEmitterType.Trigger)]
    [InlineData(SubEmitterType.Manual)]
    public void A_drop_splashes_once_where_it_reaches_the_ground(SubEmitterType type)
    {
        var ground = new SceneObject("ground");
        var pond = ground.Add<BoxCollider>();
        (pond.Center, pond.Size) = (new(0, -5, 0), new(10));
        // Does not play by itself, so 3 particles mean one splash and 6 would mean two. The
        // lifetime of 9 outlasts the 3 seconds played.
        var splash = Place(new() { Emission = Burst(3), StartLifetime = 9, SimulationSpace = SimulationSpace.World, PlayOnAwake = false });
        var drop = new ParticleSystem
        {
            Emission = Burst(1),
            StartSpeed = -1,
            StartSize = 0.01f,
            StartLifetime = 2,
            SubEmitters = new() { Emitters = [new() { System = splash, Type = type }] },
            Collision = type == SubEmitterType.Collision ? new() { Planes = [ground.Transform] } : null,
            Trigger = type == SubEmitterType.Trigger ? new() { Colliders = [pond], Enter = ParticleOverlapAction.Callback } : null,
        };
        Place(drop, position: new(2, 1, 0));
        Seconds(1);
        // The drop starts at y = 1 and sinks one unit a second, so it has just come to the ground
        // and its lifetime of 2 is not over.
        if (type == SubEmitterType.Manual) drop.TriggerSubEmitter(0);
        Seconds(2);

        Assert.Equal(3, splash.ParticleCount);
        Near(new(2, 0, 0), splash.Particles[0].Position, 0.05f);
    }

    [Theory]
    [InlineData(true, false)]
    [InlineData(false, true)]
    public void Ribbons_of_different_parents_are_joined_unless_they_are_split(bool splits, bool isJoined)
    {
        new SceneObject("camera").Add<Camera>().Transform.Position = new(0, 0, -20);
        var tail = Place(new()
        {
            Emission = new() { RateOverTime = 10 },
            StartSize = 0.1f,
            Trails = new() { Mode = ParticleTrailMode.Ribbon, SplitSubEmitterRibbons = splits },
        });
        var rockets = Place(new()
        {
            StartSpeed = 2,
            StartSize = 0.1f,
            SubEmitters = new() { Emitters = [new() { System = tail, Type = SubEmitterType.Birth }] },
        });
        rockets.EmitAt(-Vector3.UnitX, 1);
        rockets.EmitAt(Vector3.UnitX, 1);
        Seconds(0.5);

        var quads = Draw().Vertices.ToArray().Chunk(4);
        // The rockets start at x = -1 and x = 1, so a quad with corners on both sides of 0 is a
        // ribbon that runs from one's tail to the other's.
        Assert.Equal(isJoined, quads.Any(quad => quad.Min(corner => corner.Position.X) < 0 && quad.Max(corner => corner.Position.X) > 0));
    }
}
