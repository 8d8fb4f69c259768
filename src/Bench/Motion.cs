/*
 * Measures what a thousand running tweens and three hundred running animators cost a frame, in
 * time and in allocated bytes. Both benchmarks build a World on a ManualTime, so that a frame
 * covers the same 1/60 s of game time however long it really takes. A local Frame method advances
 * that time and then runs the world, and Measure calls it many times over. Each goal is met at 0
 * bytes and a median under 1 ms.
 */
using Kelvarin.Engine;

namespace Kelvarin.Bench;

static class Tweens
{
    [Benchmark("tweens")]
    static Figure Running()
    {
        const int count = 1000;
        var time = new ManualTime();
        using var world = new World(time);
        var ends = new int[1];
        // One delegate is made here and handed to each tween, since a capturing lambda written
        // inside Frame would allocate again and spoil the count of 0 bytes.
        Action end = () => ends[0]++;
        for (int i = 0; i < count; i++)
        {
            var rect = new SceneObject("moving").Add<RectTransform>();
            var tween = (i % 5) switch
            {
                0 => rect.MoveTo(new(100, i), 1),
                1 => rect.ScaleTo(2, 0.5f).Ease(Ease.OutBack),
                2 => rect.RotateTo(90, 0.7f),
                3 => rect.Object.Add<Image>().FadeTo(0, 0.3f).Ease(Ease.InOutSine),
                _ => rect.Sequence().Append(rect.MoveXTo(50, 0.4f)).Append(rect.MoveXTo(0, 0.4f)),
            };
            // A pass lasts 1 s at most, far less than the measurement, so the tweens go back and
            // forth to keep running.
            tween.BackAndForth().OnLoop(end);
        }
        // Beside them each frame begins a few short ones, as taps and toasts do.
        var tapped = new SceneObject("tapped").Add<RectTransform>();

        void Frame()
        {
            time.Advance(1 / 60.0);
            // At 0.1 s each is due to last about six frames, so tweens both start and end within
            // the measured frames.
            for (int i = 0; i < 5; i++) tapped.ScaleTo(1.2f, 0.1f).OnComplete(end);
            world.NextFrame();
        }

        long bytes = Measure.Allocated(600, Frame);
        double seconds = Measure.Median(1000, Frame);
        return new Figure(bytes == 0 && seconds < 0.001, $"{count} running: {seconds * 1e3:0.000} ms and {bytes} bytes a frame",
            null, "0 bytes, under 1 ms");
    }
}

static class Animators
{
    [Benchmark("animators")]
    static Figure Running()
    {
        const int count = 300;
        var time = new ManualTime();
        using var world = new World(time);
        static ClipTrack Track(string member, float to) =>
            new() { Component = "Transform", Member = member, Keys = [new(0, 0), new(0.5f, to, Ease.OutQuad)] };
        // State a leaves for b on the condition "on", and b returns without a condition, so the
        // animators keep changing state.
        AnimatorState State(string name, string next, string? parameter = null) => new()
        {
            Name = name,
            Clip = new()
            {
                Name = name,
                Length = 0.5f,
                Tracks = [Track("Position.X", 50), Track("Position.Y", 9), Track("Rotation.Z", 360), Track("Scale.X", 2)],
            },
            Transitions = [new() { To = next, ExitTime = 1, Duration = 0.1f, Conditions = parameter is null ? [] : [new(parameter)] }],
        };
        var controller = new AnimatorController
        {
            Parameters = [new("on", ParameterType.Bool, 1)],
            States = [State("a", "b", "on"), State("b", "a")],
        };
        // The 300 animators share one controller, and with 4 tracks in a clip that makes 1200
        // members to animate.
        for (int i = 0; i < count; i++) new SceneObject("moving").Add(new Animator { Controller = controller });

        void Frame()
        {
            time.Advance(1 / 60.0);
            world.NextFrame();
        }

        long bytes = Measure.Allocated(600, Frame);
        double seconds = Measure.Median(1000, Frame);
        return new Figure(bytes == 0 && seconds < 0.001,
            $"{count} running, 4 members each: {seconds * 1e3:0.000} ms and {bytes} bytes a frame", null, "0 bytes, under 1 ms");
    }
}
