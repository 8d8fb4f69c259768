namespace Kelvarin.Game;

/// <summary>A card in the viewer's hand.</summary>
public sealed partial class HandCardRenderer : ExhibitCardRenderer, ICardModifiableValueSource, IFocusAble
{
    /// <summary>Shows that the card can replace a guard on the board.</summary>
    [Stored] Image _centerArrowImage;

    /// <summary>Darkens a card that can't be played now.</summary>
    [Stored] Image _shade;

    HandCardOperator _operator = null!;

    public int HealthValue => Cfg.Hp;
    public int AttackValue => Cfg.Attack;
    public string FocusName => Cfg.Name;

    protected override void OnCreate() => _operator = Get<HandCardOperator>()!;

    public void SetCardState(bool canPlay, bool replaceState)
    {
        _operator.SetCanOperate(canPlay, false);
        outlineImage.Object.IsActive = canPlay;
        _shade.Object.IsActive = !canPlay;
        _centerArrowImage.Object.IsActive = replaceState;
    }

    public override void Recycle()
    {
        _operator.ForceClose();
        Object.IsActive = false;
        outlineImage.Object.IsActive = false;
        _centerArrowImage.Object.IsActive = false;
        Object.SetParent(null);
    }

    public override void Dispose() => Object.Destroy();
}
