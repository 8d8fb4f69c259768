/*
 * Follows the index paths that ChildAttribute declares and reports those that don't lead to the
 * wanted component. Check begins at two kinds of places: the component's own object, with the
 * attributes on its class, and an object in this tree that a member names, with the attributes on
 * that member. Look picks the first failing path, and Fault walks it.
 */
using System.Reflection;
using Kelvarin.Data;
using Kelvarin.Engine;

namespace Kelvarin.Content;

/// <summary>Checks that the children which code finds by index exist.</summary>
sealed class ChildChecks : ITreeCheck
{
    public void Check(Workspace workspace, TreeAsset asset, Node root)
    {
        foreach (var component in root.All().SelectMany(node => node.Components))
        {
            if (component.Instance is not { } made) continue;
            Look(made.Object, made.GetType());
            foreach (var member in StoredType.Of(made).Members)
            {
                if (!member.Type.IsAssignableTo(typeof(Destroyable)) || MemberRules.Find(made.GetType(), member.Name) is not { } declared)
                    continue;
                object? named = member.Get(made);
                // A member may hold an object or a component, which stands for its object. Null
                // and objects outside the tree are skipped.
                if ((named as SceneObject ?? (named as Component)?.Object) is { } from && from.IsDescendantOf(root.Instance!))
                    Look(from, declared);
            }

            // One misplaced child shifts all later ones, so only the first is reported.
            void Look(SceneObject from, MemberInfo declared)
            {
                if (declared.GetCustomAttributes<ChildAttribute>()
                    .Select(child => Fault(from, child))
                    .FirstOrDefault(fault => fault is not null) is { } first)
                    workspace.Problems.Add(component.Location, $"{component.Type} finds {first}");
            }
        }
    }

    static string? Fault(SceneObject at, ChildAttribute wanted)
    {
        string what = wanted.Component == typeof(Transform) ? "an object" : $"its {wanted.Component.Name}";
        // With the path 1, 0 the walk goes to the second child, then to that one's first child. If
        // the start has only one child, it stops at index 1.
        foreach (int index in wanted.Path)
        {
            if (index >= at.ChildCount)
                return $"{what} through child {index} of {at.Name}, which has only {at.ChildCount}: add it (indices start at 0)";
            at = at.Child(index);
        }
        return at.Components.Any(wanted.Component.IsInstanceOfType) ? null
            : $"{what} as child {wanted.Path[^1]} of {at.Parent!.Name}, but found {at.Name}: put it there (indices start at 0)";
    }
}
