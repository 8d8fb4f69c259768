namespace Kelvarin.Data;

/// <summary>A type as described in the header of stored data, matched with the current type.</summary>
sealed class StoredFileType(string name, string layout)
{
    StoredType? _type;
    bool _looked;
    bool? _isCurrent;
    (int, StoredKind)[]? _plan;
    (string, StoredKind)[]? _members;

    public string Name => name;

    /// <summary>The kind letter of a boxed primitive.</summary>
    public char Plain { get; } = name.Length == 2 && name[0] == StoredPrimitive.Mark && StoredKind.IsSimple(name[1]) ? name[1] : '\0';

    public StoredType Known => Type ?? throw new StoredException($"stored data names the type \"{name}\", which doesn't exist");

    public bool IsCurrent => _isCurrent ??= Known.Layout == layout;

    StoredType? Type
    {
        get
        {
            if (!_looked) (_type, _looked) = (StoredType.Find(name), true);
            return _type;
        }
    }

    /// <summary>The members at the time the data was written.</summary>
    public (string Name, StoredKind Kind)[] Members => _members ??= StoredKind.ParseLayout(layout);

    /// <summary>For each stored member, the index of the current member that receives it, or -1 to skip it.</summary>
    public (int Index, StoredKind Kind)[] Plan => _plan ??= MakePlan();

    /// <summary>What <see cref="Plan"/> skips, as "Type.Member", or the type's name if it is unknown.</summary>
    public IEnumerable<string> Lost => Type is null
        ? [name]
        : Members.Where((_, i) => Plan[i].Index < 0).Select(member => $"{name}.{member.Name}");

    (int, StoredKind)[] MakePlan()
    {
        var now = Type is null ? [] : StoredKind.ParseLayout(Type.Layout);
        return [.. Members.Select(old =>
            (Type?.Member(old.Name) is { } member && old.Kind.Fits(now[member.Index].Kind) ? member.Index : -1, old.Kind))];
    }
}
