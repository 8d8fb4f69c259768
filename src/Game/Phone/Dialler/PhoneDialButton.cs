namespace Kelvarin.Game;

/// <summary>A digit key. Its digit is the first text below it.</summary>
public sealed partial class PhoneDialButton : Component
{
    /// <summary>The longest number.</summary>
    const int _textNumber = 12;

    /// <summary>Where the digits go.</summary>
    [Stored] public Label PhoneText;

    protected override void OnCreate()
    {
        string digit = Object.GetInChildren<Label>()!.Text;
        Get<Button>()!.Clicked.Add(() =>
        {
            if (PhoneText.Text.Length < _textNumber) PhoneText.Text += digit;
        });
    }
}
