namespace Kelvarin.Engine.Tests;

public sealed class VideoTests : TestWorld
{
    /// <summary>Each picture is filled with its number.</summary>
    sealed class Film(int pictures) : VideoFile
    {
        int _next;

        public override SoundClip? Sound => null;

        public override bool ReadFrame(byte[] picture)
        {
            if (_next == pictures) return false;
            picture.AsSpan().Fill((byte)++_next);
            return true;
        }

        public override void Dispose() { }
    }

    readonly VideoPlayer _player;
    int _ends;

    public VideoTests()
    {
        _player = new SceneObject("video").Add<VideoPlayer>();
        _player.Target = new Texture("screen", 4, 4);
        _player.Ended.Add(() => _ends++);
    }

    void Pass(double seconds)
    {
        for (double passed = 0; passed < seconds; passed += 1 / 60.0) Frames();
    }

    /// <summary>The decoder has a thread of its own: the game's time stands still until it has caught up.</summary>
    void Await(Func<bool> isThere) => Assert.True(SpinWait.SpinUntil(() =>
    {
        World.NextFrame();
        return isThere();
    }, TimeSpan.FromSeconds(30)));

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void What_cannot_be_shown_ends_once(bool loop)
    {
        _player.IsLooping = loop;
        _player.Play();
        Await(() => _ends > 0);
        Pass(1);
        Assert.Equal(1, _ends);
        Assert.False(_player.IsPlaying);
    }

    [Fact]
    public void Pictures_follow_the_clock_and_wait_during_a_pause()
    {
        World.Part<Videos>().Open = (_, _, _) => new Film(48);
        _player.Play();
        Await(() => _player.FramesShown > 0);
        Pass(1);
        Await(() => _player.FramesShown >= 24);
        Assert.InRange(_player.Target!.Pixels[0], 20, 26);
        _player.Pause();
        byte at = _player.Target.Pixels[0];
        Pass(1);
        Assert.Equal(at, _player.Target.Pixels[0]);
        _player.Play();
        Pass(1.5);
        Await(() => _ends > 0);
        Assert.Equal((48, 1), (_player.Target.Pixels[0], _ends));
    }
}
