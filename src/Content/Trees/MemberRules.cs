/*
 * Finds the field or property behind a stored member and reads its nullability and attributes.
 * MayBeEmpty and GetAttribute go through Find, which caches what Search returns. The caches are
 * static and concurrent, so threads can share them.
 */
using System.Collections.Concurrent;
using System.Reflection;
using Kelvarin.Data;

namespace Kelvarin.Content;

/// <summary>What the declaration of a stored member says about its content.</summary>
static class MemberRules
{
    /// <summary>
    /// DeclaredOnly because Search climbs the base classes itself; reflection on a derived type
    /// leaves out the private members of its bases.
    /// </summary>
    const BindingFlags Own = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    static readonly ConcurrentDictionary<(Type, string), bool> _mayBeEmpty = [];
    /// <summary>
    /// A null is cached too, so a failed search isn't repeated.
    /// </summary>
    static readonly ConcurrentDictionary<(Type, string), MemberInfo?> _declared = [];

    /// <summary>Whether the member's type is nullable.</summary>
    public static bool MayBeEmpty(StoredMember member) => _mayBeEmpty.GetOrAdd((member.Owner.Type, member.Name),
        static key => Find(key.Item1, key.Item2) switch
    {
        FieldInfo field => new NullabilityInfoContext().Create(field).WriteState == NullabilityState.Nullable,
        PropertyInfo property => new NullabilityInfoContext().Create(property).WriteState == NullabilityState.Nullable,
        _ => true,
    });

    public static T? GetAttribute<T>(StoredMember member) where T : Attribute =>
        Find(member.Owner.Type, member.Name)?.GetCustomAttribute<T>();

    /// <summary>The field or property in the class that declares it.</summary>
    public static MemberInfo? Find(Type type, string name) => _declared.GetOrAdd((type, name), static key => Search(key.Item1, key.Item2));

    /// <summary>
    /// A member with a StoredNameAttribute is found by that name and not by its name in C#. The
    /// most derived class is searched first, so its member wins over one of the same name in a
    /// base.
    /// </summary>
    static MemberInfo? Search(Type type, string name)
    {
        for (var at = type; at is not null; at = at.BaseType)
            foreach (var member in at.GetMembers(Own))
                if (member.IsDefined(typeof(StoredAttribute), false)
                    && (member.GetCustomAttribute<StoredNameAttribute>()?.Name ?? member.Name) == name)
                {
                    return member;
                }
        // MayBeEmpty takes a member that isn't found as one that may be empty.
        return null;
    }
}
