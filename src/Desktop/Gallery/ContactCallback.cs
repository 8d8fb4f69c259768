using Kelvarin.Engine;

namespace Kelvarin.Desktop.Gallery;

/// <summary>Hands the contacts of its object to a gallery page.</summary>
sealed class ContactCallback : Component, IContactBegin, IContactEnd
{
    public Action<Contact>? Begun { get; set; }
    public Action<Contact>? Ended { get; set; }

    public void OnContactBegin(Contact contact) => Begun?.Invoke(contact);
    public void OnContactEnd(Contact contact) => Ended?.Invoke(contact);
}
