using Kelvarin.Game.Square;
using NetMsg.Chat;

namespace Kelvarin.Game;

// The supply of bubbles: each one that leaves on the left is replaced on the right by one of its kind.
partial class ChatSocial
{
    /// <summary>The least distance between two bubbles of a lane.</summary>
    const float BubbleGap = 48;

    readonly List<Bubble> _bubbles = [];
    readonly Stack<Bubble>[] _freeBubbles = [[], [], []];
    List<BarrageInfo> _barrages = [];

    /// <summary>The index of the next barrage to show; -1 until the first ones have arrived.</summary>
    int _nextBarrage = -1;

    /// <summary>The first bubbles start this much further left, so that the square doesn't open empty.</summary>
    static float HeadStart => CanvasHelper.ScreenWidth;

    public void GenEmptyBubble() => AddEmptyBubble(headStart: 0);

    /// <summary>Called by a bubble that has crossed the screen.</summary>
    public void OnMoveStepEnd(Bubble bubble)
    {
        bool carriedBarrage = bubble.InfoType == BubbleInfoType.Data;
        Free(bubble);
        // The player's own ones are extra: an empty one took the place of each as soon as it was written on.
        if (carriedBarrage && _bubbles.Count >= 2 * Cfg.PointY.Length) return;
        if (carriedBarrage && _barrages.Count > 0) AddNextBarrage(headStart: 0);
        else GenEmptyBubble();
    }

    async void RefreshBarrages()
    {
        // The wait for the reply would interrupt the typing.
        if (_writing is not null || Player.Instance is null) return;
        var barrages = await Chat.GetBarrageAsync().While(this);
        if (barrages.Count == 0) return;
        _barrages = barrages;
        if (_nextBarrage >= 0) return;
        _nextBarrage = 0;
        for (int left = Math.Min(barrages.Count, Cfg.PointY.Length); left > 0 && !IsDestroyed; left--)
        {
            AddNextBarrage(HeadStart);
            await AwaiterHelper.Yield;
        }
    }

    void AddEmptyBubble(float headStart) => Take(World.Random.Next((int)BubbleType.End), headStart).Display("", BubbleInfoType.Null);

    void AddNextBarrage(float headStart)
    {
        var barrage = _barrages[_nextBarrage++ % _barrages.Count];
        Take(Math.Clamp(barrage.ShapeId, 0, (int)BubbleType.End - 1), headStart).Display(barrage.Barrage, BubbleInfoType.Data);
    }

    Bubble Take(int shape, float headStart)
    {
        if (!_freeBubbles[shape].TryPop(out var bubble))
        {
            bubble = AssetManager.RequireGameObject(Cfg.SocialBubble[shape].BubbleName, AssetRoot).Copy(_sky).Get<Bubble>()!;
            bubble.Initialize(this, (BubbleType)shape);
        }
        float x = CanvasHelper.ScreenWidth - headStart + World.Random.Range(Cfg.PointXMin, Cfg.PointXMax);
        var place = FindFreePlace(bubble, x, [.. Cfg.PointY.OrderBy(_ => World.Random.Range(0f, 1f))]);
        _bubbles.Add(bubble);
        bubble.RefreshAnchorPos(place.X, place.Y);
        return bubble;
    }

    /// <summary>Where a bubble goes after the writing: its hit point, or near it if another one has drifted there meanwhile.</summary>
    internal Vector2 FindReturnPlace(Bubble bubble, Vector2 hitPoint) =>
        FindFreePlace(bubble, hitPoint.X, [.. Cfg.PointY.OrderBy(y => MathF.Abs(y - hitPoint.Y))]);

    /// <summary>The first of the lanes in which the bubble covers no other, at this x or as little as possible to its right.</summary>
    Vector2 FindFreePlace(Bubble bubble, float x, float[] lanes)
    {
        float distance = bubble.Width + BubbleGap;
        for (; ; x += BubbleGap)
            foreach (float y in lanes)
                if (!_bubbles.Exists(other => other != bubble && other.Lane == y && MathF.Abs(other.X - x) < distance)) return new(x, y);
    }

    Bubble? FindEmptyBubble(Vector2 point)
    {
        foreach (var bubble in _bubbles)
            if (bubble.InfoType == BubbleInfoType.Null && bubble.Covers(point)) return bubble;
        return null;
    }

    void Free(Bubble bubble)
    {
        _bubbles.Remove(bubble);
        var free = _freeBubbles[(int)bubble.Shape];
        if (free.Count >= Cfg.CacheCountMax)
        {
            bubble.Dispose();
            return;
        }
        bubble.Recycle();
        free.Push(bubble);
    }
}
