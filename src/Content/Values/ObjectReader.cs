/*
 * Fills an object's stored members from an element. FillMembers takes the attributes first, then
 * the child elements, and then offers each member that neither of them named to Missing, where a
 * subclass can look for a value. ReadBlock decides whether an element is a list, a map, plain text
 * or an object, and calls FillMembers again for an object, so nesting can go to any depth. Each
 * member is set in its own Problems.Try, to keep one bad value from stopping the others.
 */
using Kelvarin.Data;
using Kelvarin.Rules;

namespace Kelvarin.Content;

/// <summary>
/// Sets the stored members of an object from an element: attributes for plain ones, elements for those with members of their own.
/// </summary>
class ObjectReader(Workspace workspace) : ValueReader(workspace.Palette)
{
    readonly Problems _problems = workspace.Problems;

    /// <summary>A value of its own, written as an element.</summary>
    public T Make<T>(Element from) where T : class => (T)ReadBlock(typeof(T), from, null)!;

    /// <summary>Called for a member that the source doesn't set.</summary>
    protected virtual void Missing(object target, StoredMember member, SourceLocation place) { }

    /// <summary>Reads the value of a member that is written as an attribute.</summary>
    protected virtual object? ReadMember(StoredMember member, SourceValue given) => Read(member.Type, given.Text, given.Location);

    /// <param name="isWhole">False when the author may also have written members of a derived class.</param>
    protected void FillMembers(object target, StoredType type, IReadOnlyDictionary<string, SourceValue> members,
        IReadOnlyList<Element> blocks, SourceLocation place, bool isWhole = true)
    {
        foreach (var (name, given) in members)
        {
            if (Member(type, name, given.Location, isWhole) is not { } member) continue;
            _problems.Try(() => Set(target, member, ReadMember(member, given), given.Location));
        }
        foreach (var block in blocks)
        {
            if (Member(type, block.Name, block.Location, isWhole) is not { } member) continue;
            // The member's current value goes along, so that a nested object can keep the defaults
            // that the element doesn't mention.
            _problems.Try(() => Set(target, member, ReadBlock(member.Type, block, member.Get(target)), block.Location));
        }
        // Goes by the names in the source, so a member whose value was given but failed to be read
        // doesn't count as missing.
        foreach (var member in type.Members)
            if (!members.ContainsKey(member.Name) && !blocks.Any(b => b.Name == member.Name))
                _problems.Try(() => Missing(target, member, place));
    }

    /// <summary>
    /// Returns null for an unknown name, which the callers skip. It is reported only if the type is
    /// the complete one that the author wrote for.
    /// </summary>
    StoredMember? Member(StoredType type, string name, SourceLocation place, bool isWhole)
    {
        if (type.Member(name) is { } member) return member;
        if (isWhole) _problems.Add(place, $"{type.Name} has no stored member \"{name}\".{Spelling.Suggest(name, Names(type))}");
        return null;
    }

    protected static IEnumerable<string> Names(StoredType type) => type.Members.ToArray().Select(m => m.Name);

    void Set(object target, StoredMember member, object? value, SourceLocation place)
    {
        // Null is refused just where it would erase an existing value of a member that may not be
        // empty. References and value types are exempt from this check.
        if (value is null && !member.Type.IsValueType && !member.Type.IsAssignableTo(typeof(IStoredReference))
            && member.Get(target) is not null && !MemberRules.MayBeEmpty(member))
            throw new ContentException(place, $"{member} can't be null: omit it to keep its default");
        try
        {
            member.Set(target, value);
        }
        catch (ArgumentException e)
        {
            // The member's own objection gets a place in the source this way.
            throw new ContentException(place, e.Message);
        }
        if (value is not (string or IEnumerable<string>) || MemberRules.GetAttribute<AssetNameAttribute>(member) is not { } mark) return;
        // A string is no sequence of strings, so the cast gives null and the name is wrapped in an
        // array. Empty names are skipped; an unknown one is reported, though the value has been
        // set by then.
        foreach (string name in value as IEnumerable<string> ?? [(string)value])
            if (name != "" && !AssetNames.Exists(workspace, mark.Prefix, name))
                _problems.Add(place, AssetNames.Missing(workspace, mark.Prefix, mark.Kind, name));
    }

    /// <summary>A member written as an element: text, members of its value, or elements of a list.</summary>
    object? ReadBlock(Type type, Element block, object? current)
    {
        if (ElementOf(type) is { } element)
        {
            return block.Children.Count == 0 ? Read(type, block.Text, block.Location)
                : MakeList(type, element, [.. block.Children.Select(child => ReadBlock(element, child, null))]);
        }
        if (type.IsGenericType && type.GetGenericTypeDefinition() == typeof(Dictionary<,>)) return ReadMap(type, block);
        // An element with neither attributes, children nor text doesn't stop here: it goes on to
        // become an object with its defaults.
        if (block.Attributes.Count == 0 && block.Children.Count == 0 && block.Text != "") return Read(type, block.Text, block.Location);

        type = Nullable.GetUnderlyingType(type) ?? type;
        // An unknown class gives null here, which is assignable to nothing, so it ends in the same
        // error as an unrelated class.
        if (block["is"] is { } kind && !type.IsAssignableFrom(StoredType.Find(kind)?.Type))
        {
            var known = StoredType.Names.Where(name => type.IsAssignableFrom(StoredType.Find(name)?.Type));
            throw new ContentException(block.Location, $"\"{kind}\" doesn't derive from {type.Name}.{Spelling.Suggest(kind, known)}");
        }
        // The class comes from "is", else from the element's own name if that is a fitting class,
        // else from the current value, and last from the declared type if it can be created.
        var stored = StoredType.Find(block["is"] ?? block.Name) is { } named && type.IsAssignableFrom(named.Type) ? named
            : current is not null and not string ? StoredType.Of(current)
            : StoredType.TryOf(type, out var own) && own.CanCreate ? own
            : throw new ContentException(block.Location, $"specify the class of this {type.Name}: is=\"…\"");
        // A current value of the same class is filled further and keeps its other members; a
        // different class starts from a new object.
        object value = current?.GetType() == stored.Type ? current : stored.Create();
        FillMembers(value, stored, block.Attributes.Where(a => a.Key is not ("is" or "if")).ToDictionary(), block.Children, block.Location);
        return value;
    }

    /// <summary>Each element of a map has its key as an attribute "key".</summary>
    object ReadMap(Type type, Element block)
    {
        var map = (System.Collections.IDictionary)Activator.CreateInstance(type)!;
        foreach (var child in block.Children)
        {
            object key = Read(type.GenericTypeArguments[0],
                child["key"] ?? throw new ContentException(child.Location, "an entry of a map needs a key"), child.Location)!;
            // Without its key, an entry that holds just text has no attributes left and is read as
            // a plain value. If a key occurs twice, the later entry wins.
            map[key] = ReadBlock(type.GenericTypeArguments[1],
                child with { Attributes = child.Attributes.Where(a => a.Key != "key").ToDictionary() }, null);
        }
        return map;
    }
}
