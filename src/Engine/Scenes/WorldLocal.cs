using System.Runtime.CompilerServices;

namespace Kelvarin.Engine;

/// <summary>
/// A static variable of which every <see cref="World"/> has its own, as every thread has of a <see cref="ThreadLocal{T}"/>. Work that a
/// world has started on other threads sees that world's value. Keep it in a static readonly field: its slot is never freed.
/// </summary>
/// <param name="create">Makes the first value of a world, on first use.</param>
public sealed class WorldLocal<T>(Func<T>? create = null)
{
    readonly int _slot = WorldLocals.NewSlot();

    /// <summary>This world's value. Outside any world, as in tools that only read the stores, the process has one of its own.</summary>
    public ref T Value
    {
        [MethodImpl(MethodImplOptions.AggressiveInlining)]
        get
        {
            object?[] slots = WorldLocals.Current.Slots;
            if ((uint)_slot < (uint)slots.Length && slots[_slot] is { } box) return ref Unsafe.As<StrongBox<T>>(box).Value!;
            return ref Make();
        }
    }

    [MethodImpl(MethodImplOptions.NoInlining)]
    ref T Make() =>
        ref ((StrongBox<T>)WorldLocals.Current.GetOrAdd(_slot, () => new StrongBox<T>(create is null ? default! : create()))).Value!;
}

/// <summary>The values of one world.</summary>
sealed class WorldLocals
{
    static readonly WorldLocals _outside = new();

    /// <summary>
    /// Flows with the execution context, as the culture does: into tasks, timers and threads that a world starts, and away from pool
    /// threads when they are done. The thread's copy makes reading as cheap as a static field of the thread.
    /// </summary>
    static readonly AsyncLocal<WorldLocals?> _flow = new(static change => _current = change.CurrentValue);

    [ThreadStatic] static WorldLocals? _current;
    static int _slotCount;

    readonly Lock _lock = new();

    /// <summary>Replaced when it grows, so that readers need no lock.</summary>
    public volatile object?[] Slots = [];

    public static WorldLocals Current => _current ?? _outside;

    /// <summary>Null after the last world of this thread.</summary>
    public static void Enter(WorldLocals? locals) => _flow.Value = locals;

    public static int NewSlot() => Interlocked.Increment(ref _slotCount) - 1;

    public object GetOrAdd(int slot, Func<object> create)
    {
        lock (_lock)
        {
            if (slot < Slots.Length && Slots[slot] is { } there) return there;
            object made = create();
            object?[] slots = Slots;
            if (slot >= slots.Length) Array.Resize(ref slots, Math.Max(slot + 1, _slotCount));
            slots[slot] = made;
            Slots = slots;
            return made;
        }
    }
}
