namespace Kelvarin.Game;

/// <summary>
/// The base of animated actors: named commands for the parameters of the "creature" animator. Code adds it to a model's root.
/// </summary>
public partial class AnimatorBehaviour : AssetNodeWidget
{
    /// <summary>The animator on the same object, found at wake. Without one the commands do nothing.</summary>
    public Animator? Animator { get; private set; }

    protected override void OnWake() => Animator = Get<Animator>();

    public virtual void PlayInteractAnimation() => Animator?.SetTrigger("hudong");
    public virtual void PlayLvlupAnimation() => Animator?.SetTrigger("shengji");
    public virtual void PlayAttackAnimation() => Animator?.SetTrigger("tuhuo");
    public virtual void PlayFlyAnimation() => Animator?.SetBool("fei", true);
    public virtual void PlayBeHitAnimation() => Animator?.SetTrigger("beiji");
    public virtual void PlayDeathAnimation() => Animator?.SetBool("siwang", true);

    /// <summary>Called by an attack clip at the moment of the shot.</summary>
    [ClipCall(IsOptional = true)]
    public virtual void TuHuo() { }

    /// <summary>Called by an attack clip when the attack is over.</summary>
    [ClipCall(IsOptional = true)]
    public virtual void TuHuoEnd() { }
}
