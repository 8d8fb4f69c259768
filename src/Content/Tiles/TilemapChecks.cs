/*
 * Goes through the Tilemap components of a tree and records mistakes in their legends and rows.
 * Faults are added to Problems rather than thrown, so one bad tile or row doesn't hide the next.
 * The built map supplies the values, and the component's source blocks supply the lines to report.
 */
using Kelvarin.Engine;

namespace Kelvarin.Content;

/// <summary>Checks the rows of tile maps against their legends, line by line.</summary>
sealed class TilemapChecks : ITreeCheck
{
    public void Check(Workspace workspace, TreeAsset asset, Node root)
    {
        foreach (var component in root.All().SelectMany(node => node.Components))
        {
            if (component.Instance is not Tilemap map) continue;
            CheckLegend(workspace.Problems, map, component);
            CheckRows(workspace.Problems, map, component);
        }
    }

    static void CheckLegend(Problems problems, Tilemap map, ComponentNode source)
    {
        // Entries and tiles are paired by position, so both must be in the same order. Without an
        // entry the component's own line is reported.
        var entries = source.Blocks.Find(block => block.Name == nameof(Tilemap.Legend))?.Children ?? [];
        foreach (var (index, tile) in map.Legend.Index())
        {
            var location = entries.ElementAtOrDefault(index)?.Location ?? source.Location;
            if (tile.Letter is not [var letter] || char.IsWhiteSpace(letter))
                problems.Add(location, "a tile needs one character as its Letter");
            else if (map.FindTile(letter) != tile)
                problems.Add(location, $"the legend has \"{letter}\" twice: give this tile another letter");
            // Separate from the letter checks, so one tile can get two messages.
            if (tile is { ColliderType: TileCollider.Sprite, Sprite: null, Frames: [] })
                problems.Add(location, "a tile without a sprite can't collide by it: write ColliderType=\"Grid\"");
        }
    }

    /// <summary>The first row is taken to stand on the line after &lt;Rows&gt;.</summary>
    static void CheckRows(Problems problems, Tilemap map, ComponentNode source)
    {
        var block = source.Blocks.Find(block => block.Name == nameof(Tilemap.Rows));
        string[] rows = [.. Tilemap.SplitRows(map.Rows)];
        foreach (var (index, row) in rows.Index())
        {
            var location = block is null ? source.Location : block.Location with { Line = block.Location.Line + 1 + index };
            // The first row sets the width, and empty rows are exempt.
            if (row != "" && row.Length != rows[0].Length)
                problems.Add(
                    location, $"this row has {row.Length} cells and the first has {rows[0].Length}: fill up with \"{Tilemap.Empty}\"");
            // Distinct limits this to one message per letter and row.
            foreach (char letter in row.Distinct().Where(letter => letter != Tilemap.Empty && map.FindTile(letter) is null))
                problems.Add(
                    location, $"the legend has no \"{letter}\": it has {string.Join(' ', map.Legend.Select(tile => tile.Letter))}");
        }
    }
}
