namespace Kelvarin.Game;

/// <summary>A bar that shows one of a dragon's values and its maximum.</summary>
public sealed partial class PropertyItem : Component
{
    public enum ItemType { Normal, Hp, Exp, Attack, Friendship }

    [Stored] public Image Icon;
    [Stored] public Label Value;
    [Stored] public Image ProgressBar;
    [Stored] public ItemType Type;

    public void Display(int nowValue, int allValue)
    {
        Value.Text = $"{nowValue}/{allValue}";
        ProgressBar.FillAmount = allValue > 0 ? Math.Clamp((float)nowValue / allValue, 0, 1) : 0;
    }
}
