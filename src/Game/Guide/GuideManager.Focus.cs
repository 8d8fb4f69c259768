namespace Kelvarin.Game;

/// <summary>Something that a guide can point at by its name.</summary>
public interface IFocusAble
{
    string FocusName { get; }

    /// <summary>The object that is highlighted and receives the pointer events.</summary>
    SceneObject Object { get; }

    /// <summary>Scrolls the target into view, if it can. Called when a guide needs it while it is off the screen.</summary>
    void Reveal() { }
}

// The registry of targets, and the timeout for those that a node needs but the player can't reach.
partial class GuideManager
{
    /// <summary>Seconds for which a node waits for its target before the guide is aborted.</summary>
    public const float TargetTimeout = 4;

    /// <summary>Seconds that a battle has for each event that a <see cref="CardOpWaitNode"/> waits for.</summary>
    public const float CardOpTimeout = 40;

    const float LongestFrame = 0.05f;

    /// <summary>The points along each side of a target at which it is tested for being covered.</summary>
    const int GrabSamples = 5;

    static readonly WorldLocal<Dictionary<string, IFocusAble>> _focus = new(() => []);

    /// <summary>The names that were to be highlighted before their targets had registered.</summary>
    readonly List<string> _waitRegister = [];
    readonly List<SceneObject> _hiddenTargets = [];
    float _missingTime;

    /// <summary>
    /// The time that the last frame adds to a timeout. While a slow machine builds a screen, a few long frames must not use it up.
    /// </summary>
    float FrameTime => MathF.Min(World.Clock.UnscaledDelta, LongestFrame);

    /// <summary>All registered targets by name, hidden ones included.</summary>
    public static IReadOnlyDictionary<string, IFocusAble> Focus => _focus.Value;

    /// <summary>Registers a target. It replaces one of the same name only if that one is hidden or destroyed.</summary>
    public static void RegisterFocus(IFocusAble target)
    {
        string name = target.FocusName;
        if (string.IsNullOrWhiteSpace(name) || GetFocus(name) is { } visible && visible != target) return;
        _focus.Value[name] = target;
        if (CanvasHelper.Existing<GuideManager>() is { } layer && layer._waitRegister.RemoveAll(waiting => waiting == name) > 0)
            layer.Guard(() => layer.Spotlight.AddTarget(target.Object));
    }

    /// <summary>Removes the target's own entry, never that of another target with the same name.</summary>
    public static void RemoveFocus(IFocusAble target)
    {
        string name = target.FocusName;
        if (!string.IsNullOrWhiteSpace(name) && _focus.Value.GetValueOrDefault(name) == target) _focus.Value.Remove(name);
    }

    public static void RemoveFocus(string name) => _focus.Value.Remove(name);

    /// <summary>Returns the target of that name, or <c>null</c> while there is none or it is hidden.</summary>
    public static IFocusAble? GetFocus(string name) => FindFocus(name) is { Object.IsActiveInTree: true } target ? target : null;

    /// <summary>A pooled view that has been reused goes by another name now.</summary>
    static IFocusAble? FindFocus(string name) =>
        _focus.Value.GetValueOrDefault(name) is { } target and not Destroyable { IsDestroyed: true } && !target.Object.IsDestroyed
        && target.FocusName == name
            ? target
            : null;

    static bool IsReachable(string name) =>
        GetFocus(name)?.Object.Rect?.WorldBounds is { Width: > 0, Height: > 0 } bounds
        && new Rect(0, 0, Screen.Width, Screen.Height).Contains(bounds.Center);

    /// <summary>Whether a press somewhere on the target would hit it. Cards in a hand overlap, so its centre alone doesn't tell.</summary>
    bool CanGrab(string name)
    {
        if (!IsReachable(name)) return false;
        var target = GetFocus(name)!.Object;
        var bounds = target.Rect!.WorldBounds;
        if (IsHit(target, bounds.Center)) return true;
        for (int i = 0; i < GrabSamples * GrabSamples; i++)
        {
            var share = new Vector2(i % GrabSamples + 0.5f, i / GrabSamples + 0.5f) / GrabSamples;
            if (IsHit(target, bounds.Min + share * (bounds.Max - bounds.Min))) return true;
        }
        return false;
    }

    /// <summary>The name of a target that the current node can't do without; <c>null</c> when all of them are there.</summary>
    string? MissingTarget() => CurrentNode switch
    {
        ShowOrHideFocus node => FindFocus(node.Focus) is null ? node.Focus : null,
        ShowDragOrClick { Show: true } node when !IsReachable(node.Target1) => node.Target1,
        ShowDragOrClick { Show: true } node when !string.IsNullOrWhiteSpace(node.Target2) && !IsReachable(node.Target2) => node.Target2,
        WaitEndDrag { ClickType: InputType.DropFocus } node when GetFocus(node.DragTarget) is null => node.DragTarget,
        IWaitingInput { InputType: InputType.DragFocus } node => CanGrab(node.FocusName) ? null : node.FocusName,
        IWaitingInput { InputType: not InputType.ClickAnyWhere } node when !IsReachable(node.FocusName) => node.FocusName,
        _ => null,
    };

    void WatchTargets()
    {
        if (MissingTarget() is not { } name)
        {
            _missingTime = 0;
            // These stay current only while they wait for their targets.
            if (CurrentNode is ShowOrHideFocus or ShowDragOrClick) Guard(ExecuteCurrentNode);
            return;
        }
        // A call in progress moves the guide on by itself, and a popup over the layer may be what the target waits for.
        if (GuideCallIn.IsAnswered || IsCovered()) return;

        float before = _missingTime;
        _missingTime += FrameTime;
        if (MathF.Ceiling(before) != MathF.Ceiling(_missingTime)) GetFocus(name)?.Reveal();
        if (_missingTime < TargetTimeout) return;
        Log.Warning($"The guide {_currentGuide} was aborted at node {_guideNodeId}: its target \"{name}\" can't be reached");
        Abort();
    }

    /// <summary>A battle that waits for the player sends no events, and the layer would keep the player from acting.</summary>
    void WatchBattle(CardOpWaitNode node)
    {
        if (IsCovered()) return;
        _missingTime += FrameTime;
        if (_missingTime < CardOpTimeout * node.WaitCount) return;
        Log.Warning($"The guide {_currentGuide} was aborted at node {_guideNodeId}: the battle sent no {node.WaitType}");
        Abort();
    }

    bool IsCovered()
    {
        World.Part<PointerEvents>().UnderPoint(new Vector2(Screen.Width, Screen.Height) / 2, _hits);
        return _hits.Count > 0 && _hits[0].Tag != GuideTag;
    }
}
