using Kelvarin.Game;

namespace Kelvarin.Content;

/// <summary>A dialogue graph, from one file below "content/dialogues".</summary>
sealed class DialogueAsset(Workspace workspace, DialogueInputs inputs, string file)
    : Asset("bin", Path.GetFileNameWithoutExtension(file), new(file, 0))
{
    readonly Lazy<DialogueSource> _source = new(() => new(file, workspace.Content.ReadText(file)));

    /// <exception cref="ContentException">The file can't be parsed.</exception>
    public DialogueSource Source => _source.Value;

    public override string CacheKey => base.CacheKey + workspace.NamesKey + inputs.Stamp;

    public override byte[] Compile()
    {
        var reader = new DialogueReader(workspace, Source, inputs.Voices);
        var graph = new DialogueGraph(workspace, inputs, Name, Source, [.. Source.Nodes.Select(reader.Read)]);
        // A node that was read only in part would add misleading messages about paths.
        if (!workspace.Problems.All.Any(problem => problem.Location.File == file)) graph.Validate(reader.OpenEnds);
        return DatabaseHelper.Serialize(graph.ToTree());
    }
}

/// <summary>Finds the dialogue graphs, and a clip and a text for each different line that is spoken in them.</summary>
sealed class DialogueKind : IAssetKind
{
    public const string Folder = "dialogues";

    public IEnumerable<Asset> Find(Workspace workspace)
    {
        var inputs = new DialogueInputs(workspace);
        var graphs = workspace.Content.Files(Folder, "*.xml").Select(file => new DialogueAsset(workspace, inputs, file)).ToList();
        var assets = new List<Asset>(graphs);
        foreach (var node in graphs.SelectMany(SpokenNodes).DistinctBy(node => node.ClipName))
        {
            if (!inputs.Voices.TryGetValue(node.Voice!, out var voice)) continue;
            assets.Add(new VoiceAsset(node.ClipName, voice, node.Text, node.Location));
            assets.Add(new VoiceTextAsset(node.ClipName, node.Text, node.Location));
        }
        return assets;
    }

    static IEnumerable<NodeSource> SpokenNodes(DialogueAsset graph)
    {
        try
        {
            return graph.Source.Nodes.Where(node => node.Voice is not null);
        }
        catch (ContentException)
        {
            // It is reported when the graph is compiled. Reporting it here would hide the mistakes in all other files.
            return [];
        }
    }
}
