using Kelvarin.Engine;
using SkiaSharp;

namespace Kelvarin.Desktop.Drive;

/// <summary>Samples in place of the microphone and the camera. A visit never opens the real devices.</summary>
sealed class DeviceSteps(Driver driver)
{
    [Step("microphone FILE", "later recordings contain this Ogg Vorbis sound, then silence")]
    public void Sound(string file)
    {
        SoundClip clip;
        try
        {
            clip = SoundClip.FromOgg(file, Read(file));
        }
        catch (InvalidDataException e)
        {
            throw new StepException(e.Message);
        }
        float[] mono = [.. clip.ReadSamples().Chunk(clip.Channels).Select(frame => frame.Average())];
        Use(seconds => mono.ElementAtOrDefault((int)(seconds * clip.Frequency)));
    }

    [Step("microphone tone HERTZ", "later recordings contain a sine tone; 0 is silence")]
    public void Tone(double hertz) => Use(seconds => 0.5f * (float)Math.Sin(Math.Tau * hertz * seconds));

    [Step("expect tone HERTZ", "until this tone is the loudest part of what the game plays")]
    public Condition Plays(double hertz) => () =>
    {
        var samples = new float[SoundMixer.Frequency / 10 * 2];
        driver.World.Part<SoundMixer>().Mix(samples);
        float[] left = [.. samples.Where((_, i) => i % 2 == 0)];
        double power = left.Sum(sample => (double)sample * sample) / left.Length;
        double cosine = 0, sine = 0;
        for (int i = 0; i < left.Length; i++)
        {
            double angle = Math.Tau * hertz * i / SoundMixer.Frequency;
            (cosine, sine) = (cosine + left[i] * Math.Cos(angle), sine + left[i] * Math.Sin(angle));
        }
        double share = 2 * (cosine * cosine + sine * sine) / ((double)left.Length * left.Length) / Math.Max(power, 1e-9);
        return share > 0.5 ? null : $"its share is {share:P0} at a level of {Math.Sqrt(power):0.000}";
    };

    [Step("camera FILE", "the device camera sees this image")]
    public void Picture(string file)
    {
        using var data = SKData.CreateCopy(Read(file));
        using var codec = SKCodec.Create(data) ?? throw new StepException($"{file} is not an image");
        using var image = SKBitmap.Decode(codec, codec.Info.WithColorType(SKColorType.Rgba8888));
        driver.World.Part<DeviceCamera>().Source = new StillCamera(image.Bytes, image.Width, image.Height);
    }

    [Step("camera none", "there is no camera, as at the start")]
    public void NoCamera() => driver.World.Part<DeviceCamera>().Source = new();

    void Use(Func<double, float> sampleAt) =>
        driver.World.Part<SoundMixer>().Microphone = new SampleMicrophone(driver.World.Clock, sampleAt);

    static byte[] Read(string file) => File.Exists(file) ? File.ReadAllBytes(file) : throw new StepException($"there is no file {file}");

    sealed class SampleMicrophone(Clock clock, Func<double, float> sampleAt) : Microphone
    {
        /// <summary>In seconds. Some systems deliver the samples about as late.</summary>
        const double Delay = 1;

        float[] _samples = [];
        int _frequency;
        double _start;

        double Arrived => Math.Max(0, clock.RealTime - _start - Delay);

        public override bool HasRecorded(double seconds) => Arrived >= seconds;

        public override void Stop() => _samples.AsSpan(Math.Min((int)(Arrived * _frequency), _samples.Length)).Clear();

        protected override void Record(float[] samples, int frequency)
        {
            (_samples, _frequency, _start) = (samples, frequency, clock.RealTime);
            for (int i = 0; i < samples.Length; i++) samples[i] = sampleAt((double)i / frequency);
        }
    }

    sealed class StillCamera(byte[] pixels, int width, int height) : CameraSource
    {
        bool _hasNewFrame;

        protected override bool Open(int requestedWidth, int requestedHeight) => _hasNewFrame = true;

        protected override bool Read(Texture target)
        {
            if (!_hasNewFrame) return false;
            _hasNewFrame = false;
            CopyFrame(pixels, width, height, width * 4, target);
            return true;
        }
    }
}
