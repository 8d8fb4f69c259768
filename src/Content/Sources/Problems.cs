using System.Collections.Concurrent;
using Kelvarin.Data;

namespace Kelvarin.Content;

/// <summary>A line of a source file; the file counts from the content folder.</summary>
public readonly record struct SourceLocation(string File, int Line)
{
    public override string ToString() => Line > 0 ? $"{File}:{Line}" : File;
}

public readonly record struct Problem(SourceLocation Location, string Message)
{
    public override string ToString() => $"{Location}: {Message}";
}

/// <summary>What is wrong with the content. Each message names the thing and its mend in one sentence. Usable from any thread.</summary>
public sealed class Problems
{
    readonly ConcurrentDictionary<Problem, bool> _all = [];
    bool _isEnough;

    public void Add(SourceLocation place, string message)
    {
        if (!_isEnough) _all.TryAdd(new(place, message), true);
    }

    /// <summary>
    /// After reading what others build on: if something is wrong by now, the rest would be a hundred consequences of it and isn't told.
    /// </summary>
    public void StopCollectingIfAny() => _isEnough = !IsEmpty;

    /// <summary>Does a piece of work. A mistake that ends it is noted, and the next piece goes on.</summary>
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

    /// <summary>The same for all the work on one source: also a mistake that nobody has foreseen is told, at this place.</summary>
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

/// <summary>Ends the work on one source; the others go on.</summary>
public sealed class ContentException(SourceLocation place, string message) : Exception(message)
{
    public Problem Problem => new(place, Message);
}
