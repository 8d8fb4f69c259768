using Kelvarin.Data;
using Kelvarin.Engine;
using Kelvarin.Platform;
using SDL;

namespace Kelvarin.Content;

/// <summary>Shows one template or scene without the game around it, anew whenever a source is saved.</summary>
sealed class PreviewWindow(PreviewOptions options)
{
    GameWindow _window = null!;
    World _world = null!;
    WindowInput? _input;
    volatile bool _isStale = true;

    public int Run()
    {
        if (options.Shot is not null) SDL3.SDL_SetHint(SDL3.SDL_HINT_VIDEO_DRIVER, "offscreen"u8);
        using var window = _window = options.Shot is null
            ? new GameWindow()
            : new GameWindow(options.Width, options.Width * Screen.Height / Screen.Width);
        bool isShown = true;
        if (options.Shot is { } file)
        {
            isShown = Show();
            // Controls fade into their state, and lists ask for their rows in the first frames.
            for (int i = 0; i < 20; i++) window.Step(Frame);
            window.Capture(picture => picture.Save(file));
            window.Step(Frame);
        }
        else
        {
            using var watcher = new FileSystemWatcher(options.Content) { IncludeSubdirectories = true, EnableRaisingEvents = true };
            watcher.Changed += (_, _) => _isStale = true;
            watcher.Created += (_, _) => _isStale = true;
            watcher.Renamed += (_, _) => _isStale = true;
            watcher.Deleted += (_, _) => _isStale = true;
            window.Run(Frame);
        }
        _input?.Dispose();
        _world.Dispose();
        return isShown ? 0 : 1;
    }

    void Frame(DrawQueue queue)
    {
        try
        {
            if (_isStale) Show();
        }
        catch (IOException) when (_world is not null)
        {
            // An editor was just putting a file in its place, which is reported next.
        }
        _world.NextFrame();
        _world.Draw(queue);
    }

    /// <summary>Builds everything anew. What can't be built leaves the last picture standing. False when anything is wrong.</summary>
    bool Show()
    {
        _isStale = false;
        var workspace = new Workspace(new ContentFolder(options.Content));
        var (before, oldInput) = (_world, _input);
        byte[]? map = null;
        var asset = workspace.Assets.All.OfType<TreeAsset>().FirstOrDefault(tree =>
            tree.Name.Equals(options.Name, StringComparison.OrdinalIgnoreCase));
        if (asset is not null)
        {
            workspace.Problems.Try(asset.Location, () =>
            {
                map = asset.CompilePreview();
                asset.Compile();
            });
        }
        else
        {
            var names = workspace.Assets.All.OfType<TreeAsset>().Select(tree => tree.Name);
            Console.Error.WriteLine($"There is no template or scene \"{options.Name}\".{Spelling.Suggest(options.Name, names)}");
        }
        if (map is not null || before is null)
        {
            oldInput?.Dispose();
            before?.Dispose();
            _world = new World();
            _input = options.Shot is null ? new WindowInput(_window, _world.Input) : null;
            if (map is not null) workspace.Problems.Try(asset!.Location, () => Open(workspace, asset, map));
        }
        foreach (var problem in workspace.Problems.All) Console.Error.WriteLine(problem);
        return map is not null && workspace.Problems.IsEmpty;
    }

    void Open(Workspace workspace, TreeAsset asset, byte[] map)
    {
        var camera = new SceneObject("camera").Add<Camera>();
        camera.BackgroundColor = Color.Parse("#12172E");
        var canvas = new SceneObject("canvas");
        canvas.Add<Canvas>();
        var assets = new PreviewAssets(workspace, _world);
        var stage = asset is TemplateAsset ? canvas : null;
        using var reader = new ObjectMapReader(map, stage, assets.Find);
        while (reader.Next()) { }
        foreach (var root in reader.Roots)
        {
            // Windows wait for the game to show them; here nobody does.
            root.IsActive = true;
            foreach (var part in root.GetAllInChildren<Transform>())
                if (options.Opened.Contains(part.Object.Name)) part.Object.IsActive = true;
            foreach (var list in root.GetAllInChildren<ListView>()) list.Begin(12, static (list, _) => list.NewItem());
        }
        string[] names = [.. reader.Roots.SelectMany(root => root.GetAllInChildren<Transform>()).Select(part => part.Object.Name)];
        foreach (string name in options.Opened.Except(names))
            workspace.Problems.Add(asset.Location, $"there is no object \"{name}\" to open.{Spelling.Suggest(name, names)}");
        _world.NextFrame();
        if (options.Tree) foreach (var root in reader.Roots) Console.Write(TreeDump.Of(root));
        if (!options.Boxes) return;
        foreach (var root in reader.Roots)
        {
            var boxes = new SceneObject("boxes", canvas) { IsTransient = true }.Add<BoundsOverlay>();
            (boxes.Shown, boxes.RaycastTarget) = (root, false);
        }
    }
}
