namespace Script.UI.BabelTowers;

/// <summary>
/// The answers to hits: bursts with their sounds, damage numbers, and the jolt when the player is hurt. Each child is one effect by
/// name; its children are copies of a particle system that take turns, and its audio source, if any, plays with them.
/// </summary>
public sealed partial class TowerEffects : Component
{
    [Stored] DamageNumbers _numbers;
    [Stored] Image _hurtVeil;
    [Stored] Transform _shaken;

    readonly Dictionary<string, int> _turns = [];

    public void Play(string name, Vector2 position, float scale = 1)
    {
        var effect = Object.Find(name) ?? throw new ArgumentException($"The tower has no effect \"{name}\"");
        if (effect.Get<AudioSource>() is { } sound && !AudioManager.AreEffectsMuted) sound.Play();
        if (effect.ChildCount == 0) return;

        int turn = _turns[name] = (_turns.GetValueOrDefault(name) + 1) % effect.ChildCount;
        var copy = effect.Child(turn);
        copy.Transform.Position = new Vector3(position, 0);
        copy.Transform.LocalScale = new Vector3(scale);
        copy.IsActive = true;
        copy.Get<ParticleSystem>()!.Restart();
    }

    /// <summary>Plays an effect that is only a sound.</summary>
    public void Play(string name) => Play(name, default);

    public void ShowDamage(Vector3 position, float damage) => _numbers.Show(position, (int)MathF.Ceiling(damage));

    public void ShowPlayerHurt(Vector2 position)
    {
        Play("hurt", position);
        _hurtVeil.KillTweens();
        _hurtVeil.Object.IsActive = true;
        _hurtVeil.Color = Color.White;
        _hurtVeil.FadeTo(0, 0.45f).OnComplete(() => _hurtVeil.Object.IsActive = false);
        _shaken.CompleteTweens();
        _shaken.ShakeLocal(new Vector3(0.14f, 0.14f, 0), 0.25f, perSecond: 30);
    }
}
