/*
 * Asks each component instance that implements IContentValidator for its faults and records them
 * at the component's location, with its type in front.
 */
using Kelvarin.Engine;

namespace Kelvarin.Content;

/// <summary>Runs the components' own validation.</summary>
sealed class ComponentChecks : ITreeCheck
{
    public void Check(Workspace workspace, TreeAsset asset, Node root)
    {
        foreach (var node in root.All())
            foreach (var component in node.Components)
                if (component.Instance is IContentValidator asked)
                    foreach (string fault in asked.Validate()) workspace.Problems.Add(component.Location, $"{component.Type}: {fault}");
    }
}
