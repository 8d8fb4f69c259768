using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Kelvarin.Data;
using Kelvarin.Engine;
using SDL;
using static SDL.SDL3;

namespace Kelvarin.Platform;

/// <summary>
/// Plays the mix on the system's sound device. Without a device the game runs silently, and uses one that is plugged in later.
/// After a restart of the sound server it connects again.
/// </summary>
public sealed unsafe class SoundDevice : IDisposable
{
    /// <summary>Milliseconds between attempts to reach the sound server.</summary>
    const int RetryInterval = 2000;

    readonly GameWindow _window;
    readonly SoundMixer _mixer;
    readonly float[] _samples = new float[2048];
    readonly GCHandle _self;
    SDL_AudioStream* _stream;
    SDL_AudioDeviceID[] _tried = [];
    long _nextTry;
    bool _hasLostDevice;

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
            if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO))
            {
                Log.Info($"The game plays without sound: {SDL_GetError()}");
                return;
            }
        }
        // Without the server, another driver would take the sound card from it.
        SDL_SetHint(SDL_HINT_AUDIO_DRIVER, SDL_GetCurrentAudioDriver());
        _mixer.Microphone = new RecordingDevice();
        Open();
        _window.Event += Watch;
    }

    public void Dispose()
    {
        _window.Event -= Watch;
        Close();
        _self.Free();
    }

    /// <summary>Notices that the sound server has gone, which SDL doesn't, and connects again. Call it in every frame.</summary>
    public void Recover()
    {
        if (!_hasLostDevice || Environment.TickCount64 < _nextTry) return;
        _hasLostDevice = false;
        if (HasWorkingDevice()) return;
        Close();
        if (SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO))
        {
            Open();
            return;
        }
        _hasLostDevice = true;
        _nextTry = Environment.TickCount64 + RetryInterval;
    }

    /// <summary>Asks for each device by its own number: the default one can be opened even without a server.</summary>
    static bool HasWorkingDevice()
    {
        using var devices = SDL_GetAudioPlaybackDevices();
        for (int i = 0; i < (devices?.Count ?? 0); i++)
        {
            var opened = SDL_OpenAudioDevice(devices![i], null);
            if (opened == 0) continue;
            SDL_CloseAudioDevice(opened);
            return true;
        }
        return false;
    }

    void Close()
    {
        _mixer.Microphone.Stop();
        // The callback has finished when this returns.
        SDL_DestroyAudioStream(_stream);
        _stream = null;
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
    }

    void Watch(in SDL_Event e)
    {
        if (e.Type == SDL_EventType.SDL_EVENT_AUDIO_DEVICE_REMOVED && !e.adevice.recording) _hasLostDevice = true;
        // At start-up, existing devices are reported as added too.
        if (_stream is null && e.Type == SDL_EventType.SDL_EVENT_AUDIO_DEVICE_ADDED
            && !e.adevice.recording && !_tried.Contains(e.adevice.which))
        {
            Open();
        }
    }

    void Open()
    {
        var format = new SDL_AudioSpec { format = SDL_AUDIO_F32, channels = 2, freq = SoundMixer.Frequency };
        _stream = SDL_OpenAudioDeviceStream(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &format, &Fetch, GCHandle.ToIntPtr(_self));
        if (_stream is not null)
        {
            SDL_ResumeAudioStreamDevice(_stream);
            return;
        }
        Log.Info($"The game plays without sound: {SDL_GetError()}");
        using var devices = SDL_GetAudioPlaybackDevices();
        if (devices != null) _tried = [.. Enumerable.Range(0, devices.Count).Select(i => devices[i])];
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
