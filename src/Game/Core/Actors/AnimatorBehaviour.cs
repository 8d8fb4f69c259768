namespace Kelvarin.Game;

/// <summary>
/// The base of animated actors: named commands for the parameters of the "creature" animator. Code adds it to a model's root.
/// </summary>
public partial class AnimatorBehaviour : AssetNodeWidget, IContactBegin, IContactStay, IContactEnd
{
    /// <summary>The animator on the same object, found at wake. Without one the commands do nothing.</summary>
    public Animator? Animator { get; private set; }

    protected override void OnWake() => Animator = Get<Animator>();

    public void OnContactBegin(Contact contact)
    {
        if (contact.IsTrigger) OnTriggerEnter(contact.Other);
        else OnCollisionEnter(contact);
    }

    public void OnContactStay(Contact contact)
    {
        if (!contact.IsTrigger) OnCollisionStay(contact);
    }

    public void OnContactEnd(Contact contact)
    {
        if (!contact.IsTrigger) OnCollisionExit(contact);
    }

    protected virtual void OnCollisionStay(Contact contact) { }
    protected virtual void OnCollisionEnter(Contact contact) { }
    protected virtual void OnCollisionExit(Contact contact) { }
    protected virtual void OnTriggerEnter(Collider other) { }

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
