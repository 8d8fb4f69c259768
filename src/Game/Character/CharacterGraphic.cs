namespace Kelvarin.Game;

/// <summary>Draws a character as large as fits into the middle of its rectangle.</summary>
public partial class CharacterGraphic : Graphic
{
    /// <summary>Marks the rectangles that answer taps, for those who draw characters.</summary>
    public static bool ShowsHitAreas { get; set; }

    /// <summary>Null draws nothing.</summary>
    public CharacterModel? Model { get; set; }

    /// <summary>For a graphic on an overlay canvas that has a <see cref="Model"/>.</summary>
    public Vector2 ScreenToModel(Vector2 point)
    {
        Matrix4x4.Invert(ModelToLocal(Model!.Rig.Canvas) * Transform.ToWorld, out var toModel);
        return Vector2.Transform(point, toModel);
    }

    protected override void Draw(DrawQueue queue, in Matrix4x4 world, Color color)
    {
        if (Model is not { } model) return;
        var toWorld = ModelToLocal(model.Rig.Canvas) * world;
        model.Rig.Draw(queue, toWorld, color, Material);
        if (ShowsHitAreas) model.DrawHitAreas(queue, toWorld);
    }

    Matrix4x4 ModelToLocal(Rect canvas)
    {
        var area = RectTransform.Rect;
        float scale = Math.Min(area.Width / canvas.Width, area.Height / canvas.Height);
        var centered = Matrix3x2.CreateTranslation(-canvas.Center) * Matrix3x2.CreateScale(scale, -scale);
        return new(centered * Matrix3x2.CreateTranslation(area.Center));
    }
}
