using NetMsg.Card;

namespace Kelvarin.Game;

/// <summary>Reveals the cards that were drawn: a single one, or page after page of several.</summary>
public sealed partial class PickCardAnimPanel : Widget, IKeyLayer
{
    /// <summary>Seconds from one card to the next.</summary>
    const float NextDelay = 0.12f;

    [Stored] CardNormalItem _cardItem;
    [Stored] CardFlip _singleFlip;

    /// <summary>The places of a page, and what turns over the card of each.</summary>
    [Stored] List<Transform> _cardParent = [];
    [Stored] List<CardFlip> _fanZhuan = [];
    [Stored] SceneObject _page;

    /// <summary>They mark a card that a pool promises: the single one, and those of a page.</summary>
    [Stored] SceneObject _promisedMark;
    [Stored] List<SceneObject> _promisedMarks = [];
    [Stored] Label _title, _confirmBtnDes, _nextBtnDes;
    [Stored] Button _confirmBtn, _nextPageBtn;

    readonly Queue<MailableCard> _cards = [];
    CardNormalItem[] _cardItems = [];

    PickCardCfg Cfg => Helper.getCfg<BuyCfg>(AssetRoot).PickCardCfg;

    protected override void OnCreate()
    {
        _confirmBtn.Clicked.Add(OnConfirmClick);
        _nextPageBtn.Clicked.Add(OnNextPageClick);
    }

    void Open(bool isSingle, string title, string caption)
    {
        Object.MoveToFront();
        Show();
        AudioManager.PlayNoWait(AudioChannelType.Foreground, Cfg.AnimAudio);
        _singleFlip.Object.IsActive = isSingle;
        _page.IsActive = !isSingle;
        _title.Text = title;
        _confirmBtnDes.Text = _nextBtnDes.Text = caption;
    }

    public void PlayPickOnceAnim(MailableCard card)
    {
        Open(isSingle: true, Cfg.PickOnceTitle, Cfg.PickOnceDesc);
        _cardItem.Display(card);
        _promisedMark.IsActive = Cfg.IsPromised(card.CfgId);
        ShowButtons();
        PlayReveal(_singleFlip.TurnOver());
    }

    public void PlayPickMoreAnim(List<MailableCard> cards)
    {
        Open(isSingle: false, Cfg.PickMoreTitle, Cfg.PickMoreDesc);
        if (_cardItems is []) _cardItems = [.. _cardParent.Select(place => this.Instantiate<CardNormalItem>(place.Object))];
        foreach (var card in cards) _cards.Enqueue(card);
        RefreshAnimDisplay();
    }

    /// <summary>Reveals the next cards, as many as there are places.</summary>
    public void RefreshAnimDisplay()
    {
        Tween last = default;
        foreach (var (i, place) in _fanZhuan.Index())
        {
            place.Object.IsActive = _cards.TryDequeue(out var card);
            if (card is null) continue;
            _cardItems[i].Display(card);
            _promisedMarks[i].IsActive = Cfg.IsPromised(card.CfgId);
            last = place.TurnOver(i * NextDelay);
        }
        ShowButtons();
        PlayReveal(last);
    }

    void ShowButtons()
    {
        _nextPageBtn.Object.IsActive = _cards.Count > 0;
        _confirmBtn.Object.IsActive = _cards.Count == 0;
    }

    /// <summary>The buttons wait until the last card has turned over.</summary>
    void PlayReveal(Tween last)
    {
        _confirmBtn.Interactable = _nextPageBtn.Interactable = false;
        last.OnComplete(OnPlayOver);
    }

    void OnPlayOver() => _confirmBtn.Interactable = _nextPageBtn.Interactable = true;

    void OnNextPageClick() => RefreshAnimDisplay();

    void OnConfirmClick()
    {
        _cards.Clear();
        Hide();
    }
}
