using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// A key cap beside a control, which tells the player its key and then fades. Its time runs only while the control takes keys, so it
/// isn't used up behind a loading screen or a dialog.
/// </summary>
public sealed class KeyHint : Component
{
    const float Seconds = 4, FadeSeconds = 0.3f, Height = 68, Gap = 14;

    /// <summary>The cap's corner radius, its outline, and the side that shows below its face.</summary>
    const int Radius = 16, Outline = 3, Side = 7;

    static readonly Color Face = Color.Parse("#EEF1FF"), Shade = Color.Parse("#A3ADD8"), Ink = Color.Parse("#1B2140");

    [ThreadStatic] static Sprite? _cap;

    CanvasGroup _group = null!;
    float _shownSeconds;

    public static string NameOf(Key key) => key switch
    {
        >= Key.Digit0 and <= Key.Digit9 => $"{key - Key.Digit0}",
        Key.Left => "←",
        Key.Right => "→",
        Key.Up => "↑",
        Key.Down => "↓",
        Key.Space => "空格",
        Key.Enter => "回车",
        _ => key.ToString(),
    };

    /// <summary>Shows the text above the control, or below one that is near the top of the screen.</summary>
    public static void Show(SceneObject control, string text, bool isBelow = false)
    {
        if (control.Rect is not { } owner) return;
        var cap = new SceneObject("key hint", control) { IsTransient = true }.Add<RectTransform>();
        cap.Object.Add(new LayoutElement { IgnoreLayout = true });
        var group = new CanvasGroup { Alpha = 0, IgnoreParentGroups = true, BlocksRaycasts = false };
        cap.Object.Add(group);
        cap.Object.Add(new Image { Sprite = _cap ??= DrawCap(), Type = ImageType.Sliced });
        var caption = new SceneObject("text", cap.Object).Add<RectTransform>();
        caption.Object.Add(new Label { Text = text, FontSize = 32, FontStyle = FontStyle.Bold, Color = Ink, Alignment = Alignment.Center });
        caption.AnchoredPosition = new Vector2(0, Side / 2f);
        cap.Size = caption.Size = new Vector2(Math.Max(Height, 36 + text.Sum(letter => letter < 128 ? 26 : 32)), Height);

        float distance = owner.Rect.Size.Y / 2 + Gap + Height / 2;
        bool fitsAbove = !isBelow && KeyFocus.ScreenCenter(owner).Y + distance + Height / 2 <= Screen.Height;
        cap.AnchoredPosition = new Vector2(0, fitsAbove ? distance : -distance);
        cap.Object.Add(new KeyHint { _group = group });
    }

    protected override void OnFrame()
    {
        float seconds = Math.Min(World.Clock.UnscaledDelta, FadeSeconds);
        bool isReachable = KeyFocus.Reaches(Object.Parent!.Transform);
        if (isReachable) _shownSeconds += seconds;
        bool isShown = isReachable && _shownSeconds < Seconds;
        _group.Alpha = Math.Clamp(_group.Alpha + (isShown ? seconds : -seconds) / FadeSeconds, 0, 1);
        if (_shownSeconds >= Seconds && _group.Alpha == 0) Object.Destroy();
    }

    /// <summary>Drawn here, because the engine ships no pictures.</summary>
    static Sprite DrawCap()
    {
        const int Border = Radius + Side + 1, Size = 2 * Border + 2;
        var texture = new Texture("key cap", Size, Size);
        for (int i = 0; i < Size * Size; i++)
        {
            var point = new Vector2(i % Size + 0.5f, i / Size + 0.5f);
            float Coverage(int inset, int below)
            {
                var core = Vector2.Clamp(point, new(Radius + 1), new(Size - Radius - 1, Size - Radius - 1 - below));
                return Math.Clamp(Radius - inset + 0.5f - Vector2.Distance(point, core), 0, 1);
            }

            var color = Color.Lerp(Color.Lerp(Ink, Shade, Coverage(Outline, 0)), Face, Coverage(Outline, Side));
            var premultiplied = new Vector4(color.R, color.G, color.B, 1) * (255 * Coverage(0, 0));
            for (int channel = 0; channel < 4; channel++) texture.Pixels[4 * i + channel] = (byte)premultiplied[channel];
        }
        return new Sprite("key cap", texture, new Rect(0, 0, Size, Size)) { Border = new(Border) };
    }
}
