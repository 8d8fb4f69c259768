using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// An input or output of a behaviour task. With a name it is a variable of the tree, and every task that uses it holds the same instance;
/// without one it is a constant of its task.
/// </summary>
public abstract partial class SharedVariable
{
    [Stored] public string Name = "";

    /// <summary>True for null, a destroyed object, an empty list or text, zero and false.</summary>
    public abstract bool IsEmpty { get; }

    /// <summary>Sets the value without boxing. An int fits a float, and 2D and 3D vectors fit each other.</summary>
    /// <exception cref="ArgumentException">The value has another type.</exception>
    public void Set<T>(T value)
    {
        if (this is Shared<T> same) same.Value = value;
        else if (this is SharedFloat number && value is int whole) number.Value = whole;
        else if (this is SharedVector3 solid && value is Vector2 flat) solid.Value = new(flat, 0);
        else if (this is SharedVector2 plane && value is Vector3 point) plane.Value = new(point.X, point.Y);
        else throw new ArgumentException($"The variable \"{Name}\" is a {GetType().Name} and can't hold a {typeof(T).Name}");
    }

    internal abstract void CopyTo(SharedVariable other);
    internal abstract bool HasSameValue(SharedVariable other);

    /// <summary>Keeps the current value for <see cref="Restore"/>.</summary>
    internal abstract void Save();
    internal abstract void Restore();

    internal static Shared<T> Create<T>(string name)
    {
        SharedVariable[] kinds =
        [
            new SharedObject(), new SharedObjectList(), new SharedInt(), new SharedFloat(),
            new SharedBool(), new SharedString(), new SharedVector2(), new SharedVector3(),
        ];
        var created = kinds.OfType<Shared<T>>().FirstOrDefault()
            ?? throw new ArgumentException($"The variable \"{name}\" can't hold a {typeof(T).Name}");
        created.Name = name;
        return created;
    }
}

/// <summary>A shared variable of a known type.</summary>
public abstract partial class Shared<T> : SharedVariable
{
    T _saved = default!;

    public abstract T Value { get; set; }

    public override bool IsEmpty => EqualityComparer<T>.Default.Equals(Value, default);

    internal override void CopyTo(SharedVariable other) => other.Set(Value);

    internal override bool HasSameValue(SharedVariable other) =>
        other is Shared<T> same && EqualityComparer<T>.Default.Equals(Value, same.Value);

    internal override void Save() => _saved = Snapshot(Value);
    internal override void Restore() => Value = Snapshot(_saved);

    /// <summary>A copy that later changes to the value don't reach.</summary>
    private protected virtual T Snapshot(T value) => value;
}

/// <summary>Reads as null once its object is destroyed.</summary>
public sealed partial class SharedObject : Shared<SceneObject?>
{
    [Stored]
    public override SceneObject? Value
    {
        get => field.Live();
        set;
    }
}

public sealed partial class SharedObjectList : Shared<List<SceneObject>?>
{
    [Stored] public override List<SceneObject>? Value { get; set; }

    public override bool IsEmpty => Value is not { Count: > 0 };

    private protected override List<SceneObject>? Snapshot(List<SceneObject>? value) => value is null ? null : [.. value];
}

public sealed partial class SharedInt : Shared<int>
{
    [Stored] public override int Value { get; set; }

    public static implicit operator SharedInt(int value) => new() { Value = value };
}

public sealed partial class SharedFloat : Shared<float>
{
    [Stored] public override float Value { get; set; }

    public static implicit operator SharedFloat(float value) => new() { Value = value };
}

public sealed partial class SharedBool : Shared<bool>
{
    [Stored] public override bool Value { get; set; }

    public static implicit operator SharedBool(bool value) => new() { Value = value };
}

public sealed partial class SharedString : Shared<string>
{
    [Stored] public override string Value { get; set; } = "";

    public override bool IsEmpty => string.IsNullOrEmpty(Value);

    public static implicit operator SharedString(string value) => new() { Value = value };
}

public sealed partial class SharedVector2 : Shared<Vector2>
{
    [Stored] public override Vector2 Value { get; set; }

    public static implicit operator SharedVector2(Vector2 value) => new() { Value = value };
}

public sealed partial class SharedVector3 : Shared<Vector3>
{
    [Stored] public override Vector3 Value { get; set; }

    public static implicit operator SharedVector3(Vector3 value) => new() { Value = value };
}
