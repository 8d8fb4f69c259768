using System.Collections.Concurrent;
using Kelvarin.Data;

namespace Kelvarin.Content;

/// <summary>A line of a source file; the path is relative to the content folder.</summary>
public readonly record struct SourceLocation(string File, int Line)
{
    public override string ToString() => Line > 0 ? $"{File}:{Line}" : File;
}

public readonly record struct Problem(SourceLocation Location, string Message)
{
    public override string ToString() => $"{Location}: {Message}";
}

/// <summary>Collects content errors. Each message names the problem and its fix in one sentence. Thread-safe.</summary>
public sealed class Problems
{
    readonly ConcurrentDictionary<Problem, bool> _all = [];
    bool _isEnough;

    public void Add(SourceLocation place, string message)
    {
        if (!_isEnough) _all.TryAdd(new(place, message), true);
    }

    /// <summary>
    /// Call after reading shared sources: if there are errors by now, later ones would be consequences and are not reported.
    /// </summary>
    public void StopCollectingIfAny() => _isEnough = !IsEmpty;

    /// <summary>Runs an action. A content error that aborts it is recorded, so that the caller can continue.</summary>
    public void Try(Action work)
    {
        try
        {
            work();
        }
        catch (ContentException e)
        {
            Add(e.Problem.Location, e.Message);
        }
    }

    /// <summary>Runs all the work on one source. Unexpected exceptions are reported too, at this location.</summary>
    public void Try(SourceLocation place, Action work)
    {
        try
        {
            Try(work);
        }
        catch (Exception e)
        {
            if (e is AggregateException) e = e.GetBaseException();
            Add(place, e is StoredException
                ? e.Message
                : $"the compiler failed on this file; check your last change ({e.TargetSite?.DeclaringType?.Name}: {e.Message})");
        }
    }

    /// <inheritdoc cref="Try(Action)"/>
    /// <returns>What it made; nothing after a mistake.</returns>
    public T? Try<T>(Func<T> work)
    {
        T? made = default;
        Try(() => { made = work(); });
        return made;
    }

    public bool IsEmpty => _all.IsEmpty;

    public IEnumerable<Problem> All =>
        _all.Keys.OrderBy(p => p.Location.File, StringComparer.Ordinal).ThenBy(p => p.Location.Line).ThenBy(p => p.Message);
}

/// <summary>Aborts the work on one source; the others continue.</summary>
public sealed class ContentException(SourceLocation place, string message) : Exception(message)
{
    public Problem Problem => new(place, Message);
}
