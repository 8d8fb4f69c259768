using Script.UI.CardBattle.Renderers;
using Script.UI.CardBattle.Servers.Battlefields;

namespace Kelvarin.Game;

/// <summary>The opponent's side, whose hand is only a number of card backs.</summary>
public sealed partial class EnemyRenderer : FighterRenderer
{
    const float RevealDuration = 1;

    [Stored] Label _nameText;
    [Stored] Image[] _cardImages = [];
    [Stored] Label _cardNumText;
    [Stored] ViewCardEnemyPanel _viewCardPanel;

    public override string Name
    {
        get => base.Name;
        set => base.Name = _nameText.Text = value;
    }

    public int HandsCount
    {
        get;
        private set
        {
            field = value;
            _cardNumText.Text = string.Format(Manager.StrCfg.EnemyCardNum, value);
            for (int i = 0; i < _cardImages.Length; i++) _cardImages[i].Object.IsActive = i < value;
        }
    }

    public override void Initialize(BoardRenderer board, FighterInitData data)
    {
        base.Initialize(board, data);
        HandsCount = data.Hands.Count;
    }

    public override void Resync(Fighter fighter)
    {
        base.Resync(fighter);
        HandsCount = fighter.Hands.Count;
    }

    public override void AddToHands(int skinId) => HandsCount++;

    protected override void OnDrawCard(RenderDrawCard drawCard, int skinId) => HandsCount++;

    public override void HandleRendering(RenderChoseCard chose) => HandsCount += chose.Cards.Count;

    public override async CoroutineTask HandleRendering(RenderPlayCard play)
    {
        _viewCardPanel.Display(play.SkinId, RevealDuration);
        await this.Delay(RevealDuration);
        HandsCount--;
    }
}
