/*
 * Builds the asset afresh under a temporary canvas, instead of using the root it is given, and
 * measures its labels and touch targets. The objects are built, switched on and given a frame
 * before their sizes are read, and the canvas is destroyed at the end. Findings go to the place
 * that PlaceOf chooses, and a flag on a node turns its check off.
 */
using Kelvarin.Engine;

namespace Kelvarin.Content;

/// <summary>Lays the tree out as the game will, with its sample texts, and measures it.</summary>
sealed class LayoutChecks : ITreeCheck
{
    /// <summary>The minimum size of a touch target.</summary>
    const float LeastTapped = 80;

    /// <summary>Larger than any rounding error.</summary>
    const float Tolerance = 1.5f;

    public void Check(Workspace workspace, TreeAsset asset, Node root)
    {
        var canvas = new SceneObject("canvas", active: false);
        // A scene has its own canvas.
        if (asset is TemplateAsset) canvas.Add<Canvas>();
        var shown = asset.Open();
        new TreeBuilder(workspace, onlyLooks: true).Build(shown, canvas);
        // Nodes that the content leaves inactive are switched on as well, so their texts and
        // controls are measured too.
        foreach (var node in shown.All()) node.Instance!.IsActive = true;
        canvas.IsActive = true;
        World.Current.NextFrame();
        foreach (var node in shown.All())
        {
            if (node.Instance!.Get<Label>() is { } label && !node.HasFlag("overflows") && Overflow(label) is { } fault)
                workspace.Problems.Add(
                    PlaceOf(node, asset), $"the text \"{Shorten(label.Text)}\" {fault}, shorten it, or write overflows=\"yes\"");
            // Both sides must reach the limit: 79 x 200 is reported, 80 x 80 is not.
            if (node.Instance!.Get<Selectable>() is { Interactable: true } && !node.HasFlag("untapped")
                && node.Instance.Rect!.Size is var size && (size.X < LeastTapped || size.Y < LeastTapped))
                workspace.Problems.Add(
                    PlaceOf(node, asset),
                    $"{node.Name} is {size.X:0} x {size.Y:0}, too small for a finger: make it at least 88 x 88, or write untapped=\"yes\"");
        }
        canvas.Destroy();
    }

    /// <summary>A problem inside a part is reported where the template uses the part.</summary>
    static SourceLocation PlaceOf(Node node, TreeAsset asset)
    {
        // Climbs from the node to its ancestors and takes the first location in the asset's own
        // file.
        for (var at = node; at is not null; at = at.Parent)
            if (at.Location.File == asset.Location.File) return at.Location;
        return node.Location;
    }

    static string? Overflow(Label label)
    {
        if (label.Text.Length == 0 || label.ResizeTextForBestFit) return null;
        var area = label.RectTransform.Rect;
        var layout = label.Layout;
        // Width counts only where lines may run past the box. In a box 100 wide, a preferred width
        // of 101.5 still passes and 102 is reported.
        if (label.HorizontalOverflow == TextOverflow.Overflow && layout.PreferredWidth > area.Width + Tolerance)
            return $"needs a width of {layout.PreferredWidth:0} and has {area.Width:0}: widen its box";
        // The height is asked for at the box's real width, since wrapping depends on it.
        float height = layout.PreferredHeight(area.Width);
        return height > area.Height + Tolerance
            ? $"needs a height of {height:0} at this width and has {area.Height:0}: enlarge its box"
            : null;
    }

    static string Shorten(string text) => text.Length <= 12 ? text : text[..12] + "…";
}
