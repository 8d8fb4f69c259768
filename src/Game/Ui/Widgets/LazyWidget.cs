namespace Kelvarin.Game;

/// <summary>Makes an object from a template when it is first needed.</summary>
public partial class LazyWidget : AssetNodeWidget
{
    [Stored, Template] public string Prefab = "";

    /// <summary>One frame after it wakes, asked for or not.</summary>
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
