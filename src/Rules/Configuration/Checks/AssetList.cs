using System.Reflection;

namespace Kelvarin.Rules;

/// <summary>An asset that the tables name, and the first place that does.</summary>
public sealed record NamedAsset(string Key, string Kind, string Name, string Purpose, object Row, MemberInfo Member)
{
    /// <summary>All of them in alphabetical order: the list of what is to be drawn, played and written.</summary>
    public static IReadOnlyList<NamedAsset> In(ITables tables)
    {
        SortedDictionary<string, NamedAsset> assets = new(StringComparer.Ordinal);
        foreach (object table in tables.All)
        {
            foreach (var member in TableVisitor.Members(table))
            {
                if (member.GetAttribute<AssetNameAttribute>() is not { } mark) continue;
                foreach (string name in member.Texts)
                {
                    if (string.IsNullOrWhiteSpace(name)) continue;
                    string key = $"{mark.Prefix}.{name}".ToLowerInvariant();
                    assets.TryAdd(key, new(key, mark.Kind, name, Describe(table, member), member.Row, member.Info));
                }
            }
        }
        return [.. assets.Values];
    }

    /// <summary>"AppCfgs: Icon of 地图" says more than the member alone.</summary>
    static string Describe(object table, TableMember member)
    {
        string? title = member.Owner == table ? null : member.Owner.GetType().GetField("Name")?.GetValue(member.Owner) as string;
        return $"{table.GetType().Name}: {member.Name}" + (string.IsNullOrEmpty(title) ? "" : $" of {title}");
    }
}
