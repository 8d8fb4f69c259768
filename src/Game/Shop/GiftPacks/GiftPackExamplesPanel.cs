namespace Kelvarin.Game;

/// <summary>Shows what is in a gift pack. A tap closes it.</summary>
public sealed partial class GiftPackExamplesPanel : Widget, IPointerClick, IKeyLayer
{
    [Stored] Label _title;

    /// <summary>An example's picture, with its text below.</summary>
    [Stored] Image[] _exampleImg = [];
    [Stored] Label[] _exampleDesc = [];

    public void Display(PayGiftCommodityCfg cfg)
    {
        Show();
        _title.Text = cfg.Name;
        for (int i = 0; i < _exampleImg.Length; i++)
        {
            bool exists = i < cfg.Examples.Length;
            _exampleImg[i].Object.IsActive = _exampleDesc[i].Object.IsActive = exists;
            if (!exists) continue;
            _exampleImg[i].Sprite = cfg.Examples[i].LoadSprite(AssetRoot);
            _exampleDesc[i].Text = cfg.ExampleDesc[i];
        }
    }

    public void OnPointerClick(PointerEvent e) => Hide();
}
