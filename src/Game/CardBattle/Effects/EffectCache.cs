namespace Kelvarin.Game;

/// <summary>Keeps a battle's idle effects by the names of their templates, and plays their sounds, which may overlap.</summary>
public sealed partial class EffectCache : AssetNodeWidget
{
    readonly Dictionary<string, Stack<BattleEffect>> _effectCaches = [];

    [Stored] AudioSource _speaker;

    /// <summary>An idle effect of that name, or a new one. It is inactive.</summary>
    public BattleEffect GetEffect(string name)
    {
        if (_effectCaches.TryGetValue(name, out var idle) && idle.TryPop(out var effect)) return effect;
        var copy = name.LoadGameObject(AssetRoot).Copy(Object, name);
        copy.IsActive = false;
        return copy.Require<BattleEffect>();
    }

    public void RecycleEffect(BattleEffect effect)
    {
        effect.Timer.Stop();
        effect.Object.IsActive = false;
        effect.Object.SetParent(Object);
        effect.Transform.LocalRotation = Quaternion.Identity;
        if (!_effectCaches.TryGetValue(effect.Object.Name, out var idle)) _effectCaches[effect.Object.Name] = idle = [];
        idle.Push(effect);
    }

    public void PlaySound(string name) => _speaker.PlayEffect(name.LoadAudioClip(AssetRoot));
}
