namespace Kelvarin.Engine;

/// <summary>The space in which particles live, or in which a module's directions are meant.</summary>
public enum SimulationSpace
{
    /// <summary>The emitter's: particles move, turn and scale with it.</summary>
    Local,

    /// <summary>Particles stay behind when the emitter moves. On a canvas this is the canvas's space.</summary>
    World,

    /// <summary>That of <see cref="ParticleSystem.CustomSimulationSpace"/>.</summary>
    Custom,
}

/// <summary>Which scale of the emitter applies to its particles.</summary>
public enum ParticleScaling
{
    /// <summary>Its own and that of all parents.</summary>
    Hierarchy,

    /// <summary>Only its own.</summary>
    Local,

    /// <summary>The scale spreads the start positions; sizes and speeds stay.</summary>
    Shape,
}

/// <summary>What happens when a system and all below it have finished.</summary>
public enum ParticleStopAction { None, Disable, Destroy }

/// <summary>Keeps particles alive until newer ones need their place.</summary>
public enum ParticleRingBuffer
{
    Disabled,

    /// <summary>A particle rests at the end of its life.</summary>
    PauseUntilReplaced,

    /// <summary>A particle repeats <see cref="ParticleSystem.RingBufferLoopRange"/>, and lives out the rest when replaced.</summary>
    LoopUntilReplaced,
}

/// <summary>What a system does while no camera sees it.</summary>
public enum ParticleCulling
{
    AlwaysSimulate,

    /// <summary>Pauses if it loops; a single shot runs to its end.</summary>
    Automatic,
    Pause,

    /// <summary>Pauses, and makes up for the lost time when it is seen again.</summary>
    PauseAndCatchUp,
}

/// <summary>Where the emitter's velocity is taken from.</summary>
public enum EmitterVelocityMode
{
    /// <summary>The distance that it moved since the last frame.</summary>
    Transform,

    /// <summary>The nearest body on or above its object; the transform if there is none.</summary>
    Rigidbody,
}
