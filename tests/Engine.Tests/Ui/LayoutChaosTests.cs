/*
 * Builds random trees of layout components, changes them at random and compares two ways of laying
 * them out. Grow makes a tree, Change alters one thing in it and says what it did, and Places
 * writes down where the active rects lie. After some changes the test notes the places that the
 * normal update gives, then invalidates each rect and expects the same places again. All choices
 * come from one seeded generator, so an added, removed or reordered call to it changes the rest of
 * the run.
 */
using Kelvarin.Tests;

namespace Kelvarin.Engine.Tests;

/// <summary>Groups, fitters, texts and elements in any combination change in any order.</summary>
public sealed class LayoutChaosTests : UiWorld
{
    readonly Random _random = new(Soak.Seed);

    int Some(int count) => _random.Next(count);
    bool OneIn(int count) => Some(count) == 0;

    [Fact, Trait("soak", "layout")]
    public void Laying_out_what_has_changed_gives_the_same_as_laying_out_everything()
    {
        for (int round = Soak.Count(300, 30_000); round > 0; round--)
        {
            var root = Add<Image>("root", Root, new(0, 0, 800, 800)).Object;
            if (OneIn(2)) root.Add<VerticalLayoutGroup>();
            Grow(root, Some(3));
            Frames();
            for (int step = 0; step < 8; step++)
            {
                // Collects what the one to three changes did; it stands on both sides of the
                // assertion, so that a failure shows the steps that led to it.
                string done = "";
                for (int i = Some(3); i >= 0; i--) done += Change(root) + ", ";
                Frames();
                string changed = Places(root);
                // Invalidating the inactive rects too makes the second pass depend on nothing that
                // was kept from the first.
                foreach (var rect in root.GetAllInChildren<RectTransform>()) rect.InvalidateLayout();
                Frames();
                Assert.Equal((done, Places(root)), (done, changed));
            }
            root.Destroy();
        }
    }

    static string Places(SceneObject root) =>
        string.Join("\n", root.GetAllInChildren<RectTransform>(onlyActive: true).Select(rect =>
            $"{rect.Object.Path} {rect.LocalPosition:0.0} {rect.Size:0.0}"));

    /// <summary>
    /// Adds one thing and, for each further level, one to four children to it; two levels make at
    /// most 1 + 4 + 16 = 21 things.
    /// </summary>
    void Grow(SceneObject parent, int levels)
    {
        // One in six starts inactive and takes part only once Change switches it on.
        var made = new SceneObject($"{parent.ChildCount}", parent, active: !OneIn(6));
        var rect = made.Add<RectTransform>();
        // Only a group's children have a size of their own in both directions.
        if (OneIn(4) && parent.Get<LayoutGroup>() is null) (rect.AnchorMin, rect.AnchorMax) = (new(0, 0), new(1, Some(2)));
        rect.Size = new(Some(300), Some(300));
        switch (Some(6))
        {
            case 0 or 1: Tune(made.Add<HorizontalLayoutGroup>()); break;
            case 2 or 3: Tune(made.Add<VerticalLayoutGroup>()); break;
            case 4: made.Add<GridLayoutGroup>().Constraint = (GridConstraint)Some(3); break;
            default: Write(made.Add<Label>()); break;
        }
        if (OneIn(4))
        {
            (made.Add<ContentSizeFitter>().HorizontalFit, made.Get<ContentSizeFitter>()!.VerticalFit) =
                ((FitMode)Some(3), (FitMode)Some(3));
        }
        // The flexible width becomes -1, 0 or 1, where -1 makes no claim.
        if (OneIn(4)) (made.Add<LayoutElement>().PreferredWidth, made.Get<LayoutElement>()!.FlexibleWidth) = (Some(200), Some(3) - 1);
        if (levels > 0) for (int i = Some(4); i >= 0; i--) Grow(made, levels - 1);
    }

    void Tune(LineLayoutGroup group)
    {
        (group.Spacing, group.Padding, group.ChildAlignment) = (Some(20), new(Some(20), Some(20), Some(20), Some(20)), (Alignment)Some(9));
        (group.ChildControlWidth, group.ChildControlHeight) = (!OneIn(4), !OneIn(4));
        (group.ChildForceExpandWidth, group.ChildForceExpandHeight) = (OneIn(3), OneIn(3));
    }

    void Write(Label label) => (label.Text, label.FontSize) = (new string('字', Some(30)), 20);

    /// <summary>
    /// Changes one random thing and describes it; if the case drawn doesn't suit the thing, nothing
    /// happens and the text is empty.
    /// </summary>
    string Change(SceneObject root)
    {
        var all = root.GetAllInChildren<RectTransform>();
        var rect = all[Some(all.Count)];
        var (thing, parts) = (rect.Object, rect.Object.Components);
        switch (Some(8))
        {
            case 0: thing.IsActive = !thing.IsActive; return $"{thing.Path} is switched";
            case 1: rect.Size = new(Some(400), Some(400)); return $"{thing.Path} has another size";
            // A Transform is left alone, as the other cases need the rect.
            case 2 when parts[Some(parts.Count)] is { } part and not Transform:
                part.IsEnabled = !part.IsEnabled;
                return $"{part} is switched";
            case 3 when thing.Get<Label>() is { } label: Write(label); return $"{thing.Path} says something else";
            case 4 when thing.Get<LineLayoutGroup>() is { } group: Tune(group); return $"{thing.Path} arranges otherwise";
            case 5 when thing.Get<LayoutElement>() is { } element:
                element.IgnoreLayout = !element.IgnoreLayout;
                return $"{thing.Path} leaves or comes";
            // The root stays where it is, and a thing can't move below itself, as the tree would
            // then form a loop.
            case 6 when all[Some(all.Count)].Object is var to && thing != root && !to.IsDescendantOf(thing):
                // Stretched anchors are only for things outside a group, so a moved one gets fixed
                // anchors. Its size is read first and set last because the anchors influence it.
                var size = rect.Size;
                (rect.AnchorMin, rect.AnchorMax, rect.Size) = (new(0.5f), new(0.5f), size);
                string from = thing.Path;
                thing.SetParent(to);
                return $"{from} moves to {to.Path}";
            case 7 when thing != root && OneIn(2): thing.Destroy(); return $"{thing} is gone";
            // Keeps the tree from growing without end: below 60 rects one growth adds two to five,
            // so there are at most 64.
            case 7 when all.Count < 60: Grow(thing, 1); return $"{thing.Path} has one more";
            default: return "";
        }
    }
}
