/*
 * Sets up a world around one compiled tree, so that it can be shown without the game. The
 * constructor only makes the world; Open reads the map into it, switches objects on, starts the
 * chosen state and adds the light or camera that the tree lacks. These steps share _roots, the top
 * objects of the tree, which All searches, so the canvas, sun, camera and overlays made here are
 * not taken for parts of the tree. Callers then step and draw World, and dispose the stage.
 */
using Kelvarin.Data;
using Kelvarin.Engine;

namespace Kelvarin.Content;

/// <summary>A world of its own with one template or scene in it, and the camera, canvas and light that it lacks.</summary>
sealed class PreviewStage : IDisposable
{
    readonly PreviewOptions _options;
    readonly List<Animator> _playing = [];
    IReadOnlyList<SceneObject> _roots = [];

    public PreviewStage(PreviewOptions options, TimeProvider? time)
    {
        _options = options;
        World = new World(time);
    }

    public World World { get; }

    /// <summary>Null for a user interface, and for a tree that is seen through its own camera.</summary>
    public OrbitCamera? Orbit { get; private set; }

    /// <summary>Seconds that the longest chosen state takes; 0 without one.</summary>
    public float StateLength => _playing.Select(animator => animator.StateLength).DefaultIfEmpty().Max();

    public void Open(Workspace workspace, TreeAsset asset, byte[] map)
    {
        var canvas = new SceneObject("canvas");
        canvas.Add<Canvas>();
        var assets = new PreviewAssets(workspace);
        bool isInWorld = asset.Open().IsInWorld;
        // A user interface is read in below the canvas, a world tree without a parent. The loop
        // has no body because the reader itself gathers Roots and Scene.
        using var reader = new ObjectMapReader(map, isInWorld ? null : canvas, assets.Find);
        while (reader.Next()) { }
        // Lazy: the textures are looked up when the next line spreads the sequence. Without a
        // scene it is null and gives an empty array.
        var lightMaps = reader.Scene?.LightMaps.Select(name => assets.Find(Asset.KeyOf("lmt", asset.Name + name), typeof(Texture)));
        World.Part<Cameras>().UseLightOf(reader.Scene, [.. lightMaps?.OfType<Texture>() ?? []]);

        _roots = [.. reader.Roots];
        // Needs _roots. A wrong --open or --state becomes a problem of the asset, so a picture is
        // still made, but Report returns false.
        Activate(problem => workspace.Problems.Add(asset.Location, problem));
        AddCameraAndLight(isInWorld);
        World.NextFrame();
        if (!_options.Boxes) return;
        World.Part<Gizmos>().IsShown = true;
        foreach (var root in _roots)
        {
            var boxes = new SceneObject("boxes", canvas) { IsTransient = true }.Add<BoundsOverlay>();
            (boxes.Shown, boxes.RaycastTarget) = (root, false);
        }
    }

    public void Dispose() => World.Dispose();

    public void PrintTree()
    {
        foreach (var root in _roots) Console.Write(TreeDump.Of(root));
    }

    /// <summary>Does what the game would do: it shows windows, fills lists and starts animations.</summary>
    void Activate(Action<string> report)
    {
        foreach (var root in _roots) root.IsActive = true;
        SceneObject[] objects = [.. All<Transform>().Select(transform => transform.Object)];
        foreach (string name in _options.Opened)
        {
            var named = Array.FindAll(objects, found => found.Name == name);
            foreach (var found in named) found.IsActive = true;
            if (named.Length == 0) report($"there is no object \"{name}\" to open.{Spelling.Suggest(name, objects.Select(o => o.Name))}");
        }
        foreach (var list in All<ListView>()) list.Begin(12, static (list, _) => list.NewItem());

        if (_options.State is not { } state) return;
        _playing.AddRange(All<Animator>().Where(animator => StatesOf(animator).Contains(state)));
        foreach (var animator in _playing) Enter(animator, state);
        string states = string.Join(", ", All<Animator>().SelectMany(StatesOf).Distinct());
        if (_playing.Count == 0) report($"no animator has the state \"{state}\"{(states == "" ? "" : $": write {states}")}");
    }

    /// <summary>Also sets the bools that lead to the state, since it would otherwise be left at once.</summary>
    static void Enter(Animator animator, string state)
    {
        // Not null here: StatesOf yields nothing without a controller, so such an animator never
        // enters _playing.
        var controller = animator.Controller!;
        // Transitions from any state come first, so they are preferred. Only the first match has
        // its conditions applied; without one, the state is simply played.
        var transitions = controller.FromAny.Concat(controller.States.SelectMany(from => from.Transitions));
        foreach (var condition in transitions.FirstOrDefault(transition => transition.To == state)?.Conditions ?? [])
        {
            bool isBool = controller.Parameters.Any(known => known.Name == condition.Parameter && known.Type == ParameterType.Bool);
            if (isBool) animator.SetBool(condition.Parameter, condition.Value != 0);
        }
        animator.Play(state);
    }

    void AddCameraAndLight(bool isInWorld)
    {
        if (All<MeshRenderer>().Any() && !All<Light>().Any())
        {
            var sun = new SceneObject("sun").Add<Light>();
            (sun.Transform.LocalAngles, sun.Intensity) = (new(50, 35, 0), 0.75f);
        }
        var own = All<Camera>().Where(camera => camera is { IsRunning: true, TargetTexture: null }).ToList();
        // The tree's own camera stays unless another angle is asked for. Orbit is then null.
        if (own.Count > 0 && _options is { Orbit: null, Sides: false }) return;
        foreach (var camera in own) camera.IsEnabled = false;

        var added = new SceneObject("camera").Add<Camera>();
        added.BackgroundColor = Color.Parse("#12172E");
        // An interface, or a world tree with an overlay canvas and no renderers, needs no framing:
        // Orbit stays null, and PreviewShot takes one side at full height.
        if (!isInWorld || (All<Canvas>().Any(canvas => canvas.RenderMode == CanvasMode.Overlay) && !All<Renderer>().Any())) return;
        // Dark outlines need a lighter ground.
        added.BackgroundColor = Color.Parse("#232B54");
        Orbit = new OrbitCamera(added, _roots) { Zoom = _options.Zoom };
        // PreviewShot adds 90 degrees per side: from X = 0 that gives 0, 90, 180 and 270; --orbit
        // 30,10 gives 30, 120, 210 and 300.
        if (_options.Orbit is { } angles) Orbit.Angles = angles;
        else if (_options.Sides) Orbit.Angles = Orbit.Angles with { X = 0 };
    }

    static IEnumerable<string> StatesOf(Animator animator) => animator.Controller?.States.Select(state => state.Name) ?? [];

    IEnumerable<T> All<T>() where T : class => _roots.SelectMany(root => root.GetAllInChildren<T>());
}
