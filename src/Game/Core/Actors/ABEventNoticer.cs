namespace Kelvarin.Game;

/// <summary>Forwards the contacts of a collider on a part of a model to the <see cref="AnimatorBehaviour"/> above it.</summary>
public partial class ABEventNoticer : Component, IContactBegin, IContactStay, IContactEnd
{
    AnimatorBehaviour? _behaviour;
    bool _hasLookedUp;

    /// <summary>Looked up at the first use, because code adds the behaviour after the model has woken. None is remembered too.</summary>
    public AnimatorBehaviour? AnimationBehaviour
    {
        get
        {
            if (!_hasLookedUp) _behaviour = Object.GetInParents<AnimatorBehaviour>();
            _hasLookedUp = true;
            return _behaviour.Live();
        }
    }

    public void OnContactBegin(Contact contact) => ReceiverOf(contact)?.OnContactBegin(contact);
    public void OnContactStay(Contact contact) => ReceiverOf(contact)?.OnContactStay(contact);
    public void OnContactEnd(Contact contact) => ReceiverOf(contact)?.OnContactEnd(contact);

    /// <summary>A behaviour on the collider's or the body's object hears the contact itself, and must not count one shot twice.</summary>
    AnimatorBehaviour? ReceiverOf(Contact contact) =>
        AnimationBehaviour is { } found && found.Object != contact.Own.Object && found.Object != contact.OwnBodyObject ? found : null;
}
