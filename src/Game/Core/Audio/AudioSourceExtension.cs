namespace Kelvarin.Game;

public static class AudioSourceExtension
{
    /// <summary>Plays a one-shot sound effect, unless the player has switched sound effects off.</summary>
    public static void PlayEffect(this AudioSource source, SoundClip clip)
    {
        if (!AudioManager.AreEffectsMuted) source.PlayOnce(clip);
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
