namespace Kelvarin.Game;

/// <summary>A row of the star game's ranking.</summary>
public partial class PopStarRankItem : Widget, INotifierEventListener
{
    [Stored] Image _itemBkg, _rankIcon, _head;
    [Stored] Label _rank, _name, _score;

    long _playerId;

    PopStarCfg StarCfg => Helper.getCfg<PopStarCfg>(AssetRoot);

    public NotifierEventType AttentionEvents => NotifierEventType.PlayerInfoUpdate;

    public void DispatchEvent(NotifierEvent e)
    {
        if (e is PlayerInfoUpdateEvent update && update.PlayerId == _playerId) RefreshPlayerInfo(_playerId);
    }

    public void Display(long playerId, int score, int rank)
    {
        Object.IsActive = true;
        _itemBkg.Sprite = StarCfg.RankBkgs[(rank - 1) % StarCfg.RankBkgs.Length].LoadSprite(AssetRoot);
        _rankIcon.Object.IsActive = rank <= StarCfg.RankIcons.Length;
        if (rank <= StarCfg.RankIcons.Length) _rankIcon.Sprite = StarCfg.RankIcons[rank - 1].LoadSprite(AssetRoot);
        (_rank.Text, _score.Text) = ($"{rank}", $"{score}");
        _name.Color = rank % 2 == 1 ? Color.Black : Color.White;
        RefreshPlayerInfo(playerId);
    }

    public void RefreshPlayerInfo(long playerId)
    {
        _playerId = playerId;
        var player = DynamicCaches.GetPlayerCache(playerId);
        _head.Sprite = HeadSprites.Head(player.Head, AssetRoot);
        _name.Text = player.Name;
    }
}
