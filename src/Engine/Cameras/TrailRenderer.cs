using System.Numerics;
using System.Runtime.InteropServices;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>How a picture lies along a trail. The repeating modes need the material's texture in place of a sprite.</summary>
public enum TrailTextureMode
{
    /// <summary>Once over the whole length.</summary>
    Stretch,

    /// <summary>Once for each world unit.</summary>
    Tile,

    /// <summary>Once over the whole trail, with the same share for each segment.</summary>
    DistributePerSegment,
    RepeatPerSegment,
}

static class TrailTextureModes
{
    /// <summary>The texture coordinate of the point that is so many segments and this distance behind the head.</summary>
    public static float U(this TrailTextureMode mode, Sprite? sprite, int segments, int allSegments, float distance, float length) =>
        mode switch
        {
            TrailTextureMode.DistributePerSegment => (float)segments / allSegments,
            // A sprite shares its texture with others, so it can't repeat.
            TrailTextureMode.Tile when sprite is null => distance,
            TrailTextureMode.RepeatPerSegment when sprite is null => segments,
            _ => distance / length,
        };
}

public enum TrailAlignment
{
    /// <summary>Turned to the camera.</summary>
    View,

    /// <summary>Flat across the object's z axis.</summary>
    TransformZ,
}

/// <summary>
/// A ribbon that follows its object and fades in game time. Curves, gradients and the picture run from the head to the tail.
/// </summary>
public sealed partial class TrailRenderer : Renderer
{
    /// <summary>Beyond this the oldest points go early.</summary>
    const int MaxPoints = 1024;

    /// <summary>The oldest first.</summary>
    readonly List<Mark> _marks = [];
    readonly List<RibbonPoint> _ribbon = [];
    bool _wasEmitting, _hasMoved;

    /// <param name="IsStart">It is not joined to the mark before, because nothing was emitted in between.</param>
    readonly record struct Mark(Vector3 Position, double Born, bool IsStart);

    /// <summary>How long each point lives, in seconds.</summary>
    [Stored] public float Time { get; set; } = 0.5f;

    [Stored] public Sprite? Sprite { get; set; }
    [Stored] public float StartWidth { get; set; } = 1;
    [Stored] public float EndWidth { get; set; }

    /// <summary>Replaces the start and end width.</summary>
    [Stored] public Curve? WidthCurve { get; set; }

    [Stored] public float WidthMultiplier { get; set; } = 1;
    [Stored] public Color StartColor { get; set; } = Color.White;
    [Stored] public Color EndColor { get; set; } = Color.White.WithAlpha(0);

    /// <summary>Replaces the start and end colour.</summary>
    [Stored] public Gradient? ColorGradient { get; set; }

    /// <summary>Destroys the object when it has moved and its trail has faded away.</summary>
    [Stored] public bool Autodestruct { get; set; }

    /// <summary>While off, it leaves a gap.</summary>
    [Stored] public bool Emitting { get; set; } = true;

    [Stored] public int NumCornerVertices { get; set; }
    [Stored] public int NumCapVertices { get; set; }

    /// <summary>How far the object moves before a new point is added, in world units.</summary>
    [Stored] public float MinVertexDistance { get; set; } = 0.1f;

    [Stored] public TrailTextureMode TextureMode { get; set; }
    [Stored] public TrailAlignment Alignment { get; set; }

    public override Bounds Bounds
    {
        get
        {
            var (min, max) = (Transform.Position, Transform.Position);
            foreach (var mark in _marks) (min, max) = (Vector3.Min(min, mark.Position), Vector3.Max(max, mark.Position));
            var widest = new Vector3(Math.Max(Math.Max(WidthAt(0), WidthAt(0.5f)), WidthAt(1)));
            return Bounds.FromMinMax(min - widest, max + widest);
        }
    }

    /// <summary>Removes the trail; call it after placing the object somewhere else.</summary>
    public void Clear()
    {
        _marks.Clear();
        _wasEmitting = _hasMoved = false;
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        Clear();
    }

    protected override void OnLateFrame()
    {
        double now = World.Clock.Time;
        if (Emitting) Emit(now);
        _wasEmitting = Emitting;
        Expire(now - Math.Max(Time, 0));
        _hasMoved |= _marks.Count > 1;
        if (Autodestruct && _hasMoved && _marks.Count <= 1) Object.Destroy();
    }

    /// <summary>The newest mark travels with the object until it is far enough from the one before.</summary>
    void Emit(double now)
    {
        var here = Transform.Position;
        if (!_wasEmitting || _marks.Count == 0) _marks.Add(new(here, now, IsStart: true));
        else if (_marks[^1].Position == here)
        {
            // A trail that has yet to begin waits at the resting object.
            if (_marks[^1].IsStart) _marks[^1] = _marks[^1] with { Born = now };
        }
        else if (!_marks[^1].IsStart && _marks.Count > 1 && Vector3.Distance(_marks[^2].Position, _marks[^1].Position) < MinVertexDistance)
            _marks[^1] = new(here, now, IsStart: false);
        else _marks.Add(new(here, now, IsStart: false));
    }

    /// <summary>The oldest mark slides towards the next one, so that the tail shrinks smoothly.</summary>
    void Expire(double oldest)
    {
        int expired = Math.Max(0, _marks.Count - MaxPoints);
        for (; expired < _marks.Count && _marks[expired].Born < oldest; expired++)
        {
            if (expired + 1 == _marks.Count || _marks[expired + 1] is not { IsStart: false } next || next.Born <= oldest) continue;
            var tail = _marks[expired];
            float share = (float)((oldest - tail.Born) / (next.Born - tail.Born));
            _marks[expired] = new(Vector3.Lerp(tail.Position, next.Position, share), oldest, IsStart: true);
            break;
        }
        _marks.RemoveRange(0, expired);
    }

    protected internal override void Draw(DrawQueue queue, Material? material)
    {
        float length = 0, passed = 0;
        for (int i = 1; i < _marks.Count; i++) length += SegmentBefore(i);
        if (length <= 0) return;
        var style = new RibbonStyle(Alignment == TrailAlignment.View ? null : -Transform.Forward, NumCornerVertices, NumCapVertices);
        _ribbon.Clear();
        for (int i = _marks.Count - 1; i >= 0; i--)
        {
            float share = passed / length;
            var color = ColorGradient?.At(share) ?? Color.Lerp(StartColor, EndColor, share);
            float u = TextureMode.U(Sprite, _marks.Count - 1 - i, _marks.Count - 1, passed, length);
            _ribbon.Add(new(_marks[i].Position, WidthAt(share), color, u));
            passed += SegmentBefore(i);
            if (i > 0 && !_marks[i].IsStart) continue;
            Ribbon.Draw(queue, CollectionsMarshal.AsSpan(_ribbon), Sprite, material, style);
            _ribbon.Clear();
        }
    }

    float SegmentBefore(int index) =>
        index == 0 || _marks[index].IsStart ? 0 : Vector3.Distance(_marks[index - 1].Position, _marks[index].Position);

    float WidthAt(float share) => (WidthCurve?.At(share) ?? float.Lerp(StartWidth, EndWidth, share)) * WidthMultiplier;
}
