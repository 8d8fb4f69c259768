using System.Reflection;
using Kelvarin.Tests;
using NVorbis;

namespace Kelvarin.Engine.Tests;

public sealed class SoundTests : TestWorld
{
    const int Frequency = 8000;

    readonly AudioSource _source;
    readonly SoundClip _second = SoundClip.FromSamples("second", Tone(Frequency), Frequency);
    readonly SoundClip _steady = SoundClip.FromSamples("steady", [.. Enumerable.Repeat(0.5f, 48000)], SoundMixer.Frequency);

    public SoundTests()
    {
        _source = new SceneObject("source").Add<AudioSource>();
    }

    static float[] Tone(int length) => [.. Enumerable.Range(0, length).Select(i => MathF.Sin(i * 0.3f) * 0.5f)];

    static byte[] Chord
    {
        get
        {
            using var stream = Assembly.GetExecutingAssembly().GetManifestResourceStream("chord.ogg")!;
            var data = new byte[stream.Length];
            stream.ReadExactly(data);
            return data;
        }
    }

    void Pass(double seconds)
    {
        for (double left = seconds; left > 0; left -= 1 / 60.0) Frames(1, Math.Min(left, 1 / 60.0));
    }

    [Theory]
    [InlineData("", 1)]
    [InlineData("muted", 1)]
    [InlineData("twice as fast", 0.5)]
    [InlineData("game time stands still", 1)]
    public void Without_a_device_a_sound_ends_on_time(string how, double length)
    {
        _source.Clip = _second;
        _source.IsMuted = how == "muted";
        _source.Pitch = how == "twice as fast" ? 2 : 1;
        World.Clock.Scale = how == "game time stands still" ? 0 : 1;
        _source.Play();
        Pass(length - 0.03);
        Assert.True(_source.IsPlaying);
        Assert.Equal(0.97, _source.Position, 0.04);
        Pass(0.06);
        Assert.False(_source.IsPlaying);
        Assert.Equal(0, _source.Position);
    }

    [Fact]
    public void A_pause_keeps_the_place_and_a_loop_has_no_end()
    {
        _source.Clip = _second;
        _source.Loop = true;
        _source.Play();
        Pass(2.4);
        Assert.Equal(0.4, _source.Position, 0.01);
        _source.Pause();
        Pass(5);
        Assert.False(_source.IsPlaying);
        _source.PlayOnce(_second);
        Pass(0.5);
        Assert.True(_source.IsPlaying);
        Pass(0.6);
        Assert.False(_source.IsPlaying);

        _source.Loop = false;
        _source.Play();
        Assert.Equal(0.4, _source.Position, 0.02);
        Pass(0.5);
        Assert.True(_source.IsPlaying);
        Pass(0.12);
        Assert.False(_source.IsPlaying);
    }

    [Fact]
    public void A_stopped_sound_fades_out_in_its_time()
    {
        _source.Clip = _steady;
        _source.FadeOutTime = 0.5f;
        _source.Play();
        float full = Level();
        _source.Stop();
        Assert.False(_source.IsPlaying);
        float[] levels = [.. Enumerable.Range(0, 6).Select(_ => Level())];
        Assert.Equal(full * 0.6f, levels[1], 0.01f);
        Assert.Equal(0, levels[5]);

        float Level()
        {
            float[] samples = new float[SoundMixer.Frequency / 10 * 2];
            World.Part<SoundMixer>().Mix(samples);
            return samples[^1];
        }
    }

    [Fact]
    public void A_device_that_falls_silent_holds_up_nobody()
    {
        var mixer = World.Part<SoundMixer>();
        _source.Clip = _second;
        _source.Play();
        var heard = new float[960];
        for (int i = 0; i < 30; i++)
        {
            mixer.Mix(heard);
            Pass(0.01);
        }
        Assert.Equal(0.3, _source.Position, 0.01);
        Assert.Contains(heard, sample => sample > 0.3f);
        Pass(0.6);
        Assert.Equal(0.9, _source.Position, 0.03);
        Pass(0.13);
        Assert.False(_source.IsPlaying);
    }

    [Fact]
    public void A_streamed_sound_equals_the_whole_one_round_its_end()
    {
        var streamed = SoundClip.FromOgg("chord", Chord);
        Assert.Equal(1.7, streamed.Length, 0.001);
        var samples = new float[streamed.Frames * 2];
        using var decoder = new VorbisReader(new MemoryStream(Chord)) { ClipSamples = false };
        for (int at = 0; at < samples.Length;) at += decoder.ReadSamples(samples.AsSpan(at));
        var whole = SoundClip.FromSamples("chord", samples, streamed.Frequency, 2);
        Assert.Contains(samples, sample => sample > 0.25f);

        Assert.Equal(Hear(whole), Hear(streamed));
        // Again with the decoder that the first listener has left in the middle of the sound.
        Assert.Equal(Hear(whole), Hear(streamed));
    }

