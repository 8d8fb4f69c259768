using System.Text.RegularExpressions;

namespace Kelvarin.Content;

/// <summary>What all graphs of one build are compiled and checked against.</summary>
sealed partial class DialogueInputs
{
    readonly Lazy<HashSet<string>> _focusMarkers;
    readonly Lazy<string> _stamp;

    public DialogueInputs(Workspace workspace)
    {
        var content = workspace.Content;
        Voices = workspace.Problems.Try(() => Voice.ReadAll(workspace)) ?? [];
        _focusMarkers = new(() => FindFocusMarkers(content));
        _stamp = new(() =>
        {
            // A table may have several files, such as "StringCfg.Duel.json".
            var tables = content.Files(TableKind.Folder, "*.json")
                .Where(file => DialogueFamilies.Tables.Contains(Path.GetFileName(file).Split('.')[0]));
            string[] files = [Palette.File, .. tables, .. content.Files(DialogueKind.Folder, "*.xml")];
            return content.Hash(files, [.. FocusMarkers.Order(StringComparer.Ordinal)]);
        });
    }

    /// <summary>By the speaker's name.</summary>
    public Dictionary<string, Voice> Voices { get; }

    public IReadOnlySet<string> FocusMarkers => _focusMarkers.Value;

    /// <summary>Changes with anything that a family's checks can look at.</summary>
    public string Stamp => _stamp.Value;

    /// <summary>Searches the text of the sources, because expanding every template would slow down each build.</summary>
    static HashSet<string> FindFocusMarkers(ContentFolder content) =>
    [
        .. from folder in (string[])["templates", "scenes", "parts"]
           from file in content.Files(folder, "*.xml")
           from match in FocusMarker().Matches(content.ReadText(file))
           select match.Groups[1].Value,
    ];

    [GeneratedRegex("""_focusName=["']([^"']+)["']""")]
    private static partial Regex FocusMarker();
}
