namespace Kelvarin.Game;

/// <summary>Records the player's voice, and converts samples to and from the 16 bits in which they travel.</summary>
public sealed class VoiceRecorder
{
    public const int RecordFrequency = VoiceMessage.Frequency, Channels = 1;
    const int _maxRecordSec = VoiceMessage.MaxSeconds, _sBufferMaxSize = _maxRecordSec * RecordFrequency;
    const double _invalidTime = -1;

    readonly short[] _sBuffer = new short[_sBufferMaxSize];
    SoundClip? _audio;
    double _startTime = _invalidTime, _length = _invalidTime;

    static Microphone Microphone => World.Current.Part<SoundMixer>().Microphone;

    public bool IsRecording => _startTime >= 0;

    /// <summary>The recording has ended, and all of it has arrived.</summary>
    public bool IsComplete => _length >= 0 && Microphone.HasRecorded(_length);

    /// <summary>Starts a recording, which ends the previous one. It stops by itself when it is full.</summary>
    public void Start()
    {
        (_startTime, _length) = (World.Current.Clock.RealTime, _invalidTime);
        _audio = Microphone.Start(_maxRecordSec, RecordFrequency);
    }

    /// <summary>Ends the recording at this moment and returns its length in seconds. The last samples arrive a little later.</summary>
    public double End() => _length = Math.Min(World.Current.Clock.RealTime - _startTime, _maxRecordSec);

    /// <summary>Closes the microphone. Returns the samples up to the end, or up to now; none if nothing was being recorded.</summary>
    public float[] Stop()
    {
        if (!IsRecording) return [];
        if (_length < 0) End();
        Microphone.Stop();
        float[] samples = _audio!.ReadSamples()[..(int)(_length * RecordFrequency)];
        _startTime = _length = _invalidTime;
        return samples;
    }

    /// <summary>Converts up to half a minute of samples. The result is valid until the next call.</summary>
    public ReadOnlySpan<short> ToShortArray(ReadOnlySpan<float> input)
    {
        for (int i = 0; i < input.Length; i++) _sBuffer[i] = (short)Math.Clamp(input[i] * short.MaxValue, short.MinValue, short.MaxValue);
        return _sBuffer.AsSpan(0, input.Length);
    }

    public static float[] ToFloatArray(ReadOnlySpan<short> input)
    {
        float[] output = new float[input.Length];
        for (int i = 0; i < input.Length; i++) output[i] = (float)input[i] / short.MaxValue;
        return output;
    }
}