    float[] Hear(SoundClip clip)
    {
        var mixer = World.Part<SoundMixer>();
        _source.Clip = clip;
        _source.Loop = true;
        _source.Play();
        var heard = new float[2 * 2 * SoundMixer.Frequency];
        mixer.Mix(heard);
        _source.Stop();
        mixer.Mix(new float[2048]);
        return heard;
    }

    [Fact]
    public void Damaged_data_is_refused_or_plays_as_long_as_it_says()
    {
        Assert.Throws<InvalidDataException>(() => SoundClip.FromOgg("text", "no sound"u8.ToArray()));
        Assert.Throws<InvalidDataException>(() => SoundClip.FromOgg("half a header", Chord[..2000]));
        Assert.Throws<InvalidDataException>(() => SoundClip.FromOgg("only a header", Chord[..5000]));
        _source.Clip = SoundClip.FromOgg("half", Chord[..^1]);
        _source.Play();
        Pass(_source.Clip.Length - 0.05);
        Assert.True(_source.IsPlaying);
        Pass(0.1);
        Assert.False(_source.IsPlaying);
    }

    [Fact]
    public void Loud_sounds_together_stay_in_bounds_and_cost_no_memory()
    {
        var mixer = World.Part<SoundMixer>();
        for (int i = 0; i < 20; i++) _source.PlayOnce(_second);
        var heard = new float[2048];
        Assert.Equal(0, Allocated.By(() => mixer.Mix(heard)));
        Assert.InRange(heard.Max(), 0.9f, 1);

        _source.Stop();
        mixer.Mix(heard);
        Assert.Equal(0, heard[^1]);
    }

    [Theory]
    [InlineData("at the ear", 1, 1)]
    [InlineData("to the right", 0.1, 0.5)]
    [InlineData("to the right, behind a turned head", 0.5, 0.1)]
    [InlineData("linear, far away", 0, 0)]
    [InlineData("panned to the left", 1, 0)]
    [InlineData("nobody listens", 1, 1)]
    public void A_sound_comes_from_its_place(string how, float left, float right)
    {
        var listener = new SceneObject("ear").Add<AudioListener>();
        listener.IsEnabled = how != "nobody listens";
        if (how.Contains("turned")) listener.Transform.LocalAngles = new(0, 180, 0);
        _source.Clip = _steady;
        (_source.SpatialBlend, _source.MinDistance, _source.MaxDistance) = (how.Contains("panned") ? 0 : 1, 2, 10);
        _source.PanStereo = how.Contains("panned") ? -1 : 0;
        if (how.Contains("right")) _source.Transform.Position = new(4, 0, 0);
        if (how.Contains("far")) (_source.Transform.Position, _source.RolloffMode) = (new(0, 0, 20), AudioRolloff.Linear);
        _source.Play();
        var heard = new float[2048];
        World.Part<SoundMixer>().Mix(heard);
        const float full = 0.5f * 0.7f;
        Assert.Equal((left * full, right * full), (heard[^2], heard[^1]), (a, b) =>
            Math.Abs(a.Item1 - b.Item1) < 0.001f && Math.Abs(a.Item2 - b.Item2) < 0.001f);
    }

    [Fact]
    public void Music_goes_on_while_the_scene_is_held_and_wins_over_a_crowd()
    {
        var mixer = World.Part<SoundMixer>();
        var heard = new float[2048];
        var music = new SceneObject("music").Add<AudioSource>();
        (music.IgnoreListenerPause, music.IgnoreListenerVolume, music.Priority) = (true, true, 0);
        music.Clip = _steady;
        _source.Clip = _second;
        music.Play();
        _source.Play();
        mixer.Mix(heard);
        float before = _source.Position;
        (mixer.IsPaused, mixer.Volume) = (true, 0);
        for (int i = 0; i < 10; i++) mixer.Mix(heard);
        Assert.Equal(0.35f, heard[^1], 0.001f);
        Assert.Equal(before, _source.Position, 0.01);
        Assert.True(_source.IsPlaying);

        // A hundred silent sounds take all voices but that of the music.
        (mixer.IsPaused, mixer.Volume) = (false, 1);
        _source.Stop();
        var silence = SoundClip.FromSamples("silence", new float[48000], SoundMixer.Frequency);
        for (int i = 0; i < 100; i++) _source.PlayOnce(silence);
        mixer.Mix(heard);
        Assert.Equal(0.35f, heard[^1], 0.001f);
        music.Priority = 200;
        music.Stop();
        music.Play();
        for (int i = 0; i < 2; i++) mixer.Mix(heard);
        Assert.Equal(0, heard[^1]);
    }
}
