namespace Kelvarin.Game;

/// <summary>Makes hair and hanging things swing after whatever carries them.</summary>
public sealed class CharacterPhysics(CharacterPhysicsData data)
{
    /// <summary>The highest frequency that is stable at <see cref="MaxStep"/>, with a margin.</summary>
    public const float MaxFrequency = 8;

    const float MaxStep = 1 / 120f;

    readonly (float Position, float Velocity)[] _masses = new (float, float)[data.Springs.Length];

    public void Update(float seconds, float[] values)
    {
        int steps = (int)MathF.Ceiling(seconds / MaxStep);
        for (int i = 0; i < _masses.Length; i++)
        {
            var spring = data.Springs[i];
            ref var mass = ref _masses[i];
            float target = values[spring.Input];
            float rate = spring.Frequency * MathF.Tau;
            for (int step = 0; step < steps; step++)
            {
                float acceleration = rate * rate * (target - mass.Position) - 2 * spring.Damping * rate * mass.Velocity;
                mass.Velocity += acceleration * seconds / steps;
                mass.Position += mass.Velocity * seconds / steps;
            }
            values[spring.Output] += mass.Position - target;
        }
    }
}
