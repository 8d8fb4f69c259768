using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Kelvarin.Data;
using Kelvarin.Engine;
using SDL;
using static SDL.SDL3;

namespace Kelvarin.Platform;

/// <summary>The system's default microphone, open only while it records.</summary>
/// <param name="refresh">Called before each recording, to make sure that SDL knows the microphones.</param>
sealed unsafe class RecordingDevice(Action refresh) : Microphone
{
    /// <summary>Milliseconds after which missing samples are given up. PulseAudio can be a second behind.</summary>
    const int MaxDelay = 2000;

    sealed class Recording(float[] samples, int frequency)
    {
        public readonly float[] Samples = samples;
        public readonly int Frequency = frequency;
        public readonly long Start = Environment.TickCount64;
        public int Count;
    }

    SDL_AudioStream* _stream;
    GCHandle<Recording> _recording;

    public override bool HasRecorded(double seconds)
    {
        if (_stream is null) return true;
        var recording = _recording.Target;
        return recording.Count >= (int)(seconds * recording.Frequency)
            || Environment.TickCount64 - recording.Start > seconds * 1000 + MaxDelay;
    }

    protected override void Record(float[] samples, int frequency)
    {
        refresh();
        var format = new SDL_AudioSpec { format = SDL_AUDIO_F32, channels = 1, freq = frequency };
        _recording = new(new(samples, frequency));
        _stream = SDL_OpenAudioDeviceStream(SDL_AUDIO_DEVICE_DEFAULT_RECORDING, &format, &Take, GCHandle<Recording>.ToIntPtr(_recording));
        if (_stream is not null) SDL_ResumeAudioStreamDevice(_stream);
        else
        {
            Log.Info($"There is no microphone to record with: {SDL_GetError()}");
            Stop();
        }
    }

    public override void Stop()
    {
        SDL_DestroyAudioStream(_stream);
        _stream = null;
        _recording.Dispose();
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void Take(IntPtr self, SDL_AudioStream* stream, int newBytes, int _)
    {
        var recording = GCHandle<Recording>.FromIntPtr(self).Target;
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
