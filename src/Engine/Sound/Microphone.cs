namespace Kelvarin.Engine;

/// <summary>Records audio. This base class is for machines without a microphone; the platform layer supplies a real one.</summary>
public class Microphone
{
    /// <summary>
    /// Starts a recording, replacing any running one, and returns the clip that it fills (silent until data arrives). Recording stops when
    /// the clip is full.
    /// </summary>
    public SoundClip Start(int seconds, int frequency)
    {
        Stop();
        var samples = new float[seconds * frequency];
        Record(samples, frequency);
        return SoundClip.FromSamples("microphone", samples, frequency);
    }

    /// <summary>
    /// Returns false while samples of the recording's first seconds are still on their way from the system. <see cref="Stop"/> drops them.
    /// </summary>
    public virtual bool HasRecorded(double seconds) => true;

    public virtual void Stop() { }

    /// <summary>Fills the buffer from its start as samples arrive.</summary>
    protected virtual void Record(float[] samples, int frequency) { }
}
