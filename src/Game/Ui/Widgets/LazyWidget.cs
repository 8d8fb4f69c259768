namespace Kelvarin.Game;

/// <summary>Instantiates a template on first use.</summary>
public partial class LazyWidget : AssetNodeWidget
{
    [Stored, Template] public string Prefab = "";

    /// <summary>Whether to instantiate it one frame after waking, even if it hasn't been requested.</summary>
    [Stored] public bool AutoCreate;

    SceneObject? _value;

    public SceneObject Value => _value.Live() ?? Create();

    public SceneObject Create() => _value.Live() ?? (_value = Prefab.LoadGameObject(AssetRoot).Copy(Object));

    protected override async void OnWake()
    {
        if (!AutoCreate) return;
        await AwaiterHelper.Yield;
        if (!IsDestroyed) Create();
    }
}
