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
    readonly GameWindow _window;
    readonly SoundMixer _mixer;
    readonly float[] _samples = new float[2048];
    readonly GCHandle _self;
    SDL_AudioStream* _stream;
    SDL_AudioDeviceID[] _tried = [];

    public SoundDevice(GameWindow window, SoundMixer mixer)
    {
        (_window, _mixer) = (window, mixer);
        _self = GCHandle.Alloc(this);
        AudioLibraryLog.Silence();
        if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO))
        {
            Log.Info($"The game plays without sound: {SDL_GetError()}");
            return;
        }
        _mixer.Microphone = new RecordingDevice();
        Open();
        _window.Event += Watch;
    }

    public void Dispose()
    {
        _window.Event -= Watch;
        _mixer.Microphone.Stop();
        // The callback has finished when this returns.
        SDL_DestroyAudioStream(_stream);
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
        _self.Free();
    }

    void Watch(in SDL_Event e)
    {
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
