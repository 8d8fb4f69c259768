using System.Reflection;
using System.Reflection.Metadata;
using System.Reflection.PortableExecutable;

namespace Kelvarin.Content;

/// <summary>What the game's code reads from the tables. Asset names in unread members belong to features that are not built yet.</summary>
static class TableUsage
{
    static readonly Lazy<HashSet<(string Type, string Member)>> _members = new(() =>
    {
        using var file = new PEReader(File.OpenRead(typeof(Game.DatabaseHelper).Assembly.Location));
        var code = file.GetMetadataReader();
        return
        [
            .. from handle in code.MemberReferences
                let member = code.GetMemberReference(handle)
                where member.Parent.Kind == HandleKind.TypeReference
                select (code.GetString(code.GetTypeReference((TypeReferenceHandle)member.Parent).Name), code.GetString(member.Name)),
        ];
    });

    public static bool Reads(MemberInfo member) => _members.Value.Contains((member.DeclaringType!.Name, member.Name))
        || _members.Value.Contains((member.DeclaringType.Name, $"get_{member.Name}"));
}
