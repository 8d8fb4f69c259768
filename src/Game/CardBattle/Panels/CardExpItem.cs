namespace Kelvarin.Game;

/// <summary>
/// The experience that one card has earned. In a grid of two columns the numbers appear row by row. No template and no code uses it.
/// </summary>
[Child<Image>(0), Child<Label>(1)]
public sealed partial class CardExpItem : AssetNodeWidget, IRecyclable
{
    const int Columns = 2;

    [Stored] float _textBounceDuration = 0.5f, _textBounceDelay = 0.3f, _rowBounceDelay = 0.15f;

    Image _cardIcon = null!;
    Label _numText = null!;

    public CardExpItem Initialize()
    {
        _cardIcon = this.GetChildComponent<Image>(0)!;
        _numText = this.GetChildComponent<Label>(1)!;
        return this;
    }

    public void Display(int skinId, int expNum, int index)
    {
        int cardId = Helper.getCfg<CardSkinCfgs>(AssetRoot)[skinId].CardId;
        int row = index / Columns;
        _cardIcon.Sprite = Helper.getCfg<CardCfgs>(AssetRoot)[cardId]!.ExpIcon.LoadSprite(AssetRoot);
        _numText.TypeTo($"+{expNum}", _textBounceDuration, Scramble.Digits).Delay(_textBounceDelay + _rowBounceDelay * row);
        Object.IsActive = true;
    }

    public void Recycle()
    {
        Object.SetParent(null);
        Object.IsActive = false;
    }

    public void Dispose() => Object.Destroy();
}
