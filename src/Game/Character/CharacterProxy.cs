namespace Kelvarin.Game;

/// <summary>Owns the animated character of the current wallpaper and its assets. See docs/characters.md.</summary>
public partial class CharacterProxy : AssetRepeaterWidget
{
    const int CurrentSceneNo = 0;

    static readonly WorldLocal<CharacterProxy?> _instance = new();

    /// <summary>The character is drawn and touched only while this is the current scene number, 0.</summary>
    [Stored] public int sceneNo;
    [Stored] CharacterGraphic _graphic;

    CharacterModel? model;
    bool _isVisible;
    string _modelName = "";

    /// <summary>Null outside the phone's scene.</summary>
    public static CharacterProxy? Instance => _instance.Value.Live();

    /// <summary>Holds every file of the character.</summary>
    public VirtualAssetRoot VirtualAssetRoot { get; } = new([]);

    CharacterModel? ActiveModel => _isVisible && sceneNo == CurrentSceneNo ? model : null;

    /// <summary>Null while no character is loaded.</summary>
    public CharacterModel? GetModel() => model;

    public bool GetVisible() => _isVisible;

    /// <summary>Loads and shows a character in place of the current one. A blank name removes it.</summary>
    public void ShowModel(string? modelName)
    {
        if (modelName == _modelName) return;
        Dispose();
        if (string.IsNullOrWhiteSpace(modelName)) return;
        model = CharacterLoader.Load(new PlatformManager(VirtualAssetRoot), modelName, World.Random);
        _modelName = modelName;
        SetVisible(true);
    }

    /// <summary>Does nothing without a character.</summary>
    public void SetVisible(bool visible)
    {
        if (model is null) return;
        _isVisible = visible;
        _graphic.Model = ActiveModel;
        // A drag that is cut off by another window never ends.
        if (!visible) model.CancelTouch();
        if (!IsDestroyed) Object.IsActive = visible;
    }

    /// <summary>Removes the character and releases its assets.</summary>
    public void Dispose()
    {
        _modelName = "";
        SetVisible(false);
        model = null;
        Clear();
    }

    /// <summary>Releases the assets only; a character that is still shown draws nothing afterwards.</summary>
    public void Clear() => AssetManager.Release(VirtualAssetRoot);

    /// <summary>A drag has begun at this point of the screen; the character follows it with its eyes.</summary>
    public static void TouchBegan(Vector2 point) => TouchMoved(point);

    public static void TouchMoved(Vector2 point)
    {
        if (Instance is { ActiveModel: { } shown } proxy) shown.Drag(proxy._graphic.ScreenToModel(point));
    }

    /// <summary>Ends a drag. Without one it is a tap, to which the character reacts.</summary>
    public static void TouchEnded(Vector2 point)
    {
        if (Instance is { ActiveModel: { } shown } proxy) shown.Release(proxy._graphic.ScreenToModel(point));
    }

    protected override void OnWake() => _instance.Value = this;

    protected override void OnFrame() => ActiveModel?.Update(World.Clock.Delta);

    protected override void OnDestroy() => Dispose();
}
