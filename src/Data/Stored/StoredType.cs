using System.Collections.Concurrent;
using System.Diagnostics.CodeAnalysis;
using System.Runtime.CompilerServices;

namespace Kelvarin.Data;

/// <summary>The generated metadata of a type with stored members. Deserialization can create only types that have it.</summary>
public sealed class StoredType
{
    static readonly ConcurrentDictionary<Type, StoredType> ByType = new();

    readonly Func<object>? _create;
    readonly Func<string> _aliases;
    readonly Func<Type[]> _memberTypes;
    StoredMember[]? _members;
    Dictionary<string, StoredMember>? _byName;

    StoredType(string name, Type type, Func<object>? create, string layout, Func<string> aliases, Func<Type[]> memberTypes) =>
        (Name, Type, _create, Layout, _aliases, _memberTypes) = (name, type, create, layout, aliases, memberTypes);

    /// <summary>Called by generated code; everyone else gets a type from <see cref="Find"/> or <see cref="Of(object)"/>.</summary>
    public static StoredType Describe<T>(string name, Func<object>? create) where T : IStored, IStoredShape =>
        new(name, typeof(T), create, T.Layout, static () => T.Aliases, static () => T.MemberTypes());

    /// <summary>The short name used in stored data.</summary>
    public string Name { get; }
    public Type Type { get; }

    /// <summary>The members and their kinds, as written in the header of stored data.</summary>
    internal string Layout { get; }

    /// <summary>The stored members in declaration order, base members first.</summary>
    public ReadOnlySpan<StoredMember> Members => _members ??= ReadMembers();

    public bool CanCreate => _create is not null;

    public object Create() =>
        _create?.Invoke() ?? throw new StoredException($"\"{Name}\" can't be created: it is abstract or its constructor needs arguments");

    /// <summary>Finds a member by its name or an alias.</summary>
    public StoredMember? Member(string name)
    {
        if (_byName is null)
        {
            var byName = new Dictionary<string, StoredMember>();
            foreach (var member in Members) byName[member.Name] = member;
            foreach (var member in Members)
                foreach (string alias in member.Aliases) byName.TryAdd(alias, member);
            _byName = byName;
        }
        return _byName.GetValueOrDefault(name);
    }

    /// <summary>Copies the stored members. Owned values are cloned, and references are mapped by <paramref name="copy"/>.</summary>
    public static void Copy(object source, object target, StoredCopy copy)
    {
        if (source.GetType() != target.GetType())
            throw new ArgumentException($"{source.GetType()} can't be copied into {target.GetType()}");
        copy.Begin(source, target);
        ((IStored)target).CopyFrom(source, copy);
    }

    /// <summary>Finds a type by its stored name or an alias; null for any name that the game doesn't declare.</summary>
    public static StoredType? Find(string name) => name.StartsWith(StoredCatalog.TypeMark) ? null : StoredCatalog.FindKey(name);

    /// <summary>Names of every stored type of the loaded assemblies, abstract ones included.</summary>
    public static IEnumerable<string> Names => StoredCatalog.AllNames;

    public static StoredType Of(object value) => Of(value.GetType());

    public static StoredType Of(Type type) =>
        TryOf(type, out var found) ? found : throw new StoredException(StoredCatalog.FindKey(type.Name) is { } other && other.Type != type
            ? $"{type} is stored under the name of {other.Type}: rename one of them, or give it a [StoredName]"
            : $"{type} has no stored members");

    public static bool TryOf(Type type, [NotNullWhen(true)] out StoredType? found)
    {
        if (ByType.TryGetValue(type, out found)) return true;
        if (!typeof(IStored).IsAssignableFrom(type)) return false;
        RuntimeHelpers.RunModuleConstructor(type.Module.ModuleHandle);
        found = StoredCatalog.FindKey(type.Name);
        if (found?.Type != type) found = StoredCatalog.FindKey(StoredCatalog.TypeMark + type.FullName);
        if (found?.Type != type) return false;
        ByType[type] = found;
        return true;
    }

    StoredMember[] ReadMembers()
    {
        var kinds = StoredKind.ParseLayout(Layout);
        var types = _memberTypes();
        var aliases = _aliases()
            .Split(',', StringSplitOptions.RemoveEmptyEntries)
            .ToLookup(a => a[(a.IndexOf('=') + 1)..], a => a[..a.IndexOf('=')]);
        var members = new StoredMember[kinds.Length];
        for (int i = 0; i < members.Length; i++)
            members[i] = new StoredMember(this, i, kinds[i].Name, [.. aliases[kinds[i].Name]], types[i]);
        return members;
    }

    public override string ToString() => Name;
}

/// <summary>Stored data that can't be read, or a value that can't be stored. The message says what and where.</summary>
public sealed class StoredException(string message, Exception? inner = null) : Exception(message, inner);
