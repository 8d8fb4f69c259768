using System.ComponentModel;

namespace Kelvarin.Data;

/// <summary>
/// An object with an identity (a scene object, a component, a loaded asset). Stored values refer to it and never contain it.
/// </summary>
public interface IStoredReference;

/// <summary>
/// Implemented by generated code for every type with stored members. Methods that take a member index return it minus the members handled,
/// so that a derived type continues where its base ended.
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

/// <summary>Generated static metadata of a stored type.</summary>
[EditorBrowsable(EditorBrowsableState.Never)]
public interface IStoredShape
{
    /// <summary>One "name:kind," entry per member, base members first; see <see cref="StoredKind"/> for the kinds.</summary>
    static abstract string Layout { get; }

    /// <summary>One "old=name," entry per alias.</summary>
    static abstract string Aliases { get; }

    static abstract Type[] MemberTypes();

    static string KindOf<T>() => StoredKind.Of<T>();
    static string LayoutOf<T>() where T : IStoredShape => T.Layout;
    static string AliasesOf<T>() where T : IStoredShape => T.Aliases;
    static Type[] MemberTypesOf<T>() where T : IStoredShape => T.MemberTypes();
}
