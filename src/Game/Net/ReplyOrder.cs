namespace Kelvarin.Game;

/// <summary>
/// Knows whose reply a reply is. The server answers in the order of the requests, so each request that was sent has a place in the
/// line of its reply id, awaited or not. A request that the server never answers would shift all others: its place lapses as soon as
/// it is older than 30 seconds and another one stands behind it, and whoever awaits it waits for ever.
/// </summary>
sealed class ReplyOrder(TimeProvider time)
{
    static readonly TimeSpan _lapse = TimeSpan.FromSeconds(30);

    readonly Dictionary<uint, Line> _lines = [];

    sealed class Line
    {
        public readonly List<Place> Places = [];

        /// <summary>Shared by all who wait for any message of this id.</summary>
        public UnPackableAwaiter? Any;
    }

    sealed class Place(IServerCallbackable request, long since)
    {
        public IServerCallbackable Request { get; } = request;
        public long Since { get; } = since;
        public UnPackableAwaiter? Waiter;
    }

    public void Sent(IServerCallbackable request)
    {
        var places = LineOf(request.UnPackableId).Places;
        places.Add(new(request, time.GetTimestamp()));
        DropLapsed(places);
    }

    /// <summary>The reply to this very request; the next message of its reply id when it was not sent.</summary>
    public UnPackableAwaiter Await(IServerCallbackable request)
    {
        var place = LineOf(request.UnPackableId).Places.FindLast(p => p.Request == request);
        return place is null ? Await(request.UnPackableId) : place.Waiter ??= new();
    }

    /// <summary>The next message of that id, whoever asked for it.</summary>
    public UnPackableAwaiter Await(uint id) => LineOf(id).Any ??= new();

    public void Deliver(uint id, IUnPackable message)
    {
        if (!_lines.TryGetValue(id, out var line)) return;
        DropLapsed(line.Places);
        var own = line.Places.Count > 0 ? line.Places[0].Waiter : null;
        if (line.Places.Count > 0) line.Places.RemoveAt(0);
        // Both are out of the line before either goes on, since it may well ask again at once.
        (var any, line.Any) = (line.Any, null);
        own?.SetResult(message);
        any?.SetResult(message);
    }

    /// <summary>Nobody waits any more. The replies still come, so the places stay.</summary>
    public void DropWaiters()
    {
        foreach (var line in _lines.Values)
        {
            line.Any = null;
            foreach (var place in line.Places) place.Waiter = null;
        }
    }

    /// <summary>For a new connection, on which no old request is answered.</summary>
    public void Reset() => _lines.Clear();

    void DropLapsed(List<Place> places)
    {
        while (places.Count > 1 && time.GetElapsedTime(places[0].Since) > _lapse) places.RemoveAt(0);
    }

    Line LineOf(uint id)
    {
        if (!_lines.TryGetValue(id, out var line)) _lines[id] = line = new();
        return line;
    }
}
