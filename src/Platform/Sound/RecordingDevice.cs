using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Kelvarin.Data;
using Kelvarin.Engine;
using SDL;
using static SDL.SDL3;

namespace Kelvarin.Platform;

/// <summary>The system's default microphone, open only while it records.</summary>
sealed unsafe class RecordingDevice : Microphone
{
    /// <summary>After this many milliseconds, a working microphone has delivered something, if only silence.</summary>
    const int AnswerTime = 500;

    sealed class Recording(float[] samples)
    {
        public readonly float[] Samples = samples;
        public int Count;
    }

    SDL_AudioStream* _stream;
    GCHandle _recording;
    long _start;

    /// <summary>
    /// The default one, unless that delivered nothing: SDL can hold on to a microphone that was unplugged, though it is plugged in again.
    /// </summary>
    SDL_AudioDeviceID _device = SDL_AUDIO_DEVICE_DEFAULT_RECORDING;

    protected override void Record(float[] samples, int frequency)
    {
        _recording = GCHandle.Alloc(new Recording(samples));
        _start = Environment.TickCount64;
        _stream = Open(frequency);
        if (_stream is null && _device != SDL_AUDIO_DEVICE_DEFAULT_RECORDING)
        {
            // That one was unplugged too.
            _device = FindOther();
            _stream = Open(frequency);
        }
        if (_stream is not null) SDL_ResumeAudioStreamDevice(_stream);
        else
        {
            Log.Info($"There is no microphone to record with: {SDL_GetError()}");
            Stop();
        }
    }

    public override void Stop()
    {
        bool wasOpen = _stream is not null;
        SDL_DestroyAudioStream(_stream);
        _stream = null;
        if (!_recording.IsAllocated) return;
        bool isDead = wasOpen && ((Recording)_recording.Target!).Count == 0 && Environment.TickCount64 - _start > AnswerTime;
        _recording.Free();
        if (isDead) _device = _device == SDL_AUDIO_DEVICE_DEFAULT_RECORDING ? FindOther() : SDL_AUDIO_DEVICE_DEFAULT_RECORDING;
    }

    SDL_AudioStream* Open(int frequency)
    {
        var format = new SDL_AudioSpec { format = SDL_AUDIO_F32, channels = 1, freq = frequency };
        return SDL_OpenAudioDeviceStream(_device, &format, &Take, GCHandle.ToIntPtr(_recording));
    }

    static SDL_AudioDeviceID FindOther()
    {
        using var devices = SDL_GetAudioRecordingDevices();
        return devices is { Count: > 0 } ? devices[0] : SDL_AUDIO_DEVICE_DEFAULT_RECORDING;
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void Take(IntPtr self, SDL_AudioStream* stream, int newBytes, int _)
    {
        var recording = (Recording)GCHandle.FromIntPtr(self).Target!;
        var room = recording.Samples.AsSpan(recording.Count);
        if (room.IsEmpty)
        {
            SDL_PauseAudioStreamDevice(stream);
            return;
        }
        fixed (float* first = room)
            recording.Count += Math.Max(0, SDL_GetAudioStreamData(stream, (IntPtr)first, room.Length * sizeof(float))) / sizeof(float);
    }
}
