using NetMsg.Journal;

namespace Script.UI.Diary;

/// <summary>
/// Lights that are out until a mission is done, and then go on one after the other: an area's, or the player's own. A character's better
/// mood works the same way.
/// </summary>
public sealed partial class AreaLights : Component
{
    const float LightSeconds = 0.7f, SecondsPerUnit = 0.09f, ShadeSeconds = 2;

    [Stored] public int MissionId = 3;

    /// <summary>Holds the sprites that appear with the lights.</summary>
    [Stored] SceneObject _lit;

    /// <summary>Holds the sprites that are darker without them.</summary>
    [Stored] SceneObject? _shaded;
    [Stored] Color _shade = Color.Parse("#7A84C4");

    public bool IsLit { get; private set; }

    /// <summary>A preview, which has no save, shows the lights.</summary>
    bool IsDone => DiaryPersistent.Instance is not { } save || save.GetTaskStatus(MissionId) == MissionStatus.Done;

    protected override void OnWake()
    {
        _lit.IsActive = IsLit = IsDone;
        if (IsLit || _shaded is null) return;
        foreach (var sprite in _shaded.GetAllInChildren<SpriteRenderer>()) sprite.Color = _shade;
    }

    /// <summary>Call it when a mission has been completed. Returns true if the lights go on now.</summary>
    public bool Refresh()
    {
        if (!IsAwake || IsLit || !IsDone) return false;
        _lit.IsActive = IsLit = true;
        float from = DiaryScene.Current.Player.Position.X;
        // All at once, or the edges between the pieces of the ground would show.
        foreach (var sprite in _shaded?.GetAllInChildren<SpriteRenderer>() ?? []) sprite.ColorTo(Color.White, ShadeSeconds);
        foreach (var sprite in _lit.GetAllInChildren<SpriteRenderer>())
        {
            float alpha = sprite.Color.A;
            sprite.Color = sprite.Color.WithAlpha(0);
            sprite.FadeTo(alpha, LightSeconds).Delay(MathF.Abs(sprite.Transform.Position.X - from) * SecondsPerUnit);
        }
        return true;
    }
}
