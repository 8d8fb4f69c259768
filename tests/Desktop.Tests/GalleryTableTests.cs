using System.Numerics;
using Kelvarin.Desktop.Gallery;
using Kelvarin.Engine;
using Kelvarin.Tests;
using Script.AssetManagers;

namespace Kelvarin.Desktop.Tests;

/// <summary>The gallery's table, whose rails and flippers collide by their compiled models.</summary>
public sealed class GalleryTableTests
{
    [Fact, Trait("soak", "physics")]
    public void No_fast_ball_gets_through_a_rail_or_a_swinging_flipper()
    {
        using var phone = new Phone();
        var table = AssetManager.RequireGameObject("GalleryTable", null).Copy().Find("table")!;
        var balls = table.Children.Where(child => child.Name == "ball").Select(child => child.Get<Body3D>()!).ToList();
        var flipper = table.Find("flipper")!.Add<TablePage.SwingingBlade>();
        var random = new Random(Soak.Seed);
        float Any(float min, float max) => float.Lerp(min, max, random.NextSingle());
        for (int shot = 0; shot < Soak.Count(100, 10_000); shot++)
        {
            // The first ball is aimed at the middle of the flipper, the others anywhere.
            foreach (var (i, ball) in balls.Index())
            {
                var start = i == 0 ? new Vector3(Any(-3, -2), 0.5f, Any(8, 10)) : new(Any(-6, 6), 0.5f, Any(12, 15));
                float angle = i == 0 ? MathF.PI : Any(0, MathF.Tau);
                ball.Position = table.Transform.ToWorldPoint(start);
                ball.Velocity = Vector3.Transform(new(MathF.Sin(angle), 0, MathF.Cos(angle)), table.Transform.Rotation) * Any(20, 80);
            }
            bool hasLeftBlade = false;
            for (int frame = 0; frame < 30; frame++)
            {
                if (random.Next(5) == 0) flipper.Swing = flipper.Swing == 0 ? -56 : 0;
                phone.Frame();
                // The blade's transform is up to two frames ahead of the simulation, so a ball counts as through only well behind it.
                var aimed = OnBlade(balls[0]);
                hasLeftBlade |= aimed.X is < 0 or > 3 && aimed.Z < 1.5f;
                Assert.True(hasLeftBlade || aimed.Z > -0.7f, $"Seed {Soak.Seed}, shot {shot}: through the flipper, at {aimed}");
                foreach (var at in balls.Select(ball => table.Transform.ToLocalPoint(ball.Position)))
                    Assert.True(IsOnTable(at), $"Seed {Soak.Seed}, shot {shot}: off the table, at {at}");
            }
        }

        Vector3 OnBlade(Body3D ball) =>
            Vector3.Transform(ball.Position - flipper.Transform.Position, Quaternion.Conjugate(flipper.Get<Body3D>()!.Rotation));
    }

    static bool IsOnTable(Vector3 at) => at is { Y: > 0 and < 1.2f, Z: > -0.2f } && float.Hypot(at.X, Math.Max(at.Z - 19, 0)) < 7;
}
