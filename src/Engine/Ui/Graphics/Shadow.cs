using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>Draws a drop shadow behind the object's image or text.</summary>
public partial class Shadow : UiComponent
{
    [Stored] public Color EffectColor { get; set; } = Color.Black.WithAlpha(0.5f);
    [Stored] public Vector2 EffectDistance { get; set; } = new(3, -3);

    /// <summary>Whether the effect's alpha is multiplied by the graphic's.</summary>
    [Stored] public bool UseGraphicAlpha { get; set; } = true;

    private protected virtual ref Shadow? Place => ref RectTransform.Shadow;

    protected override void OnEnable() => Place = this;

    protected override void OnDisable()
    {
        if (Place == this) Place = null;
    }

    internal virtual void Draw(Graphic graphic, DrawQueue queue, in Matrix4x4 world, Color color) =>
        DrawMoved(graphic, queue, world, color, EffectDistance);

    private protected void DrawMoved(Graphic graphic, DrawQueue queue, in Matrix4x4 world, Color color, Vector2 offset) =>
        graphic.Draw(queue, Matrix4x4.CreateTranslation(offset.X, offset.Y, 0) * world,
            EffectColor.WithAlpha(EffectColor.A * (UseGraphicAlpha ? color.A : 1)));
}

/// <summary>Draws an outline around the object's image or text.</summary>
public sealed partial class Outline : Shadow
{
    private protected override ref Shadow? Place => ref RectTransform.Outline;

    internal override void Draw(Graphic graphic, DrawQueue queue, in Matrix4x4 world, Color color)
    {
        var (x, y) = (EffectDistance.X, EffectDistance.Y);
        DrawMoved(graphic, queue, world, color, new(x, y));
        DrawMoved(graphic, queue, world, color, new(x, -y));
        DrawMoved(graphic, queue, world, color, new(-x, y));
        DrawMoved(graphic, queue, world, color, new(-x, -y));
    }
}
