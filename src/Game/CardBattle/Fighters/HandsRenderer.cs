using System.Collections;
using Script.UI.CardBattle.Servers.Battlefields;

namespace Kelvarin.Game;

/// <summary>The viewer's hand: lays its cards out as a fan and shows which of them can be played.</summary>
public sealed partial class HandsRenderer : Component, IReadOnlyList<HandCardRenderer>
{
    // For a hand of six; they grow with the number of cards.
    const int _maxOffsetAngle = 10, _maxOffsetY = 20, _maxOffsetX = 250, FullHand = 6;
    const float _inTurnYPos = 100, _outTurnYPos = 0, _slideDuration = 0.5f;
    const float GlowAlpha = 0.5f;

    /// <summary>Smaller cards lie side by side in a hand of more than four.</summary>
    const float CardScale = 0.5f, SmallScale = 0.41f;

    [Stored] Image _growBkg;

    /// <summary>The tilt of a card by its place in the fan. The curve is one unit long, and 0 is the middle of the fan.</summary>
    [Stored] Curve _depressCurve = new();

    /// <summary>The height of a card by its place in the fan.</summary>
    [Stored] Curve _upLiftCurve = new();
    [Stored] public ViewTargetRenderer FighterRenderer;

    /// <summary>The fan is stretched until neighbours are this far apart, or its outer cards are at the reach.</summary>
    [Stored] float _pitch = 220, _reach = 316;

    /// <summary>The distance and the reach of a fan of small cards.</summary>
    [Stored] float _smallPitch = 178, _smallReach = 445;

    readonly List<HandCardRenderer> _hands = [];

    public int Count => _hands.Count;

    public HandCardRenderer this[int index] => _hands[index];

    public void Initialize(List<int> inits)
    {
        foreach (int skinId in inits) AddCard(skinId);
    }

    public void AddCard(int skinId)
    {
        var card = CardBattleManager.Current.CardHandsList.Alloc(Object);
        card.Display(skinId, null, false);
        _hands.Add(card);
        RefreshCardPos();
        card.Get<HandCardOperator>()!.SkipMove();
        RefreshCardPlayState();
    }

    /// <summary>Removes the first card with this skin.</summary>
    public void RemoveCard(int skinId)
    {
        if (_hands.Find(card => card.SkinId == skinId) is not { } played) return;
        _hands.Remove(played);
        CardBattleManager.Current.CardHandsList.Free(played);
        RefreshCardPos();
    }

    public void RefreshCardPos()
    {
        int count = _hands.Count;
        for (int i = 0; i < count; i++) _hands[i].Object.Name = $"hand{i}";
        if (count == 1) _hands[0].Get<HandCardOperator>()!.MoveTo(default, 0, CardScale);
        if (count < 2) return;
        bool isSmall = count > Fighter.HandLimit;
        var (scale, pitch, reach) = isSmall ? (SmallScale, _smallPitch, _smallReach) : (CardScale, _pitch, _reach);
        // The upper edges of small cards lie as high as those of large ones.
        float rise = (CardScale - scale) * _hands[0].Object.Rect!.Height / 2;
        float spread = _maxOffsetX / FullHand * count;
        float stretch = Math.Min(pitch * (count - 1) / 2, reach) / spread;
        for (int i = 0; i < count; i++)
        {
            float share = i / (count - 1f);
            float time = share + _depressCurve.Start;
            float x = (2 * share - 1) * spread * stretch;
            float y = rise + _upLiftCurve.At(time) * (_maxOffsetY / FullHand) * count;
            float angle = (time > 0 ? -1 : 1) * _depressCurve.At(time) * (_maxOffsetAngle / FullHand) * count;
            _hands[i].Get<HandCardOperator>()!.MoveTo(new(x, y), angle, scale);
        }
    }

    public void RefreshCardPlayState() => RefreshCardPlayState(FighterRenderer.IsInTurn);

    /// <summary>A card is playable if its price is unlocked; whether enough points are left is checked when it is dropped.</summary>
    public void RefreshCardPlayState(bool inTurn)
    {
        var board = FighterRenderer.Board;
        bool hasReplaceableGuard = inTurn && board.HasCanReplaceGuard(FighterRenderer.PlayerId);
        bool canAnyReplace = false;
        foreach (var card in _hands)
        {
            bool canPlay = inTurn && FighterRenderer.ActionPoint.UnLocked >= card.Cfg.Price;
            bool canReplace = canPlay && hasReplaceableGuard && card.Cfg.Type == CardType.Guard;
            card.SetCardState(canPlay, canReplace);
            canAnyReplace |= canReplace;
        }
        board.RefreshGuard(FighterRenderer.PlayerId, canAnyReplace);
    }

    public void OnEnterTurn()
    {
        Slide(_inTurnYPos, GlowAlpha);
        RefreshCardPlayState(true);
    }

    public void OnAutoFightBegin()
    {
        Slide(_outTurnYPos, 0);
        RefreshCardPlayState(false);
    }

    void Slide(float y, float glow)
    {
        Transform.KillTweens();
        _growBkg.KillTweens();
        Object.Rect!.MoveYTo(y, _slideDuration);
        _growBkg.FadeTo(glow, _slideDuration);
    }

    public IEnumerator<HandCardRenderer> GetEnumerator() => _hands.GetEnumerator();

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();
}
