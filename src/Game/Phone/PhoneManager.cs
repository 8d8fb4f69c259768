namespace Kelvarin.Game;

/// <summary>The window of the phone app. A placeholder with the member that the chat app calls.</summary>
public sealed partial class PhoneManager : AppWindow
{
    protected override Button? BackButton => null;

    /// <summary>Puts a number into the dialler.</summary>
    public void ShowPhoneNumber(string number) { }
}
