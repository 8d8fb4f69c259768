using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Kelvarin.Data;
using Kelvarin.Engine;
using SDL;
using static SDL.SDL3;

namespace Kelvarin.Platform;

/// <summary>
/// Plays the mix on the system's sound device. Without a device the game runs silently, and uses one that is plugged in later.
/// </summary>
public sealed unsafe class SoundDevice : IDisposable
{
    /// <summary>Milliseconds that the sound server gets to name another default device, to restart, or to close the connection.</summary>
    const int RecoveryTime = 1000;

    readonly GameWindow _window;
    readonly SoundMixer _mixer;
    readonly float[] _samples = new float[2048];
    readonly GCHandle _self;
    SDL_AudioStream* _stream;
    SDL_AudioDeviceID _removed;
    long _nextCheck = long.MaxValue;
    bool _hasLostMicrophone;

    public SoundDevice(GameWindow window, SoundMixer mixer)
    {
        (_window, _mixer) = (window, mixer);
        _self = GCHandle.Alloc(this);
        AudioLibraryLog.Silence();
        // Twice the usual 21 milliseconds: on a busy machine, those often ran out, with a crackle each time.
        SDL_SetHint(SDL_HINT_AUDIO_DEVICE_SAMPLE_FRAMES, "2048"u8);
        // PipeWire serves this driver too. SDL's own driver for PipeWire misses a restart of the server.
        SDL_SetHint(SDL_HINT_AUDIO_DRIVER, "pulseaudio"u8);
        if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO))
        {
            SDL_ResetHint(SDL_HINT_AUDIO_DRIVER);
            SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
        }
        if (SDL_GetCurrentAudioDriver() is { } driver)
        {
            // While the server restarts, another driver would take the sound card from it.
            SDL_SetHint(SDL_HINT_AUDIO_DRIVER, driver);
            _mixer.Microphone = new RecordingDevice(FindMicrophones);
            _window.Event += Watch;
            Open();
        }
        if (_stream is null) Log.Info($"The game plays without sound: {SDL_GetError()}");
    }

    public void Dispose()
    {
        _window.Event -= Watch;
        // SDL waits for the sound server, which may hang.
        if (Task.Run(Close).Wait(RecoveryTime)) _self.Free();
    }

    /// <summary>
    /// Opens the device again after the sound server has restarted, and one that was plugged in. Call it in every frame.
    /// </summary>
    public void Recover()
    {
        if (Environment.TickCount64 < _nextCheck) return;
        _nextCheck = long.MaxValue;
        if (IsStuck(_removed)) Close();
        if (_stream is not null) return;
        if (SDL_WasInit(SDL_InitFlags.SDL_INIT_AUDIO) != 0 || SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO)) Open();
        else _nextCheck = Environment.TickCount64 + RecoveryTime;
    }

    /// <summary>SDL keeps a removed device until it has found another to play on. Without the server it never finds one.</summary>
    static bool IsStuck(SDL_AudioDeviceID removed) => SDL_GetAudioDeviceName(removed) is not null;

    /// <summary>
    /// Starts SDL's sound again after a microphone was unplugged. SDL may still take that one for the default, and its PulseAudio driver
    /// also forgets a microphone when headphones with the same number are unplugged.
    /// </summary>
    void FindMicrophones()
    {
        if (!_hasLostMicrophone) return;
        Close();
        _nextCheck = 0;
        Recover();
    }

    void Close()
    {
        _mixer.Microphone.Stop();
        // The callback has finished when this returns.
        SDL_DestroyAudioStream(_stream);
        _stream = null;
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
        _hasLostMicrophone = false;
    }

    void Watch(in SDL_Event e)
    {
        bool isRemoved = e.Type == SDL_EventType.SDL_EVENT_AUDIO_DEVICE_REMOVED;
        if (isRemoved && e.adevice.recording) _hasLostMicrophone = true;
        if (!isRemoved && e.Type != SDL_EventType.SDL_EVENT_AUDIO_DEVICE_ADDED || e.adevice.recording) return;
        if (isRemoved && IsStuck(e.adevice.which)) _removed = e.adevice.which;
        _nextCheck = Environment.TickCount64 + RecoveryTime;
    }

    void Open()
    {
        var format = new SDL_AudioSpec { format = SDL_AUDIO_F32, channels = 2, freq = SoundMixer.Frequency };
        _stream = SDL_OpenAudioDeviceStream(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &format, &Fetch, GCHandle.ToIntPtr(_self));
        if (_stream is not null) SDL_ResumeAudioStreamDevice(_stream);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void Fetch(IntPtr self, SDL_AudioStream* stream, int wantedBytes, int _)
    {
        var device = (SoundDevice)GCHandle.FromIntPtr(self).Target!;
        try
        {
            for (int wanted = wantedBytes / sizeof(float); wanted > 0;)
            {
                // Whole frames only, though the system may ask for an odd number of bytes.
                var samples = device._samples.AsSpan(0, Math.Min(wanted + 1 & ~1, device._samples.Length));
                device._mixer.Mix(samples);
                fixed (float* first = samples) SDL_PutAudioStreamData(stream, (IntPtr)first, samples.Length * sizeof(float));
                wanted -= samples.Length;
            }
        }
        catch (Exception e)
        {
            // An exception must not escape a native callback; this buffer stays silent.
            Log.Exception(e, "Sound");
        }
    }
}
