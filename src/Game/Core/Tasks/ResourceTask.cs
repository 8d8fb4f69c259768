using System.Runtime.CompilerServices;

namespace Kelvarin.Game;

/// <summary>Waits for the resource that the method's caller lends it.</summary>
public abstract class ResourceWaiter : PlainTask
{
    object? _resource;

    public ResourceWaiter GetAwaiter() => this;
    public object GetResult() => _resource!;

    public void Alloc(object resource)
    {
        _resource = resource;
        Complete();
    }
}

public sealed class ResourceRequire : ResourceWaiter;

public sealed class ResourceGetter : ResourceWaiter;

/// <summary>Lends a resource to its method, and releases it when the result is read: <c>await Copy().Alloc(file);</c></summary>
public abstract class ResourceLoan<TSelf> : PlainTask where TSelf : ResourceLoan<TSelf>
{
    object? _resource;
    Action<object>? _clear;
    ResourceWaiter? _allocWaiter;

    public TSelf GetAwaiter() => (TSelf)this;

    public void SetAllocWaiter(ResourceWaiter waiter)
    {
        _allocWaiter = waiter;
        if (_resource is not null) waiter.Alloc(_resource);
    }

    public TSelf Alloc(IDisposable resource) => Alloc(resource, static lent => ((IDisposable)lent).Dispose());

    /// <summary>Supplies the resource; the method receives it whenever it asks for it.</summary>
    public TSelf Alloc(object resource, Action<object>? clear = null)
    {
        (_resource, _clear) = (resource, clear);
        _allocWaiter?.Alloc(resource);
        return (TSelf)this;
    }

    private protected override void Awaits(object awaiter)
    {
        if (awaiter is ResourceWaiter waiter) SetAllocWaiter(waiter);
    }

    private protected void Release()
    {
        (var clear, _clear) = (_clear, null);
        clear?.Invoke(_resource!);
        Rethrow();
    }
}

/// <inheritdoc cref="ResourceLoan{TSelf}"/>
[AsyncMethodBuilder(typeof(ResourceTaskMethodBuilder))]
public sealed class ResourceTask : ResourceLoan<ResourceTask>
{
    /// <summary>Inside the method: <c>var file = (Stream)await ResourceTask.Require();</c></summary>
    public static ResourceRequire Require() => new();

    /// <inheritdoc cref="Require"/>
    public static ResourceGetter GetResource() => new();

    public void SetResult() => Complete();
    public void GetResult() => Release();
}

/// <inheritdoc cref="ResourceLoan{TSelf}"/>
[AsyncMethodBuilder(typeof(ResourceTaskMethodBuilder<>))]
public sealed class ResourceTask<T> : ResourceLoan<ResourceTask<T>>
{
    T _result = default!;

    public void SetResult(T result)
    {
        _result = result;
        Complete();
    }

    public T GetResult()
    {
        Release();
        return _result;
    }
}
