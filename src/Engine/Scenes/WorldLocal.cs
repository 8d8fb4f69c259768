using System.Runtime.CompilerServices;

namespace Kelvarin.Engine;

/// <summary>
/// A static variable of which every <see cref="World"/> has its own, as every thread has of a <see cref="ThreadLocal{T}"/>. Tasks, timers
/// and threads that a world starts see that world's value. Keep it in a static readonly field: its slot is never freed.
/// </summary>
/// <param name="create">Creates a world's initial value on first use; without it, that is the type's default.</param>
public sealed class WorldLocal<T>(Func<T>? create = null)
{
    readonly int _slot = WorldLocals.NewSlot();

    /// <summary>This world's variable. Outside any world, as in tools that only read the stores, the process has one of its own.</summary>
    public ref T Value
    {
        [MethodImpl(MethodImplOptions.AggressiveInlining)]
        get
        {
            object?[] slots = WorldLocals.Current.Slots;
            if ((uint)_slot < (uint)slots.Length && slots[_slot] is { } box) return ref Unsafe.As<StrongBox<T>>(box).Value!;
            return ref Create();
        }
    }

    [MethodImpl(MethodImplOptions.NoInlining)]
    ref T Create() =>
        ref ((StrongBox<T>)WorldLocals.Current.GetOrAdd(_slot, () => new StrongBox<T>(create is null ? default! : create()))).Value!;
}

/// <summary>The variables of one world, or those of the process outside any.</summary>
sealed class WorldLocals(World? world)
{
    static readonly WorldLocals _outside = new(null);

    /// <summary>
    /// Part of the execution context, like the current culture, so it follows a world's work to other threads and leaves pool threads when
    /// the work is done.
    /// </summary>
    static readonly AsyncLocal<WorldLocals?> _flow = new(static change => _ofThread = change.CurrentValue);

    /// <summary>A copy for this thread, because reading an <see cref="AsyncLocal{T}"/> is a dictionary look-up.</summary>
    [ThreadStatic] static WorldLocals? _ofThread;

    static int _slotCount;

    readonly Lock _lock = new();

    /// <summary>Null outside any world.</summary>
    public World? World => world;

    /// <summary>Replaced when it grows, so that readers need no lock.</summary>
    public volatile object?[] Slots = [];

    public static WorldLocals Current => _ofThread ?? _outside;

    /// <param name="locals">Null leaves the thread without a world.</param>
    public static void Enter(WorldLocals? locals)
    {
        if (_ofThread != locals) _flow.Value = locals;
    }

    public static int NewSlot() => Interlocked.Increment(ref _slotCount) - 1;

    public object GetOrAdd(int slot, Func<object> create)
    {
        lock (_lock)
        {
            if (slot < Slots.Length && Slots[slot] is { } existing) return existing;
            object created = create();
            // Creating it may have added others.
            object?[] slots = Slots;
            if (slot >= slots.Length) Array.Resize(ref slots, Math.Max(slot + 1, _slotCount));
            slots[slot] = created;
            Slots = slots;
            return created;
        }
    }
}
