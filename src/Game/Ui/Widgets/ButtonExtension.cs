namespace Kelvarin.Game;

public static class ButtonExtension
{
    /// <summary>Changes the first text on the button or below it; one that is switched off only where there is no other.</summary>
    public static void SetText(this Button button, string text)
    {
        if ((button.Object.GetInChildren<Label>(onlyActive: true) ?? button.Object.GetInChildren<Label>()) is { } label) label.Text = text;
    }

    public static void AddListener(this Button button, Action call) => button.Clicked.Add(call);
}
