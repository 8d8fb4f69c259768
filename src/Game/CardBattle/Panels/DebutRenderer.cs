namespace Kelvarin.Game;

/// <summary>Presents a card for a moment. No template and no code uses it.</summary>
[Child<ExhibitCardRenderer>(0, 0)]
public sealed partial class DebutRenderer : Widget
{
    /// <param name="showTime">In seconds.</param>
    public void Display(int skinId, float showTime)
    {
        Show();
        Object.Child(0).GetChildComponent<ExhibitCardRenderer>(0)!.Display(skinId, null, true);
        this.AddTimer(showTime, Hide);
    }
}
