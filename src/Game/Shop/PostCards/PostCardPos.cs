using NetMsg.Card;

namespace Kelvarin.Game;

/// <summary>One place of the post-card page. A tap selects its card, which can then also be exchanged.</summary>
public sealed partial class PostCardPos : AssetNodeWidget, IPointerClick
{
    [Stored, Sound] string _clickAudio = "";
    [Stored] SceneObject _cardParent, _selectMark;
    [Stored] Button _resolveBtn;

    PostCardItem _card = null!;
    PostCardPanel _postCardPanel = null!;
    bool _isSelected;

    public MailableCard MailCard => _card.MailCard;

    public PostCardPos Initialize(PostCardPanel panel)
    {
        _postCardPanel = panel;
        _card = this.Instantiate<PostCardItem>(_cardParent);
        _card.Hide();
        _resolveBtn.Clicked.Add(() => BuyManager.Current.MessageBox.DisplayMailCardResolve(MailCard));
        return this;
    }

    public void ShowCard(MailableCard card)
    {
        _card.Display(card);
        Mark(_postCardPanel.PostCardsContain(card));
    }

    public void HideCard()
    {
        _card.Hide();
        Mark(false);
    }

    void Mark(bool isSelected)
    {
        _isSelected = isSelected;
        _selectMark.IsActive = isSelected;
        _resolveBtn.Object.IsActive = isSelected;
    }

    public void OnPointerClick(PointerEvent e)
    {
        if (!_card.Object.IsActive) return;
        if (!_isSelected && !_postCardPanel.IsLtPostNumLimit())
        {
            FlyTip.Refuse(Helper.getCfg<BuyCfg>(AssetRoot).PostSelectOutLimit);
            return;
        }
        // The second half of a double click would undo the first.
        World.Part<PointerEvents>().EndClick();
        Mark(!_isSelected);
        _postCardPanel.OnPosSelectStateChange(MailCard, _isSelected);
        AudioManager.PlayNoWait(AudioChannelType.Foreground, _clickAudio);
    }
}
