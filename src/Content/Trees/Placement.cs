/*
 * Applies the placement attributes of a node to its scene object. Apply sets the transform first
 * and then takes one of two ways: PlaceFreely computes anchors, size and position, and Wish fills
 * a LayoutElement for the parent's row or column. Both start from the width and height that Sizes
 * returns as text, where null means not written. Unreadable values abort the node with a
 * ContentException at the attribute's location.
 */
using System.Globalization;
using System.Numerics;
using Kelvarin.Engine;

namespace Kelvarin.Content;

/// <summary>Converts at, size, margin and offset to anchors, or to layout preferences when the parent arranges its children.</summary>
readonly struct Placement(Node node, ValueReader values)
{
    /// <summary>As large as the parent, less the margins.</summary>
    const string Fill = "*";

    /// <summary>As large as its content, also when that changes.</summary>
    const string Auto = "auto";

    /// <summary>
    /// The instance, its components and its parent's layout group must exist before this call,
    /// because the defaults depend on them.
    /// </summary>
    public void Apply()
    {
        var made = node.Instance!;
        if (node["scale"] is not null) made.Transform.LocalScale = Vector("scale");
        if (node["rotation"] is { } angles)
            made.Transform.LocalRotation = (Quaternion)values.Read(typeof(Quaternion), angles, Location("rotation"))!;
        if (node["position"] is not null) made.Transform.LocalPosition = Vector("position");
        // An object without a rectangle is finished here.
        if (made.Rect is not { } rect) return;

        if (node["pivot"] is { } pivot) rect.Pivot = (Vector2)values.Read(typeof(Vector2), pivot, Location("pivot"))!;
        // The flag "free" takes a child out of its parent's layout; without a layout group each
        // child is free.
        bool isFree = made.Parent?.Get<LayoutGroup>() is null || node.HasFlag("free");
        var (width, height) = Sizes();
        if (isFree)
        {
            if (made.Parent?.Get<LayoutGroup>() is not null) made.Require<LayoutElement>().IgnoreLayout = true;
            PlaceFreely(rect, width, height);
            return;
        }
        // A part may give a position for use outside a layout.
        foreach (string attribute in (ReadOnlySpan<string>)["at", "margin", "offset"])
            if (node[attribute] is not null && Location(attribute).File == node.Location.File)
                throw new ContentException(
                    Location(attribute), $"<{node.Parent!.Kind}> lays out its children: remove {attribute}, or write free=\"yes\"");
        // A child of a grid gets no preferences; they are set for rows and columns.
        if (made.Parent!.Get<GridLayoutGroup>() is null) Wish(made, width, height);
    }

    /// <summary>
    /// Call this just for attributes that are written, since the lookup has no fallback.
    /// </summary>
    SourceLocation Location(string attribute) => node.Common[attribute].Location;

    Vector3 Vector(string attribute) => (Vector3)values.Read(typeof(Vector3), node[attribute]!, Location(attribute))!;

    (string? Width, string? Height) Sizes()
    {
        // width and height take precedence over size: size="100 50" with width="*" gives "*" and
        // 50. A single word in size counts for both.
        string? width = node["width"], height = node["height"];
        if (node["size"] is { } size)
        {
            string[] words = size.Split(' ', StringSplitOptions.RemoveEmptyEntries);
            if (words.Length is 0 or > 2) throw new ContentException(Location("size"), $"size=\"{size}\": write width and height");
            (width, height) = (width ?? words[0], height ?? words[^1]);
        }
        return (width, height);
    }

    void PlaceFreely(RectTransform rect, string? width, string? height)
    {
        var made = node.Instance!;
        var margin = node["margin"] is { } m ? Insets.Read(m, Location("margin")) : default;
        var offset = node["offset"] is { } o ? (Vector2)values.Read(typeof(Vector2), o, Location("offset"))! : default;
        var at = node["at"] is { } word ? Corner(word) : new Vector2(0.5f);

        // Without a size a text is as large as its letters and a picture as its drawing; all else fills its parent.
        var image = made.Get<Image>();
        string natural = made.Get<Label>() is not null ? Auto : Fill;
        if (width is null && height is null && image is { Sprite: { } sprite, Type: ImageType.Simple or ImageType.Filled })
            (width, height) = (sprite.NaturalSize.X.ToString(CultureInfo.InvariantCulture),
                sprite.NaturalSize.Y.ToString(CultureInfo.InvariantCulture));
        (width, height) = (width ?? natural, height ?? natural);

        // An auto-sized object grows away from the edge that it is anchored to.
        if (node["pivot"] is null) rect.Pivot = new(width == Auto ? at.X : 0.5f, height == Auto ? at.Y : 0.5f);
        // The fitter acts along the automatic axes; the other one keeps its computed size.
        if (width == Auto || height == Auto)
        {
            var fitter = made.Require<ContentSizeFitter>();
            if (width == Auto) fitter.HorizontalFit = FitMode.PreferredSize;
            if (height == Auto) fitter.VerticalFit = FitMode.PreferredSize;
        }
        // Along needs the final pivot, so this must follow the pivot's default above.
        var (minX, maxX, sizeX, placeX) = Along(width, "width", at.X, margin.Left, margin.Right, rect.Pivot.X);
        // Y points up, so the bottom margin is the low one.
        var (minY, maxY, sizeY, placeY) = Along(height, "height", at.Y, margin.Bottom, margin.Top, rect.Pivot.Y);
        (rect.AnchorMin, rect.AnchorMax, rect.SizeDelta) = (new(minX, minY), new(maxX, maxY), new(sizeX, sizeY));
        // The offset comes last and moves the object without changing its size.
        rect.AnchoredPosition = new Vector2(placeX, placeY) + offset;
    }

    (float Min, float Max, float Size, float Place) Along(string length, string name, float at, float low, float high, float pivot)
    {
        // The anchors span the parent, so the size is a difference to the parent's. Margins 10 and
        // 30 with pivot 0.5 give size -40 and place -10.
        if (length == Fill) return (0, 1, -low - high, low * (1 - pivot) - high * pivot);
        // An automatic size starts at 0, because the fitter supplies it.
        float size = length == Auto ? 0 : Number(length, name);
        // The low edge relative to the anchor. For size 100 at 1 with a high margin of 10 it is
        // -110; pivot 0.5 then gives place -60, which leaves 10 free at the high side. In the
        // middle, the margins shift the object by half their difference.
        float edge = at * -size + (at < 0.5f ? low : at > 0.5f ? -high : (low - high) / 2);
        return (at, at, size, edge + pivot * size);
    }

    /// <summary>
    /// Zero is allowed, while NaN and infinity fail the range test. The error points to size if the
    /// attribute itself isn't written.
    /// </summary>
    float Number(
        string text,
        string name) => float.TryParse(text, CultureInfo.InvariantCulture, out float number) && number is >= 0 and < float.PositiveInfinity
        ? number
        : throw new ContentException(node.Common.TryGetValue(name, out var own) ? own.Location : Location("size"),
            $"\"{text}\" is not a valid {name}: write a number from 0 up, * (stretch) or auto (fit the content)");

    /// <summary>"top left", "bottom", "center", or two shares from 0 to 1.</summary>
    Vector2 Corner(string words)
    {
        // An axis that no word names stays in the middle, so "top" means top center.
        var corner = new Vector2(0.5f);
        foreach (string word in words.Split(' ', '-'))
        {
            switch (word)
            {
                case "left": corner.X = 0; break;
                case "right": corner.X = 1; break;
                case "top": corner.Y = 1; break;
                case "bottom": corner.Y = 0; break;
                case "center" or "middle" or "": break;
                default:
                    // A word that doesn't start with a letter makes the whole text a vector, as in
                    // "0.2 0.8". Empty words were handled above, so word[0] exists.
                    return char.IsAsciiLetter(word[0])
                        ? throw new ContentException(Location("at"), $"at=\"{words}\": \"{word}\" is not an edge: write top, bottom, "
                            + "left or right, two of them for a corner, or two fractions from 0 to 1")
                        : (Vector2)values.Read(typeof(Vector2), words, Location("at"))!;
            }
        }
        return corner;
    }

    /// <summary>
    /// Sets layout preferences in a row or column: numbers are fixed, * takes the remaining space, and an object without a size stretches
    /// across.
    /// </summary>
    void Wish(SceneObject made, string? width, string? height)
    {
        // A parent that isn't a row is treated as a column.
        bool isRow = made.Parent!.Get<HorizontalLayoutGroup>() is not null;
        bool hasContent = made.Get<Label>() is not null || made.Get<LayoutGroup>() is not null
            || made.Get<Image>() is { Sprite: not null, Type: ImageType.Simple or ImageType.Filled };
        // grow replaces the size along the parent's direction: in a row, width="100" with grow="2"
        // stretches with share 2.
        if (node["grow"] is not null) (width, height) = isRow ? (Fill, height) : (width, Fill);
        // Texts and simple pictures keep their own size across the parent's direction; other
        // objects stretch there unless a size is written.
        if (made.Get<Label>() is null && made.Get<Image>() is not { Sprite: not null, Type: ImageType.Simple })
        {
            if (isRow) height ??= Fill;
            else width ??= Fill;
        }
        // Without content there is no size to fall back on, so the object stretches both ways.
        if (!hasContent) (width, height) = (width ?? Fill, height ?? Fill);
        // With nothing to set, no LayoutElement is added.
        if (width is null or Auto && height is null or Auto) return;

        var element = made.Require<LayoutElement>();
        float share = node["grow"] is { } grow ? Number(grow, "grow") : 1;
        // The share from grow counts along the row or column; across it the share is 1. A number
        // sets both minimum and preferred size, so a panel with height="40" in a column asks for
        // no less than 40.
        if (width == Fill) element.FlexibleWidth = isRow ? share : 1;
        else if (width is not (null or Auto)) element.MinWidth = element.PreferredWidth = Number(width, "width");
        if (height == Fill) element.FlexibleHeight = isRow ? 1 : share;
        else if (height is not (null or Auto)) element.MinHeight = element.PreferredHeight = Number(height, "height");
    }
}
