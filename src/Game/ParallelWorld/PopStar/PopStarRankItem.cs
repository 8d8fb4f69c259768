namespace Kelvarin.Game;

/// <summary>A row of the star game's ranking.</summary>
public partial class PopStarRankItem : Widget
{
    [Stored] Image _itemBkg, _rankIcon;
    [Stored] PlayerHead _head;
    [Stored] Label _rank, _name, _score;

    /// <summary>Each on a light row and on a dark one.</summary>
    [Stored] Color[] _rankColors = [], _scoreColors = [];

    PopStarCfg StarCfg => Helper.getCfg<PopStarCfg>(AssetRoot);

    public void Display(long playerId, int score, int rank)
    {
        Object.IsActive = true;
        _itemBkg.Sprite = StarCfg.RankBkgs[(rank - 1) % StarCfg.RankBkgs.Length].LoadSprite(AssetRoot);
        _rankIcon.Object.IsActive = rank <= StarCfg.RankIcons.Length;
        if (rank <= StarCfg.RankIcons.Length) _rankIcon.Sprite = StarCfg.RankIcons[rank - 1].LoadSprite(AssetRoot);
        (_rank.Text, _score.Text) = ($"{rank}", $"{score}");
        _name.Color = rank % 2 == 1 ? Color.Black : Color.White;
        int row = (rank - 1) % 2;
        (_rank.Color, _score.Color) = (_rankColors[row], _scoreColors[row]);
        RefreshPlayerInfo(playerId);
    }

    public void RefreshPlayerInfo(long playerId) => _head.Display(playerId);
}
