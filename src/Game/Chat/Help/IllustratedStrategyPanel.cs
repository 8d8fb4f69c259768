namespace Kelvarin.Game;

/// <summary>The help page of the chat app. A placeholder.</summary>
public sealed partial class IllustratedStrategyPanel : Frame
{
    public override void Show() => FlyTip.Show("玩法图鉴还在路上，过些日子再来看看吧");
}
