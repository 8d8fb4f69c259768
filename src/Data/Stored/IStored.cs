using System.ComponentModel;

namespace Kelvarin.Data;

/// <summary>
/// An object with a life of its own (a scene object, a component, a loaded asset): stored values point to it and never contain it.
/// </summary>
public interface IStoredReference;

/// <summary>
/// What the build writes for every type with stored members. The calls with an index return it less the members passed,
/// so that derived types go on where their base ended.
/// </summary>
[EditorBrowsable(EditorBrowsableState.Never)]
public interface IStored
{
    void Read(StoredReader reader);
    int Read(int index, StoredReader reader);
    void Write(StoredWriter writer);
    void CopyFrom(object source, StoredCopy copy);
    int Access(int index, StoredAccess access);
}

/// <summary>The part of the generated code that describes a type without an instance of it.</summary>
[EditorBrowsable(EditorBrowsableState.Never)]
public interface IStoredShape
{
    /// <summary>One "name:kind," a member, the base's members first; the kinds are those of <see cref="StoredKind"/>.</summary>
    static abstract string Layout { get; }

    /// <summary>One "old=name," an alias.</summary>
    static abstract string Aliases { get; }

    static abstract Type[] MemberTypes();

    static string KindOf<T>() => StoredKind.Of<T>();
    static string LayoutOf<T>() where T : IStoredShape => T.Layout;
    static string AliasesOf<T>() where T : IStoredShape => T.Aliases;
    static Type[] MemberTypesOf<T>() where T : IStoredShape => T.MemberTypes();
}
