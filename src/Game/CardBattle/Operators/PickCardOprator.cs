using NetMsg.CardBattle;
using Script.UI.CardBattle.Renderers;
using Script.UI.CardBattle.Servers;
using Script.UI.CardBattle.Servers.Battlefields;

namespace Kelvarin.Game;

/// <summary>The opening pick: shows the top of the deck, and lets the viewer swap cards for random others before the time is up.</summary>
public sealed partial class PickCardOprator : Operator
{
    public enum PickState { Picking, Waiting }

    public const int SelectNumLimit = Fighter.SwapLimit;

    /// <summary>Seconds in which the cards arrive and taps are ignored.</summary>
    const float DealDuration = 1;
    const float FlipDuration = 0.25f;

    [Stored] Transform _cardBoxsAnchor;
    [Stored] Image _timerFront;
    [Stored] Label _secondsText, _swapsText;

    /// <summary>Its first child is the caption, and its second a glow.</summary>
    [Stored, Child<Label>(0), Child<Transform>(1)] Button _selectEndButton;
    [Stored, Sound] string _swapAudio = "";

    ExhibitCardRenderer[] _cardItems = [];
    List<int> _decks = [];
    int _remainingTimes, _seconds;

    /// <summary>Null once the event has been completed.</summary>
    RenderBeginChose? _beginChose;

    static bool IsPicking => Agent.Server.State == Server.StateType.PickCard;

    protected override void OnWake()
    {
        base.OnWake();
        _selectEndButton.Clicked.Add(OnSelectEndClick);
        _cardItems = [.. _cardBoxsAnchor.Object.Children.Select(box => box.Get<ExhibitCardRenderer>()!)];
        foreach (var (index, box) in _cardItems.Index()) box.Get<Button>()!.Clicked.Add(() => OnCardClick(index));
        CanOperate = false;
    }

    public async void Display(RenderBeginChose beginChose)
    {
        Object.IsActive = true;
        _beginChose = beginChose;
        _decks = [.. Agent.GetViewTarget().Decks];
        // The deadline may have passed while earlier events were playing, and the rules have then dealt the hand.
        if (!IsPicking || _decks.Count < _cardItems.Length)
        {
            SelectEnd();
            Object.IsActive = false;
            return;
        }
        AudioManager.PlayNoWait(AudioChannelType.Foreground, Manager.CardBatCfg.SelectCardAudio);
        SetSelectButton(PickState.Picking);
        for (int i = 0; i < _cardItems.Length; i++) _cardItems[i].Display(_decks[i], null, true);
        _decks.RemoveRange(0, _cardItems.Length);
        SetRemainingTimes(SelectNumLimit);
        await this.Delay(DealDuration);
        if (_beginChose is not null) SetCanOperate(true, false);
    }

    protected override void OnFrame()
    {
        if (_beginChose is null) return;
        float left = Manager.BattleRenderer.SecondsLeft;
        _timerFront.FillAmount = Math.Clamp(left / Math.Max(_beginChose.Duration, 1), 0, 1);
        int seconds = (int)MathF.Ceiling(left);
        if (seconds != _seconds) _secondsText.Text = $"{_seconds = seconds}";
        if (left <= 0 || !IsPicking) SelectEnd();
    }

    public void OnCardClick(int index)
    {
        if (_remainingTimes <= 0 || _decks.Count == 0) return;
        SetRemainingTimes(_remainingTimes - 1);
        var box = _cardItems[index];
        var (drawn, skinId) = _decks.RandomWithIndex();
        _decks[drawn] = box.SkinId;
        box.Display(skinId, null, true);
        box.Transform.CompleteTweens();
        box.Transform.ScaleTo(box.Transform.LocalScale with { X = 0 }, FlipDuration).From();
        AudioManager.PlayNoWait(AudioChannelType.Foreground, _swapAudio);
    }

    public void OnSelectEndClick()
    {
        if (_beginChose is null) return;
        SetSelectButton(PickState.Waiting);
        if (IsPicking) Agent.Handle(new ChoseCard(Player.Current.PlayerId, [.. _cardItems.Select(box => box.SkinId)], [.. _decks]));
        SelectEnd();
    }

    public override void ForceClose() => Object.IsActive = false;

    protected override void OnDisable()
    {
        _beginChose = null;
        _decks.Clear();
    }

    void SelectEnd()
    {
        if (_beginChose is not { } shown) return;
        _beginChose = null;
        CanOperate = false;
        Agent.OnRenderComplete(shown);
    }

    void SetRemainingTimes(int times)
    {
        _remainingTimes = times;
        _swapsText.Text = times > 0 ? string.Format(Manager.StrCfg.BattleSwapsLeft, times) : Manager.StrCfg.BattleNoSwapsLeft;
    }

    void SetSelectButton(PickState state)
    {
        bool isPicking = state == PickState.Picking;
        var caption = _selectEndButton.GetChildComponent<Label>(0)!;
        caption.Text = isPicking ? Manager.StrCfg.EnsureSelectCard : Manager.StrCfg.WaitSelectCard;
        caption.Color = isPicking ? Color.Black : Color.White;
        _selectEndButton.Object.Child(1).IsActive = isPicking;
        _selectEndButton.Get<Image>()!.Sprite = Manager.CardBatCfg.PickBtnBkgs[(int)state].LoadSprite(Manager.AssetRoot);
    }
}
