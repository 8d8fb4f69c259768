/*
 * Measures the map app: the time until it takes a tap, the frame times while dragging, zooming and
 * resting during a trip, and the allocation of a steady frame. Measured starts three processes and
 * takes the median of each figure. Run uses one phone for all phases in turn, so each phase begins
 * where the one before left the map. Mean drives the frames for the timed phases.
 */
using System.Diagnostics;
using System.Numerics;
using Kelvarin.Data;
using Kelvarin.Engine;
using Kelvarin.Game;
using NetMsg.App;
using NetMsg.Map;
using Script.AOT.Jsons;

namespace Kelvarin.Bench;

/// <summary>The map app in its window: opening it, dragging the map, zooming, and a trip in progress.</summary>
static class MapScene
{
    const double Frame = 1 / 60.0, MaxOpening = 0.7;
    const int Rounds = 3, Frames = 240;

    [Benchmark("map")]
    static Figure Measured()
    {
        var runs = Enumerable.Range(0, Rounds).Select(_ => Measure.InNewProcess("map")).ToList();
        // Each figure is sorted by itself, so the five medians may come from different runs. With
        // three runs it is the element at index 1.
        double Median(int figure) => runs.Select(run => run[figure]).Order().ElementAt(Rounds / 2);
        var (opening, drag, zoom, steady, bytes) = (Median(0), Median(1), Median(2), Median(3), Median(4));
        return new(opening <= MaxOpening && drag <= Frame && zoom <= Frame && steady <= Frame && bytes == 0,
            $"usable after {opening * 1000:0} ms; {drag * 1000:0.0} ms a frame while dragging, {zoom * 1000:0.0} ms while zooming, "
            + $"{steady * 1000:0.0} ms and {bytes:0} bytes during a trip", null,
            "0.7 s from the icon to the map; 60 frames a second in a window of 540 × 960; a steady frame allocates nothing");
    }

    [Run("map")]
    static void Run()
    {
        using var phone = new LoggedInPhone();
        long start = Stopwatch.GetTimestamp();
        WindowManager.Show(AppType.Map);
        while (!IsUsable()) phone.Step();
        phone.Step();
        double opening = Stopwatch.GetElapsedTime(start).TotalSeconds;

        var bridge = MapManager.Instance!.Bridge;
        var map = Player.Current.Map;
        var place = new LngLat(map.Info!.Longitude, map.Info.Latitude);
        map.SearchReq([.. Enumerable.Range(2, 6).Select(id =>
        {
            var at = MapBridge.PlaceAt(place, id * 60, id * 30);
            return new TargetInfo(id, at.x, at.y, TargetReward.Diamond);
        })]);
        map.ConfirmRoam(7, int.MaxValue, 100);
        bridge.SetMonsters();
        // A second's worth of frames lets the new targets and the trip appear before anything is
        // timed.
        for (int i = 0; i < 60; i++) phone.Step();

        // The sideways step swings between -24 and 24 while the other stays at 13, so the view
        // moves on in every frame and new parts of the map come in.
        double drag = Mean(phone, i => bridge.ReqMoveView(MathF.Sin(i / 20f) * 24, 13));
        double zoom = Mean(phone, i =>
        {
            // The zoom changes every 30 frames through 14, 15, 16, 17 and back to 14, twice in 240
            // frames. The frames between show what follows a change.
            if (i % 30 == 0) bridge.ReqSetZoom(14 + i / 30 % 4);
        });
        // The drag and the zoom have moved the view, so it returns to a known place and gets 120
        // frames to settle.
        bridge.ReqSetZoom(16);
        bridge.ReqResetFocus(place);
        for (int i = 0; i < 120; i++) phone.Step();
        double steady = Mean(phone, _ => { });
        // Counted frame by frame and sorted, so the median ignores a few frames that allocate.
        // Zero means that at least 121 of the 240 allocated nothing.
        double[] bytes = [.. Enumerable.Range(0, Frames).Select(_ => Measure.AllocatedBy(phone.Step)).Order()];
        Measure.Report(opening, drag, zoom, steady, bytes[Frames / 2]);
    }

    /// <summary>A tap reaches the map.</summary>
    static bool IsUsable()
    {
        List<SceneObject> hits = [];
        World.Current.Part<PointerEvents>().UnderPoint(new(540, 1400), hits);
        // Only the topmost hit counts: while anything else lies above the map at this point, the
        // app isn't usable yet.
        return hits is [{ Name: "touch" }, ..];
    }

    /// <summary>
    /// A mean, not a median, so single slow frames raise the result. The cost of the change itself
    /// is included.
    /// </summary>
    static double Mean(LoggedInPhone phone, Action<int> change)
    {
        long start = Stopwatch.GetTimestamp();
        for (int i = 0; i < Frames; i++)
        {
            change(i);
            phone.Step();
        }
        return Stopwatch.GetElapsedTime(start).TotalSeconds / Frames;
    }
}
