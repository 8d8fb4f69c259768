namespace Kelvarin.Game;

public static class AudioSourceExtension
{
    /// <summary>The effects that began in the frame <see cref="_frame"/>.</summary>
    static readonly WorldLocal<List<SoundClip>> _begun = new(() => []);
    static readonly WorldLocal<int> _frame = new();

    /// <summary>
    /// Plays a one-shot sound effect, unless the player has switched sound effects off. One that begins in several places at once is heard
    /// once.
    /// </summary>
    public static void PlayEffect(this AudioSource source, SoundClip clip)
    {
        if (AudioManager.AreEffectsMuted) return;
        int frame = source.World.Clock.Frame;
        if (_frame.Value != frame) _begun.Value.Clear();
        _frame.Value = frame;
        if (_begun.Value.Contains(clip)) return;
        _begun.Value.Add(clip);
        source.PlayOnce(clip);
    }

    /// <summary>
    /// Plays a one-shot sound. Await the result for its end; if the source's object is destroyed first, the await never returns.
    /// </summary>
    public static DelayAwaiter WaitablePlayOneShot(this AudioSource source, SoundClip clip, TimerValueRef? key = null)
    {
        source.PlayOnce(clip);
        return source.Delay(clip.Length, key);
    }
}
