using Kelvarin.Data;

namespace Kelvarin.Content;

/// <summary>The template or scene to preview, compiled from the sources as they are now.</summary>
sealed class PreviewSource
{
    readonly PreviewOptions _options;
    readonly Workspace _workspace;
    readonly TreeAsset? _asset;
    byte[]? _map;

    public PreviewSource(PreviewOptions options)
    {
        _options = options;
        _workspace = new Workspace(new ContentFolder(options.Content));
        var trees = _workspace.Assets.All.OfType<TreeAsset>().ToList();
        _asset = trees.Find(tree => tree.Name.Equals(options.Name, StringComparison.OrdinalIgnoreCase));
        if (_asset is null)
        {
            string hint = Spelling.Suggest(options.Name, trees.Select(tree => tree.Name));
            Console.Error.WriteLine($"There is no template or scene \"{options.Name}\".{hint}");
            return;
        }
        _workspace.Problems.Try(_asset.Location, () =>
        {
            _map = _asset.CompilePreview();
            _asset.Compile();
        });
    }

    public bool CanShow => _map is not null;

    /// <summary>The stage stays empty when nothing can be shown. Dispose the previous one first: a thread has one world.</summary>
    public PreviewStage NewStage(TimeProvider? time = null)
    {
        var stage = new PreviewStage(_options, time);
        if (_map is { } map) _workspace.Problems.Try(_asset!.Location, () => stage.Open(_workspace, _asset, map));
        return stage;
    }

    /// <summary>Prints all mistakes; returns true when there are none.</summary>
    public bool Report()
    {
        foreach (var problem in _workspace.Problems.All) Console.Error.WriteLine(problem);
        return CanShow && _workspace.Problems.IsEmpty;
    }
}
