using System.Numerics;
using System.Text;

namespace Kelvarin.Engine;

/// <summary>What is shown in place of the characters not typed yet.</summary>
public enum Scramble
{
    None,

    /// <summary>Changing digits, so that a number appears to be counting.</summary>
    Digits,
}

public static class TypeTweens
{
    static readonly Typing _typing = new();

    /// <summary>Types out a text character by character at a constant rate. Rich-text tags are never split.</summary>
    public static Tween TypeTo(this Label label, string text, float duration, Scramble scramble = Scramble.None)
    {
        var run = Tweens.Start(label, _typing, duration);
        run.Extra = new TypedText(text ?? "", label.SupportRichText, scramble);
        return new Tween(run).Ease(Ease.Linear);
    }

    sealed class Typing : TweenValue
    {
        public override Vector4 Read(TweenState run) => default;
        public override void Write(TweenState run, Vector4 value) { }

        public override void Show(TweenState run, float progress)
        {
            if (((TypedText)run.Extra!).At(run.IsFrom ? 1 - progress : progress, run.Duration) is { } text) ((Label)run.Target).Text = text;
        }
    }
}

/// <summary>Builds the partly typed text.</summary>
sealed class TypedText
{
    /// <summary>How often per second scrambled digits change.</summary>
    const int ChangesPerSecond = 20;

    readonly string _text;
    readonly Scramble _scramble;
    readonly List<Tag> _tags = [];
    readonly int _count;
    readonly StringBuilder _shown = new();
    (int Typed, int Change) _last = (-1, 0);

    public TypedText(string text, bool hasTags, Scramble scramble)
    {
        (_text, _scramble) = (text, scramble);
        if (hasTags) RichText.FindTags(text, _tags, []);
        _count = text.Length - _tags.Sum(static tag => tag.Length);
    }

    /// <summary>Returns the text at this progress, or null if it hasn't changed.</summary>
    public string? At(float progress, double duration)
    {
        int typed = (int)(Math.Clamp(progress, 0, 1) * _count + 0.0001f);
        int change = _scramble == Scramble.None || typed == _count ? 0 : (int)(progress * duration * ChangesPerSecond);
        if (_last == (typed, change)) return null;
        _last = (typed, change);
        if (typed == _count) return _text;

        _shown.Clear();
        int at = 0, tag = 0, left = typed, unopened = 0;
        while (at < _text.Length)
        {
            if (tag < _tags.Count && _tags[tag].Start == at)
            {
                // After the last typed character, emit only the closing tags of tags that are open.
                bool isLeftOut = left <= 0 && _scramble == Scramble.None && (!_tags[tag].Closing || unopened > 0);
                if (isLeftOut) unopened += _tags[tag].Closing ? -1 : 1;
                else _shown.Append(_text, at, _tags[tag].Length);
                at += _tags[tag++].Length;
                continue;
            }
            // Never split a surrogate pair.
            if (left-- > 0 || (at > 0 && typed > 0 && left == -1 && char.IsLowSurrogate(_text[at]))) _shown.Append(_text[at]);
            else if (_scramble == Scramble.Digits)
                _shown.Append(char.IsWhiteSpace(_text[at]) ? _text[at] : (char)('0' + World.Current.Random.Next(10)));
            at++;
        }
        return _shown.ToString();
    }
}
