/*
 * Checks when sounds begin, end, and make way for each other. Clips are silent but have an exact
 * length, and time moves only by frames, so each test can look shortly before and after a sound
 * should end. Await and the tests' own continuations count the ends that were reported in _ended.
 * Music yields to a sound on the voice channel and to a component that holds it through HoldMusic.
 */
using Kelvarin.Engine;

namespace Kelvarin.Game.Tests;

public sealed class AudioTests : AssetWorld
{
    const AudioChannelType Music = AudioChannelType.Background, Click = AudioChannelType.Foreground, Voice = AudioChannelType.Mutex;

    /// <summary>
    /// At 1000 samples a second, Clip(0.5) has 500 samples and lasts half a second.
    /// </summary>
    static SoundClip Clip(double seconds) => SoundClip.FromSamples("clip", new float[(int)(seconds * 1000)], 1000);

    /// <summary>
    /// Sixty frames make a second, so Pass(0.5) runs 30.
    /// </summary>
    void Pass(double seconds)
    {
        for (int i = 0; i < seconds * 60; i++) Frame();
    }

    int _ended;

    /// <summary>
    /// Returns to the test at the first await and counts later, during the frame in which the
    /// channel reports its end. If that never comes, nothing is counted and nothing blocks.
    /// </summary>
    async void Await(AudioChannel channel)
    {
        await channel;
        _ended++;
    }

    [Fact]
    public void A_voice_pauses_the_music_until_the_last_one_ends()
    {
        AudioManager.Play(Music, Clip(1), isLoop: true);
        Await(AudioManager.Play(Voice, Clip(1)));
        Pass(0.5);
        Assert.Equal((false, true), (AudioManager.IsPlaying(Music), AudioManager.IsPlaying(Voice)));
        Await(AudioManager.Play(Voice, Clip(1)));
        Pass(0.8);
        // At 1.3 seconds the first voice would have been over since 1.0, but the second, begun at
        // 0.5, plays until 1.5.
        Assert.Equal((0, false), (_ended, AudioManager.IsPlaying(Music)));
        Pass(0.4);
        // Who waited for the first voice, which was replaced, never goes on.
        Assert.Equal((1, true, false), (_ended, AudioManager.IsPlaying(Music), AudioManager.IsPlaying(Voice)));

        AudioManager.Play(Voice, Clip(1), isLoop: true);
        Pass(3);
        // Stopping a voice, unlike its end, doesn't bring the music back; Play without a clip
        // does.
        AudioManager.Stop(Voice);
        Assert.False(AudioManager.IsPlaying(Music));
        AudioManager.Play(Music);
        Assert.True(AudioManager.IsPlaying(Music));
    }

    [Fact]
    public void The_end_of_a_single_sound_can_be_awaited()
    {
        Ring(new SceneObject("bell").Add<AudioSource>());
        Pass(0.4);
        Assert.Equal(0, _ended);
        Pass(0.2);
        Assert.Equal(1, _ended);

        async void Ring(AudioSource source)
        {
            await source.WaitablePlayOneShot(Clip(0.5));
            _ended++;
        }
    }

    [Fact]
    public void The_music_stays_paused_between_two_voices_also_where_the_first_was_asked_for_twice()
    {
        var first = Clip(0.5);
        AudioManager.Play(Music, Clip(9));
        AudioManager.Play(Voice, first).GetAwaiter().OnCompleted(() => AudioManager.Play(Voice, Clip(1)));
        // The same clip is already playing, so this doesn't begin it again. It ends at 0.5, and
        // its continuation starts the next voice, which lasts until 1.5; the music must not slip
        // in between.
        AudioManager.Play(Voice, first);
        Pass(0.8);
        Assert.Equal((false, true), (AudioManager.IsPlaying(Music), AudioManager.IsPlaying(Voice)));
        Pass(1);
        Assert.True(AudioManager.IsPlaying(Music));
    }

    [Fact]
    public void The_music_rests_during_a_whole_call_even_when_one_screen_hands_it_to_the_next()
    {
        // The sources play nothing: HoldMusic only needs a component to know who holds the music.
        Component first = new SceneObject("ringing").Add<AudioSource>(), second = new SceneObject("talking").Add<AudioSource>();
        AudioManager.Play(Music, Clip(9));
        AudioManager.HoldMusic(first);
        // This voice ends at 0.2, which would bring the music back if nobody held it.
        AudioManager.Play(Voice, Clip(0.2));
        Pass(0.5);
        Assert.False(AudioManager.IsPlaying(Music));
        // The second takes hold before the first lets go, so the music has a holder throughout.
        AudioManager.HoldMusic(second);
        AudioManager.ReleaseMusic(first);
        Assert.False(AudioManager.IsPlaying(Music));
        AudioManager.ReleaseMusic(second);
        Assert.True(AudioManager.IsPlaying(Music));
    }

