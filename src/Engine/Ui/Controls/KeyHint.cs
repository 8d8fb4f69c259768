using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>A key cap above a control, which tells the player its key and then fades.</summary>
public static class KeyHint
{
    const float Seconds = 4, Height = 64;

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

    public static void Show(SceneObject control, string text)
    {
        if (control.Rect is not { } owner) return;
        var cap = new SceneObject("key hint", control) { IsTransient = true }.Add<RectTransform>();
        var group = cap.Object.Add<CanvasGroup>();
        group.IgnoreParentGroups = true;
        group.BlocksRaycasts = false;
        cap.Object.Add<Image>().Color = new Color(0.25f, 0.28f, 0.5f, 0.95f);
        var caption = new SceneObject("text", cap.Object).Add<RectTransform>();
        var label = caption.Object.Add<Label>();
        label.Text = text;
        label.FontSize = 36;
        label.Color = Color.White;
        label.Alignment = Alignment.Center;
        cap.Size = caption.Size = new Vector2(Math.Max(Height, 40 + text.Sum(letter => letter < 128 ? 28 : 36)), Height);
        cap.AnchoredPosition = new Vector2(0, owner.Rect.Size.Y / 2 + Height * 0.7f);
        group.FadeTo(0, 0.4f).Delay(Seconds).OnComplete(cap.Object.Destroy);
    }
}
