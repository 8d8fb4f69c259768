using System.Runtime.CompilerServices;

namespace Kelvarin.Game;

interface IReaderTask
{
    void SetContext(object? context);
}

/// <summary>A task that passes a context down to all reader tasks that its method awaits: <c>await Greeting().Apply(player)</c>.</summary>
[AsyncMethodBuilder(typeof(ReaderTaskMethodBuilder<>))]
public sealed class ReaderTask<T> : PlainTask, IReaderTask
{
    T _result = default!;
    object? _context;
    IReaderTask? _child;
    Func<object, T>? _extractor;

    /// <summary>Returns a task whose result is the context.</summary>
    public static ReaderTask<T> Read() => new() { _extractor = static context => (T)context };

    public static ReaderTask<T> Read<T1>(Func<T1, T> extractor) => new() { _extractor = context => extractor((T1)context) };

    /// <summary>Supplies the context. Call it once, on the outermost task.</summary>
    public ReaderTask<T> Apply(object context)
    {
        if (_context is not null) throw new InvalidOperationException("重复设置上下文");
        SetContext(context);
        return this;
    }

    public void SetContext(object? context)
    {
        _context = context;
        if (context is null) return;
        _child?.SetContext(context);
        if (_extractor is not null) SetResult(_extractor(context));
    }

    public ReaderTask<T> GetAwaiter() => this;

    public T GetResult()
    {
        Rethrow();
        return IsCompleted ? _result : throw new InvalidOperationException("操作未完成");
    }

    public void SetResult(T value)
    {
        _result = value;
        Complete();
    }

    private protected override void Awaits(object awaiter)
    {
        if (awaiter is IReaderTask child) SetChild(child);
    }

    void SetChild(IReaderTask child)
    {
        _child = child;
        if (_context is not null) child.SetContext(_context);
    }
}
