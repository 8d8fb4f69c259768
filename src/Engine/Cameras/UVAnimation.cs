using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>Scrolls the texture of the mesh renderer on its object in game time: water, clouds, running lights.</summary>
public sealed partial class UVAnimation : Component
{
    /// <summary>Holds the texture where it is.</summary>
    [Stored] public bool pauseTimer;

    [Stored] public Vector2 uvDefaultTiling = Vector2.One;
    [Stored] public Vector2 uvDefaultOffset;

    /// <summary>Texture widths and heights per second.</summary>
    [Stored] public Vector2 uvOffsetSpeed;

    /// <summary>The material's colour whenever this is enabled.</summary>
    [Stored] public Color matDefaultColor = Color.White;

    Renderer? _renderer;
    Vector2 _scrolled;

    protected override void OnEnable()
    {
        _scrolled = default;
        _renderer = Get<Renderer>();
        if (_renderer is null) Log.Warning($"{this} has no renderer on its object");
        _renderer?.OwnMaterial().Set(Material.MainColor, matDefaultColor);
        Show();
    }

    protected override void OnFrame()
    {
        if (!pauseTimer) _scrolled += uvOffsetSpeed * World.Clock.Delta;
        // Two widths are a whole period of mirrored textures too; small numbers stay precise.
        _scrolled = new(_scrolled.X % 2, _scrolled.Y % 2);
        Show();
    }

    void Show() =>
        _renderer.Live()?.OwnMaterial().Set(
            Material.PictureArea, new Vector4(uvDefaultOffset + _scrolled, uvDefaultTiling.X, uvDefaultTiling.Y));
}
