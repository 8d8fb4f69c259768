namespace Kelvarin.Game;

/// <summary>
/// All of the game's sound goes through four channels. A sound on <see cref="AudioChannelType.Mutex"/> pauses the others until it ends.
/// </summary>
public static class AudioManager
{
    static readonly WorldLocal<AudioChannel[]> _channels = new(() => new AudioChannel[4]);
    static readonly WorldLocal<Stack<ActionAwaiter>> _awaiterCaches = new(() => []);
    static readonly Action _resumeOthers = ResumeOthers;
    static readonly WorldLocal<Component?> _musicHolder = new();

    /// <summary>Creates the channels, which last as long as the game.</summary>
    public static void Initialize()
    {
        for (int type = 0; type < _channels.Value.Length; type++)
        {
            var channel = new SceneObject("AudioChannel");
            channel.World.Scenes.MakePersistent(channel);
            _channels.Value[type] = channel.Add<AudioChannel>().Initialize((AudioChannelType)type);
        }
    }

    /// <summary>False in previews and tests that have no channels.</summary>
    public static bool IsReady => _channels.Value[0].Live() is not null;

    /// <summary>Whether the player has switched sound effects off; for sources that play outside the channels.</summary>
    public static bool AreEffectsMuted => PlayerPersistent.Current is { SoundMute: true };

    /// <summary>Resumes the channel's sound, or replays it if it has ended.</summary>
    public static AudioChannel Play(AudioChannelType type) => HoldOthers(_channels.Value[(int)type].Play());

    /// <summary>
    /// Plays a sound by name; if it is already playing, it continues. Await the channel for the sound's end; if the sound is stopped or
    /// replaced, the await never returns.
    /// </summary>
    public static AudioChannel Play(AudioChannelType type, string audioName, bool isLoop = false) =>
        HoldOthers(_channels.Value[(int)type].Play(audioName, isLoop));

    public static AudioChannel Play(AudioChannelType type, SoundClip audioClip, bool isLoop = false) =>
        HoldOthers(_channels.Value[(int)type].Play(audioClip, isLoop));

    public static void PlayNoWait(AudioChannelType type, string audioName, bool isLoop = false) => Play(type, audioName, isLoop);

    public static void SetVolume(AudioChannelType type, float volume) => _channels.Value[(int)type].Volume = volume;
    public static float GetVolume(AudioChannelType type) => _channels.Value[(int)type].Volume;
    public static void Pause(AudioChannelType type) => _channels.Value[(int)type].Pause();

    /// <summary>Stopping the mutex channel leaves the others paused, until something plays them.</summary>
    public static void Stop(AudioChannelType type) => _channels.Value[(int)type].Stop();

    /// <summary>Stops the mutex channel and resumes the channels that it had paused.</summary>
    public static void EndMutex()
    {
        Stop(AudioChannelType.Mutex);
        ResumeOthers();
    }

    /// <summary>Keeps the music paused, also between sounds of the mutex channel, until <see cref="ReleaseMusic"/>.</summary>
    /// <param name="holder">The screen of a call. The next one takes over from it.</param>
    public static void HoldMusic(Component holder)
    {
        _musicHolder.Value = holder;
        if (IsPlaying(AudioChannelType.Background)) Pause(AudioChannelType.Background);
    }

    /// <summary>Stops the mutex channel. The music goes on unless another screen holds it by now.</summary>
    public static void ReleaseMusic(Component holder)
    {
        if (_musicHolder.Value == holder) _musicHolder.Value = null;
        EndMutex();
    }

    /// <summary>Ends <see cref="HoldMusic"/> without stopping the mutex channel. Does nothing if another holder has taken over.</summary>
    public static void ResumeMusic(Component holder)
    {
        if (_musicHolder.Value != holder) return;
        _musicHolder.Value = null;
        ResumeOthers();
    }

    public static bool IsPlaying(AudioChannelType type) => _channels.Value[(int)type].State == PlayStateType.Playing;

    /// <summary>Called before a scene is unloaded. The chime for news goes on: it often comes just before the phone appears.</summary>
    public static void Clear()
    {
        foreach (var channel in _channels.Value)
            if (channel.Live() is { ChannelType: not AudioChannelType.News } there) there.Stop();
    }

    /// <summary>Applies the player's mute settings. While nobody is logged in, nothing is muted.</summary>
    public static void RefreshMuteState()
    {
        var settings = PlayerPersistent.Current;
        Mute(settings is { SoundMute: true }, settings is { MusicMute: true });
    }

    /// <summary>Muted sounds still play silently, so that awaits on them return.</summary>
    public static void Mute(bool sounds, bool music)
    {
        bool isAllMuted = sounds && music;
        World.Current.Part<SoundMixer>().Volume = isAllMuted ? 0 : 1;
        if (isAllMuted) return;
        foreach (var channel in _channels.Value) channel.Mutex = channel.ChannelType == AudioChannelType.Background ? music : sounds;
    }

    /// <summary>Makes a source as loud as the music, or as silent.</summary>
    public static void MatchMusic(AudioSource source)
    {
        var music = _channels.Value[(int)AudioChannelType.Background];
        (source.Volume, source.IsMuted) = (music.Volume, music.Mutex);
    }

    /// <summary>Whether the sound exists; playing a missing one would fail.</summary>
    public static bool Has(string audioName) => AssetManager.GetResourceUpdateTime(audioName.Audio()) > 0;

    internal static ActionAwaiter AllocActionAwaiter() => _awaiterCaches.Value.TryPop(out var awaiter) ? awaiter : new ActionAwaiter();

    internal static void FreeActionAwaiter(ActionAwaiter awaiter)
    {
        // The awaiter of a stopped sound still references the screen that waited.
        awaiter.Forget();
        _awaiterCaches.Value.Push(awaiter);
    }

    static AudioChannel HoldOthers(AudioChannel channel)
    {
        if (channel.ChannelType != AudioChannelType.Mutex) return channel;
        foreach (var other in _channels.Value)
            if (other != channel && other.State == PlayStateType.Playing) other.Pause();
        channel.GetAwaiter().OnCompleted(_resumeOthers);
        return channel;
    }

    static void ResumeOthers()
    {
        // A continuation has already started the next voice.
        if (IsPlaying(AudioChannelType.Mutex)) return;
        foreach (var other in _channels.Value)
        {
            if (other.State != PlayStateType.Pause || other.ChannelType == AudioChannelType.Mutex) continue;
            if (other.ChannelType == AudioChannelType.Background && _musicHolder.Value.Live() is not null) continue;
            other.Play();
        }
    }
}
