namespace Kelvarin.Game;

/// <summary>
/// Matches replies to requests. The server answers every request, in order and however late, so each one that was sent, awaited or not,
/// gets an entry in the queue of its reply id.
/// </summary>
sealed class ReplyOrder
{
    readonly Dictionary<uint, Line> _lines = [];

    sealed class Line
    {
        public readonly List<Place> Places = [];

        /// <summary>Shared by all awaiters of the next message with this id.</summary>
        public UnPackableAwaiter? Any;
    }

    sealed class Place(IServerCallbackable request)
    {
        public IServerCallbackable Request { get; } = request;
        public UnPackableAwaiter? Waiter;
    }

    /// <summary>What belongs to one received message: the request that it answers, null for a push, and its awaiters.</summary>
    public readonly struct Delivery(IServerCallbackable? request, UnPackableAwaiter? own, UnPackableAwaiter? any)
    {
        public IServerCallbackable? Request => request;

        public void Resume(IUnPackable message)
        {
            own?.SetResult(message);
            any?.SetResult(message);
        }
    }

    public void Sent(IServerCallbackable request) => LineOf(request.UnPackableId).Places.Add(new(request));

    /// <summary>Awaits this request's reply, or the next message with its reply id if it was not sent.</summary>
    public UnPackableAwaiter Await(IServerCallbackable request)
    {
        var place = LineOf(request.UnPackableId).Places.FindLast(p => p.Request == request);
        return place is null ? Await(request.UnPackableId) : place.Waiter ??= new();
    }

    /// <summary>Awaits the next message with this id, regardless of the request.</summary>
    public UnPackableAwaiter Await(uint id) => LineOf(id).Any ??= new();

    /// <summary>The requests whose reply of this id is still to come, oldest first.</summary>
    public IEnumerable<IServerCallbackable> Unanswered(uint id) =>
        _lines.TryGetValue(id, out var line) ? line.Places.Select(place => place.Request) : [];

    /// <summary>
    /// Dequeues the request that a message with this id answers, and the awaiters. Take them before anything handles the message, since
    /// that may send the request again.
    /// </summary>
    public Delivery Take(uint id)
    {
        if (!_lines.TryGetValue(id, out var line)) return default;
        var place = line.Places.FirstOrDefault();
        if (place is not null) line.Places.RemoveAt(0);
        (var any, line.Any) = (line.Any, null);
        return new(place?.Request, place?.Waiter, any);
    }

    /// <summary>Drops all awaiters. The entries stay, because their replies will still arrive.</summary>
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

    Line LineOf(uint id)
    {
        if (!_lines.TryGetValue(id, out var line)) _lines[id] = line = new();
        return line;
    }
}
