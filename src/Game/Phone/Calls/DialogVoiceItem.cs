namespace Kelvarin.Game;

/// <summary>A line that a story character speaks in a call: sound waves beside its words.</summary>
public sealed partial class DialogVoiceItem : DefaultDialogItem, IRecyclable
{
    const float LineGap = 8;

    [Stored] ChatVoiceAnimation _voiceAnimation;
    [Stored] Label _text;

    float _textInset;
    Vector2 _margins;

    public void Initialize()
    {
        _margins = BubbleText.Inset(_text, Object.Get<Image>()!);
        // The waves stand left of the text.
        _textInset = _voiceAnimation.Object.Rect!.Width + LineGap;
        _text.RectTransform.AnchoredPosition += new Vector2(_textInset, 0);
    }

    public void Display(string words)
    {
        var size = BubbleText.Measure(_text, words, _margins.X + _textInset + 2 * Padding);
        (_text.Text, _text.RectTransform.Size) = (words, size);
        Object.Rect!.Size = new(size.X + _margins.X + _textInset, Math.Max(Height, size.Y + _margins.Y));
    }

    public override float GetHeight() => Object.Rect!.Height;

    public void PlayAnimation() => _voiceAnimation.PlayAnimation();
    public void StopAnimation() => _voiceAnimation.StopAnimation();

    public void Recycle()
    {
        Object.IsActive = false;
        Object.SetParent(null);
    }

    public void Dispose() => Object.Destroy();
}