    [Fact]
    public void Muted_sounds_end_when_they_should()
    {
        var settings = PlayerPersistent.Load();
        settings.SoundMute = true;
        AudioManager.RefreshMuteState();
        AudioManager.Play(Music, Clip(9));
        Await(AudioManager.Play(Click, Clip(0.5)));
        Await(AudioManager.Play(Voice, Clip(0.5)));
        Pass(1.2);
        // Both muted sounds still reported their end. The mixer keeps its full volume, because the
        // music isn't muted.
        Assert.Equal((2, true, 1f), (_ended, AudioManager.IsPlaying(Music), World.Part<SoundMixer>().Volume));

        settings.MusicMute = true;
        AudioManager.RefreshMuteState();
        // The mixer goes silent only now that sounds and music are both muted.
        Assert.Equal(0, World.Part<SoundMixer>().Volume);
        (settings.SoundMute, settings.MusicMute) = (false, false);
        AudioManager.RefreshMuteState();
        // Sounds that ended long ago stay silent.
        Assert.Equal((false, false, 1f), (AudioManager.IsPlaying(Click), AudioManager.IsPlaying(Voice), World.Part<SoundMixer>().Volume));
        settings.Clear();
    }

    [Fact]
    public void A_second_quick_tap_is_heard_from_its_start()
    {
        var clip = Clip(0.5);
        Await(AudioManager.Play(Click, clip));
        Pass(0.3);
        // Without Rewind the playing clip would just go on and end at 0.5. Begun again at 0.3 it
        // lasts until 0.8, so it still plays at 0.6 and is over at 0.9, when the first tap's await
        // ends too.
        AudioManager.Play(Click, clip).Rewind();
        Pass(0.3);
        Assert.Equal((0, true), (_ended, AudioManager.IsPlaying(Click)));
        Pass(0.3);
        Assert.Equal((1, false), (_ended, AudioManager.IsPlaying(Click)));
    }

    [Fact]
    public void Effects_that_begin_together_are_heard_once()
    {
        SoundClip bump = Clip(0.5), coin = Clip(0.5);
        AudioSource[] balls = [.. Enumerable.Range(0, 3).Select(_ => new SceneObject("ball").Add<AudioSource>())];
        foreach (var ball in balls) ball.PlayEffect(bump);
        balls[0].PlayEffect(coin);
        // Three bumps in one frame make one sound, and the coin is the second.
        Assert.Equal(2, World.Part<SoundMixer>().GetAudible().Length);
        Frame();
        balls[1].PlayEffect(bump);
        // A frame later the same clip counts as a new sound, beside the two still playing.
        Assert.Equal(3, World.Part<SoundMixer>().GetAudible().Length);
    }

    [Fact]
    public void News_cuts_off_no_other_sound_and_is_heard_across_a_scene_switch()
    {
        AudioManager.Play(Click, Clip(1));
        AudioManager.Play(AudioChannelType.News, Clip(1));
        Assert.Equal((true, true), (AudioManager.IsPlaying(Click), AudioManager.IsPlaying(AudioChannelType.News)));
        AudioManager.Clear();
        Assert.Equal((false, true), (AudioManager.IsPlaying(Click), AudioManager.IsPlaying(AudioChannelType.News)));
    }

    [Fact]
    public void A_film_gives_the_music_back_unless_a_call_has_taken_it()
    {
        Component film = new SceneObject("film").Add<AudioSource>(), call = new SceneObject("call").Add<AudioSource>();
        AudioManager.Play(Music, Clip(9));
        AudioManager.HoldMusic(film);
        AudioManager.ResumeMusic(film);
        Assert.True(AudioManager.IsPlaying(Music));
        AudioManager.HoldMusic(film);
        AudioManager.HoldMusic(call);
        AudioManager.ResumeMusic(film);
        // The film's second request comes after the call took hold, so it no longer has a say.
        Assert.False(AudioManager.IsPlaying(Music));
    }

    [Fact]
    public void The_sound_that_plays_goes_on_and_one_that_ended_begins_again()
    {
        var clip = Clip(0.5);
        Await(AudioManager.Play(Click, clip));
        Pass(0.3);
        AudioManager.Play(Click, clip);
        Pass(0.3);
        // The second Play at 0.3 didn't restart the clip, so it ended at 0.5 and is over at 0.6.
        Assert.Equal((1, false), (_ended, AudioManager.IsPlaying(Click)));
        Await(AudioManager.Play(Click, clip));
        Pass(0.3);
        Assert.True(AudioManager.IsPlaying(Click));
        AudioManager.Clear();
        Pass(1);
        // Clear cut off the sound that was awaited last, and a sound cut off reports no end.
        Assert.Equal(1, _ended);

        // A sound that is missing doesn't hold the music up, and is looked for again.
        AudioManager.Play(Music, Clip(9));
        for (int i = 1; i <= 2; i++)
        {
            AudioManager.Play(Voice, "none").GetAwaiter().OnCompleted(() => _ended++);
            Pass(0.1);
            // A missing clip reports its end almost at once. The second round shows that asking
            // for the same name again isn't left waiting.
            Assert.Equal(1 + i, _ended);
        }
        Assert.True(AudioManager.IsPlaying(Music));
    }
}
