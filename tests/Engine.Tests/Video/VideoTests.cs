using System.Numerics;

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

    /// <summary>Whether each film that has ended was shown.</summary>
    readonly List<bool> _ends = [];

    public VideoTests()
    {
        _player = new SceneObject("video").Add<VideoPlayer>();
        _player.Target = new Texture("screen", 4, 4);
        _player.Ended.Add(_ends.Add);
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
        Await(() => _ends.Count > 0);
        Pass(1);
        Assert.Equal([false], _ends);
        Assert.False(_player.IsPlaying);
    }

    [Fact]
    public void Pictures_follow_the_clock_and_wait_during_a_pause()
    {
        World.Part<Videos>().Open = _ => new Film(48);
        _player.Play();
        Await(() => _player.FramesShown > 0);
        Pass(1);
        Await(() => _player.FramesShown >= 24);
        Assert.InRange(_player.Target!.Pixels[0], 20, 26);
        Assert.True(World.Part<Videos>().KeepsScreenOn);
        _player.Pause();
        byte at = _player.Target.Pixels[0];
        Pass(1);
        Assert.Equal(at, _player.Target.Pixels[0]);
        Assert.False(World.Part<Videos>().KeepsScreenOn);
        _player.Play();
        Pass(1.5);
        Await(() => _ends.Count > 0);
        Assert.Equal(48, _player.Target.Pixels[0]);
        Assert.Equal([true], _ends);
    }

    [Fact]
    public void It_begins_by_itself_where_it_is_told_and_keeps_its_speed()
    {
        var asked = new List<VideoRequest>();
        World.Part<Videos>().Open = request =>
        {
            asked.Add(request);
            return new Film(24);
        };
        _player.Object.IsActive = false;
        (_player.PlayOnAwake, _player.IsLooping, _player.StartTime, _player.PlaybackSpeed) = (true, true, 5, 0.5f);
        _player.Source = "story.mp4";
        _player.Object.IsActive = true;
        Await(() => _player.FramesShown > 0);
        Pass(1);
        Await(() => _player.FramesShown >= 12);
        Assert.InRange(_player.FramesShown, 12, 14);
        Pass(1.2);
        Await(() => asked.Count > 1);
        Assert.Equal([5f, 0f], asked.Select(request => request.Start));
    }

    [Theory]
    [InlineData(VideoRenderMode.CameraFarPlane, 95)]
    [InlineData(VideoRenderMode.CameraNearPlane, 1.05)]
    public void On_a_camera_it_fills_the_view_until_it_ends(VideoRenderMode mode, float distance)
    {
        World.Part<Videos>().Open = _ => new Film(12);
        var camera = new SceneObject("camera").Add<Camera>();
        (camera.NearClipPlane, camera.FarClipPlane) = (1, 100);
        (_player.Target, _player.RenderMode, _player.TargetCamera, _player.TargetCameraAlpha) = (null, mode, camera, 0.5f);
        _player.Play();
        Await(() => _player.FramesShown > 0);
        var plane = camera.Object.GetInChildren<MeshRenderer>()!;
        var corner = camera.ToViewport(plane.Transform.ToWorldPoint(new(0.5f, 0.5f, 0)));
        Assert.Equal((1f, 1f, distance), (MathF.Round(corner.X, 3), MathF.Round(corner.Y, 3), MathF.Round(corner.Z, 2)));
        Assert.Equal(0.5f, plane.Color.A);
        Pass(1);
        Await(() => _ends.Count > 0);
        Assert.Null(camera.Object.GetInChildren<MeshRenderer>());
    }

    [Fact]
    public void On_a_renderer_it_leaves_the_shared_material_alone()
    {
        World.Part<Videos>().Open = _ => new Film(2);
        var shared = new Material("wall", "unlit");
        var wall = new SceneObject("wall").Add<MeshRenderer>();
        wall.Material = shared;
        (_player.RenderMode, _player.TargetRenderer) = (VideoRenderMode.Renderer, wall);
        _player.Play();
        Await(() => _player.FramesShown > 0);
        Assert.Same(_player.Target, wall.Material!.Textures[Material.Picture]);
        Assert.Empty(shared.Textures);
    }
}
