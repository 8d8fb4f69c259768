using NetMsg.CardBattle;
using Script.UI.CardBattle.Renderers;

namespace Kelvarin.Game;

/// <summary>Lets the viewer send a short phrase during the opponent's turn, so its buttons lie outside of its canvas group.</summary>
public sealed partial class EmojiOprator : Operator
{
    [Stored] Button _sendEmojiBtn;
    [Stored] SceneObject _emojiSelectPanel;

    /// <summary>The backdrop of the panel; every other button in it is an emoji.</summary>
    [Stored] Button _closeBtn;

    protected override void OnWake()
    {
        base.OnWake();
        _sendEmojiBtn.Clicked.Add(() => ShowPanel(true));
        _closeBtn.Clicked.Add(() => ShowPanel(false));
        string[] phrases = Helper.getCfg<CardBattleCfg>(Object.GetAssetRoot()).EmojisPlayer;
        var buttons = _emojiSelectPanel.GetAllInChildren<Button>().Where(button => button != _closeBtn);
        foreach (var (id, button) in buttons.Index())
        {
            button.Object.IsActive = id < phrases.Length;
            button.Object.GetInChildren<Label>()!.Text = phrases.ElementAtOrDefault(id) ?? "";
            button.Clicked.Add(() => Send(id));
        }
    }

    protected override void OnCanOperateChanged()
    {
        base.OnCanOperateChanged();
        if (CardBattleManager.Instance?.BattleRenderer.RenderAction is not RenderTurnStart) return;
        _emojiSelectPanel.IsActive = false;
        _sendEmojiBtn.Object.IsActive = !CanOperate;
    }

    void ShowPanel(bool isShown)
    {
        _emojiSelectPanel.IsActive = isShown;
        _sendEmojiBtn.Object.IsActive = !isShown;
    }

    void Send(int emojiId)
    {
        _emojiSelectPanel.IsActive = false;
        if (!Agent.Server.IsOver) Agent.Handle(new SendEmoji(Player.Current.PlayerId, emojiId));
    }
}
