namespace Kelvarin.Game;

public static class ButtonExtension
{
    /// <summary>Sets the text of the first label on or below the button, preferring active ones.</summary>
    public static void SetText(this Button button, string text)
    {
        if ((button.Object.GetInChildren<Label>(onlyActive: true) ?? button.Object.GetInChildren<Label>()) is { } label) label.Text = text;
    }

    public static void AddListener(this Button button, Action call) => button.Clicked.Add(call);
}
