namespace Kelvarin.Game;

/// <summary>The hints of the first feeding. Each child is one hint, and at most one is visible.</summary>
public sealed partial class BreedGuidePanel : Component
{
    [ClipCall(IsOptional = true)]
    public void Display(int step)
    {
        (int child, string? text) = step switch
        {
            0 => (0, "点击这里选择\"喂食\""),
            1 => (3, null),
            2 => (0, "点击这里9次,消耗完所有的雷龙果实"),
            11 => (2, null),
            12 => (1, null),
            _ => (-1, null),
        };
        for (int i = 0; i < Object.ChildCount; i++) Object.Child(i).IsActive = i == child;
        if (text is not null) Object.Child(child).GetInChildren<Label>()!.Text = text;
    }
}
