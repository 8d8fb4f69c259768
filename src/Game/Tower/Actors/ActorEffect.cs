using System.Runtime.CompilerServices;

namespace Script.UI.BabelTowers;

/// <summary>A child of an actor that is shown for a while. Awaiting it resumes when it is hidden again.</summary>
public sealed class ActorEffect(SceneObject? obj) : INotifyCompletion
{
    Action? _continuations;
    float _secondsLeft;

    /// <summary>Stands for an effect that the actor doesn't have.</summary>
    public static ActorEffect None { get; } = new(null);

    public SceneObject? Object => obj;
    public bool IsCompleted { get; private set; } = true;

    public ActorEffect GetAwaiter() => this;
    public void OnCompleted(Action continuation) => _continuations += continuation;
    public void GetResult() { }

    internal ActorEffect Show(float seconds)
    {
        (_secondsLeft, IsCompleted) = (seconds, false);
        obj!.IsActive = true;
        return this;
    }

    internal void Advance(float seconds)
    {
        if (!IsCompleted && (_secondsLeft -= seconds) <= 0) Hide();
    }

    internal void Hide()
    {
        if (IsCompleted) return;
        IsCompleted = true;
        obj!.IsActive = false;
        var continuations = _continuations;
        _continuations = null;
        continuations?.Invoke();
    }
}
