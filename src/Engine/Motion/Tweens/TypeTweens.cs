using System.Numerics;
using System.Text;

namespace Kelvarin.Engine;

/// <summary>Characters that change in place of those not typed yet.</summary>
public static class Scramble
{
    /// <summary>A number appears to be counting.</summary>
    public const string Digits = "0123456789";
}

public static class TypeTweens
{
    static readonly Typing _typing = new();

    /// <summary>
    /// Types out a text character by character at a constant rate. Rich-text tags are never split. The label keeps the line breaks that it
    /// had while typing, so that no character jumps at the end.
    /// </summary>
    /// <param name="scramble">Characters that are shown at random in place of the rest; empty hides it.</param>
    public static Tween TypeTo(this Label label, string text, float duration, string scramble = "")
    {
        var run = Tweens.Start(label, _typing, duration);
        run.Extra = new TypedText(text ?? "", label.SupportRichText, scramble);
        return new Tween(run).Ease(Ease.Linear);
    }

    sealed class Typing : TweenValue
    {
        public override Vector4 Read(TweenState run) => default;
        public override void Write(TweenState run, Vector4 value) { }

        public override float? Distance(TweenState run) => ((TypedText)run.Extra!).Count;

        public override void Show(TweenState run, float progress)
        {
            if (((TypedText)run.Extra!).At(run.IsFrom ? 1 - progress : progress, run.Duration) is not { } text) return;
            var label = (Label)run.Target;
            label.Layout.AvoidsLoneEnd = false;
            label.Text = text;
        }
    }
}

/// <summary>Builds the partly typed text.</summary>
sealed class TypedText
{
    /// <summary>How often per second scrambled characters change.</summary>
    const int ChangesPerSecond = 20;

    readonly string _text;
    readonly string _scramble;
    readonly List<Tag> _tags = [];
    readonly StringBuilder _shown = new();
    (int Typed, int Change) _last = (-1, 0);

    /// <summary>Characters to type, without the tags.</summary>
    public int Count { get; }

    public TypedText(string text, bool hasTags, string scramble)
    {
        (_text, _scramble) = (text, scramble);
        if (hasTags) RichText.FindTags(text, _tags, []);
        Count = text.Length - _tags.Sum(static tag => tag.Length);
    }

    /// <summary>Returns the text at this progress, or null if it hasn't changed.</summary>
    public string? At(float progress, double duration)
    {
        int typed = (int)(Math.Clamp(progress, 0, 1) * Count + 0.0001f);
        int change = _scramble.Length == 0 || typed == Count ? 0 : (int)(progress * duration * ChangesPerSecond);
        if (_last == (typed, change)) return null;
        _last = (typed, change);
        if (typed == Count) return _text;

        _shown.Clear();
        int at = 0, tag = 0, left = typed, unopened = 0;
        while (at < _text.Length)
        {
            if (tag < _tags.Count && _tags[tag].Start == at)
            {
                // After the last typed character, emit only the closing tags of tags that are open.
                bool isLeftOut = left <= 0 && _scramble.Length == 0 && (!_tags[tag].Closing || unopened > 0);
                if (isLeftOut) unopened += _tags[tag].Closing ? -1 : 1;
                else _shown.Append(_text, at, _tags[tag].Length);
                at += _tags[tag++].Length;
                continue;
            }
            // Never split a surrogate pair.
            if (left-- > 0 || (at > 0 && typed > 0 && left == -1 && char.IsLowSurrogate(_text[at]))) _shown.Append(_text[at]);
            else if (_scramble.Length > 0)
                _shown.Append(char.IsWhiteSpace(_text[at]) ? _text[at] : _scramble[World.Current.Random.Next(_scramble.Length)]);
            at++;
        }
        return _shown.ToString();
    }
}
