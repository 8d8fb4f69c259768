namespace Kelvarin.Engine;

/// <summary>
/// Hears the sources that have a <see cref="AudioSource.SpatialBlend"/> from its place, usually that of the camera. Without one they
/// sound the same everywhere. If there are several, the first that was enabled counts.
/// </summary>
public sealed class AudioListener : Component
{
    protected override void OnEnable() => World.Part<SoundMixer>().Listeners.Add(this);
    protected override void OnDisable() => World.Part<SoundMixer>().Listeners.Remove(this);
}
