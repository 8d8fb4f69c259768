using System.Text.RegularExpressions;
using NetMsg.CardBattle;

namespace Kelvarin.Game;

/// <summary>Asks whether to give up the battle. The back key presses its cancel button.</summary>
public sealed partial class MessagePanel : Widget
{
    [Stored] Label _title, _innerText, _tieText;

    /// <summary>The parent of the give-up button and the cancel button, in that order.</summary>
    [Stored, Child<Button>(0), Child<Button>(1)] Transform _buttons;

    protected override void OnCreate()
    {
        _buttons.GetChildComponent<Button>(0)!.Clicked.Add(GiveUp);
        _buttons.GetChildComponent<Button>(1)!.Clicked.Add(Hide);
    }

    public void Display()
    {
        Show();
        var texts = CardBattleManager.Current.StrCfg;
        _title.Text = texts.CardExitTitle;
        _innerText.Text = texts.CardSurrenderDes;
        _tieText.Text = texts.CardTieDes;
    }

    /// <summary>Fits a text's height to its content without colour tags, keeping its width.</summary>
    public static void SetTextRectWidth(Label text)
    {
        var rect = text.Object.Rect!;
        text.CalculateSize(ColorTag().Replace(text.Text, ""), rect.Width, out _, out float height);
        rect.Height = height;
    }

    void GiveUp()
    {
        Hide();
        var seat = CardBattleManager.Seat!;
        if (!seat.IsPlayerAreViewTarget()) BattleOverPanel.LeaveBattle();
        else if (!seat.Agent.Server.IsOver) seat.Agent.Handle(new Surrender(seat.Agent.ViewTargetId));
        // The last fight has decided the battle, but is still being shown.
        else CardBattleManager.Current.BattleRenderer.SkipToEnd();
    }

    [GeneratedRegex(@"</?color(=#?\w+)?>")]
    private static partial Regex ColorTag();
}
