namespace Kelvarin.Game;

public static class ButtonExtension
{
    /// <summary>Sets the text of the first label on or below the button, preferring active ones.</summary>
    public static void SetText(this Button button, string text)
    {
        if ((button.Object.GetInChildren<Label>(onlyActive: true) ?? button.Object.GetInChildren<Label>()) is { } label) label.Text = text;
    }

    /// <summary>Exchanges the colours of two buttons of the same size, and with them which one Enter presses.</summary>
    public static void SwapLook(this Button button, Button other)
    {
        var (image, otherImage) = (button.Object.Require<Image>(), other.Object.Require<Image>());
        (image.Sprite, otherImage.Sprite) = (otherImage.Sprite, image.Sprite);
        (button.IsDefault, other.IsDefault) = (other.IsDefault, button.IsDefault);
        (button.SpriteState, other.SpriteState) = (other.SpriteState, button.SpriteState);
        if (button.Caption is { } caption && other.Caption is { } otherCaption)
            (caption.Color, otherCaption.Color) = (otherCaption.Color, caption.Color);
    }

    public static void AddListener(this Button button, Action call) => button.Clicked.Add(call);
}
