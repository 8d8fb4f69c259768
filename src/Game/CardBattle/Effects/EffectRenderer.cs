namespace Kelvarin.Game;

/// <summary>The place on a position or a card where its effects appear.</summary>
public sealed partial class EffectRenderer : Component
{
    const float Depth = -100;

    /// <summary>The effects without a duration, wherever they are drawn.</summary>
    readonly List<BattleEffect> _lasting = [];

    /// <summary>The side that it is on.</summary>
    [Stored] public long PlayerId;

    public IReadOnlyList<BattleEffect> Lasting => _lasting;

    static EffectCache Cache => CardBattleManager.Current.Effects;

    /// <param name="element">The element of the card that causes the effect.</param>
    public void PlayEffect(SkillEffect effect, CardProperty element)
    {
        if (string.IsNullOrWhiteSpace(effect.PrefabName)) return;
        var cache = Cache;
        var shown = cache.GetEffect(effect.PrefabName);
        Place(shown.Object, effect);
        shown.Show(element);
        if (shown.GetSound(element) is { } sound) cache.PlaySound(sound);
        if (effect.Duration > 0) shown.AddTimer(effect.Duration + shown.Tail, () => cache.RecycleEffect(shown), valueRef: shown.Timer);
        else _lasting.Add(shown);
    }

    /// <summary>Shows the effect and completes after its duration, or in a long fight while it still plays.</summary>
    public async CoroutineTask WaitPlayEffect(SkillEffect effect, CardProperty element)
    {
        PlayEffect(effect, element);
        if (effect.Duration <= 0 || string.IsNullOrWhiteSpace(effect.PrefabName)) return;
        await this.Delay(effect.Duration / CardBattleManager.Current.BattleRenderer.Tempo);
    }

    /// <summary>Shows the effect and signals the waiter after its duration.</summary>
    public async void PlayEffect(SkillEffect effect, CardProperty element, AsyncCompletedWaiter waiter)
    {
        await WaitPlayEffect(effect, element);
        waiter.Signal();
    }

    /// <summary>Removes one instance of a lasting effect, if there is any.</summary>
    public void ClearEffect(SkillEffect effect)
    {
        if (_lasting.Find(shown => shown.Object.Name == effect.PrefabName) is not { } found) return;
        _lasting.Remove(found);
        Cache.RecycleEffect(found);
    }

    /// <summary>Removes the lasting effects and all others that are drawn inside the anchor.</summary>
    public void ClearAll()
    {
        foreach (var shown in _lasting) Cache.RecycleEffect(shown);
        _lasting.Clear();
        while (Object.GetInChildren<BattleEffect>() is { } timed) Cache.RecycleEffect(timed);
    }

    void Place(SceneObject shown, SkillEffect effect)
    {
        var parent = effect.TopEffect ? CardBattleManager.Current.BattleRenderer.TopEffectRenderer : Transform;
        shown.SetParent(parent.Object);
        shown.Transform.LocalPosition = parent.ToLocalPoint(Transform.Position) with { Z = Depth };
        shown.Transform.LocalScale = Vector3.One;
        if (effect.PointingEnemy && PlayerId != CardBattleManager.Agent.ViewTargetId) shown.Transform.Rotate(new(0, 0, 180));
    }
}
