using System.Numerics;
using System.Text;

namespace Kelvarin.Engine;

/// <summary>What stands in for the characters that are still to come.</summary>
public enum Scramble
{
    None,

    /// <summary>Changing digits: a number seems to be counted out.</summary>
    Digits,
}

public static class TypeTweens
{
    static readonly Typing _typing = new();

    /// <summary>
    /// Types a text out, one character after another, at an even pace. Tags are kept whole where the label has rich text.
    /// </summary>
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

        public override void Show(TweenState run, float way)
        {
            if (((TypedText)run.Extra!).At(run.IsFrom ? 1 - way : way, run.Duration) is { } text) ((Label)run.Target).Text = text;
        }
    }
}

/// <summary>A text with as many characters as have been typed so far.</summary>
sealed class TypedText
{
    /// <summary>Scrambled digits change so often a second.</summary>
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

    /// <summary>Null as long as nothing has changed.</summary>
    public string? At(float way, double duration)
    {
        int typed = (int)(Math.Clamp(way, 0, 1) * _count + 0.0001f);
        int change = _scramble == Scramble.None || typed == _count ? 0 : (int)(way * duration * ChangesPerSecond);
        if (_last == (typed, change)) return null;
        _last = (typed, change);
        if (typed == _count) return _text;

        _shown.Clear();
        int at = 0, tag = 0, left = typed, unopened = 0;
        while (at < _text.Length)
        {
            if (tag < _tags.Count && _tags[tag].Start == at)
            {
                // Behind the last character only what is open is still closed.
                bool isLeftOut = left <= 0 && _scramble == Scramble.None && (!_tags[tag].Closing || unopened > 0);
                if (isLeftOut) unopened += _tags[tag].Closing ? -1 : 1;
                else _shown.Append(_text, at, _tags[tag].Length);
                at += _tags[tag++].Length;
                continue;
            }
            // Both halves of a character outside the basic plane come together.
            if (left-- > 0 || (at > 0 && typed > 0 && left == -1 && char.IsLowSurrogate(_text[at]))) _shown.Append(_text[at]);
            else if (_scramble == Scramble.Digits)
                _shown.Append(char.IsWhiteSpace(_text[at]) ? _text[at] : (char)('0' + World.Current.Random.Next(10)));
            at++;
        }
        return _shown.ToString();
    }
}
