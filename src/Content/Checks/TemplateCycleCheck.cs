/*
 * Searches depth first through the templates that an asset references for a way back to the asset
 * itself. Leads keeps the current path in a list, which Check then joins into the message.
 */
namespace Kelvarin.Content;

/// <summary>Reports a template that references itself, directly or indirectly, since it could never be loaded.</summary>
sealed class TemplateCycleCheck : ITreeCheck
{
    public void Check(Workspace workspace, TreeAsset asset, Node root)
    {
        if (asset is not TemplateAsset) return;
        var way = new List<string>();
        if (Leads(workspace, asset, asset, way, []))
            workspace.Problems.Add(
                root.Location, $"{asset.Name} refers to itself through {string.Join(" and ", way)}: remove one of these references");
    }

    static bool Leads(Workspace workspace, TreeAsset from, TreeAsset to, List<string> way, HashSet<string> seen)
    {
        foreach (string name in from.Templates)
        {
            if (workspace.Assets.Find(Asset.KeyOf(TemplateAsset.Prefix, name)) is not TemplateAsset next) continue;
            way.Add(name);
            // The target is compared before the seen test. Seen stops a second visit, so loops
            // that bypass the target end too.
            if (next == to || seen.Add(next.Key) && Leads(workspace, next, to, way, seen)) return true;
            // Only dead ends are removed, so on success the list holds the whole path.
            way.RemoveAt(way.Count - 1);
        }
        return false;
    }
}
