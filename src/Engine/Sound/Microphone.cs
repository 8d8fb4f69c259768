namespace Kelvarin.Engine;

/// <summary>Records the player's voice. This one stands for a machine without a microphone; the platform brings a real one.</summary>
public class Microphone
{
    /// <summary>
    /// Begins a recording in place of a running one and returns the clip that it fills, silent where nothing has come yet.
    /// It ends by itself when the clip is full.
    /// </summary>
    public SoundClip Start(int seconds, int frequency)
    {
        Stop();
        var samples = new float[seconds * frequency];
        Record(samples, frequency);
        return SoundClip.FromSamples("microphone", samples, frequency);
    }

    public virtual void Stop() { }

    /// <summary>Fills the samples from their start while they arrive.</summary>
    protected virtual void Record(float[] samples, int frequency) { }
}
