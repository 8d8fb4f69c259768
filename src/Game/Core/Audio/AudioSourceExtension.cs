namespace Kelvarin.Game;

public static class AudioSourceExtension
{
    /// <summary>
    /// Plays a sound over whatever the source plays. <c>await</c> the result for its end, which never comes when the source's object goes
    /// first.
    /// </summary>
    public static DelayAwaiter WaitablePlayOneShot(this AudioSource source, SoundClip clip, TimerValueRef? key = null)
    {
        source.PlayOnce(clip);
        return source.Delay(clip.Length, key);
    }
}
