namespace Kelvarin.Game;

public enum AudioChannelType
{
    /// <summary>Music.</summary>
    Background,

    /// <summary>Clicks and effects.</summary>
    Foreground,

    /// <summary>Voices, ring tones and calls, which pause the other channels.</summary>
    Mutex,

    /// <summary>The chime for news. It may come at any time, so it cuts off no other sound, and rings out when the scene changes.</summary>
    News,
}

public enum PlayStateType { Ready, Playing, Pause }

/// <summary>Plays one sound at a time. Its assets belong to the scene.</summary>
public sealed partial class AudioChannel : AssetNodeWidget
{
    /// <summary>Seconds in which one music gives way to the next.</summary>
    const float MusicFadeTime = 0.5f;

    /// <summary>Seconds within which a sound counts as just started.</summary>
    const float StartTime = 0.02f;

    List<ActionAwaiter> _awaiters = [], _backUps = [];
    AudioSource _audioSource = null!;
    Func<bool> _isPlaying = null!;
    Routine? _endWatch;

    public AudioChannelType ChannelType { get; private set; }

    /// <summary>The sound that was last played by name; empty if it was stopped or another clip has replaced it.</summary>
    public string AudioName { get; private set; } = "";

    /// <summary>Ready when there is no sound or it has ended.</summary>
    public PlayStateType State { get; private set; }

    /// <summary>Whether the channel is muted; it still plays, silently.</summary>
    public bool Mutex { get => _audioSource.IsMuted; set => _audioSource.IsMuted = value; }

    public float Volume { get => _audioSource.Volume; set => _audioSource.Volume = value; }

    public AudioChannel Initialize(AudioChannelType channelType)
    {
        ChannelType = channelType;
        _audioSource = Object.Add<AudioSource>();
        (_audioSource.IgnoreListenerPause, _audioSource.Priority) = (true, 0);
        if (channelType == AudioChannelType.Background) _audioSource.FadeOutTime = MusicFadeTime;
        _isPlaying = () => _audioSource.IsPlaying;
        return this;
    }

    public AudioChannel Play()
    {
        State = PlayStateType.Playing;
        if (_audioSource.IsPlaying) return this;
        _audioSource.Play();
        _endWatch?.Stop();
        _endWatch = Run(WatchEnd());
        return this;
    }

    public AudioChannel Play(string audioName, bool isLoop = false)
    {
        if (audioName == AudioName) return Play();
        Stop();
        SoundClip clip;
        try
        {
            clip = audioName.LoadAudioClip(AssetRoot);
        }
        catch (Exception)
        {
            // The error is already logged. Play an empty clip, so that code awaiting the end continues; the next call retries.
            return Play(SoundClip.FromSamples(audioName, [], 44100));
        }
        Play(clip, isLoop);
        AudioName = audioName;
        return this;
    }

    public AudioChannel Play(SoundClip clip, bool isLoop = false)
    {
        if (clip == _audioSource.Clip) return Play();
        Stop();
        (AudioName, _audioSource.Loop, _audioSource.Clip) = ("", isLoop, clip);
        return Play();
    }

    /// <summary>Starts the sound again, so that each of several quick taps is heard. Code that awaits its end keeps waiting.</summary>
    public void Rewind()
    {
        if (_audioSource.Position > StartTime) _audioSource.Play();
    }

    public void Pause()
    {
        State = PlayStateType.Pause;
        _audioSource.Pause();
        _endWatch?.Stop();
    }

    /// <summary>Stops the sound. Code that awaits it never resumes.</summary>
    public void Stop()
    {
        if (State == PlayStateType.Ready) return;
        State = PlayStateType.Ready;
        _audioSource.Stop();
        _endWatch?.Stop();
        (_audioSource.Clip, AudioName) = (null, "");
        foreach (var awaiter in _awaiters) AudioManager.FreeActionAwaiter(awaiter);
        _awaiters.Clear();
    }

    /// <summary><c>await channel;</c> resumes when the sound has ended.</summary>
    public Awaiter GetAwaiter()
    {
        var awaiter = AudioManager.AllocActionAwaiter();
        _awaiters.Add(awaiter);
        return awaiter;
    }

    IEnumerator<Wait> WatchEnd()
    {
        yield return Wait.While(_isPlaying);
        State = PlayStateType.Ready;
        InvokeAwaiter();
    }

    /// <summary>Resumes the waiters. Any that await again wait for the next sound.</summary>
    public void InvokeAwaiter()
    {
        // Guard against re-entry from a continuation.
        if (_backUps.Count > 0) return;
        (_awaiters, _backUps) = (_backUps, _awaiters);
        foreach (var awaiter in _backUps)
        {
            try
            {
                awaiter.Invoke();
            }
            catch (Exception e)
            {
                Log.Exception(e, $"After a sound of the {ChannelType} channel");
            }
            AudioManager.FreeActionAwaiter(awaiter);
        }
        _backUps.Clear();
    }
}
