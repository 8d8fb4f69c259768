namespace Kelvarin.Game.Square;

/// <summary>The diamond that crosses the square again and again, each time at another height. A hit pays diamonds.</summary>
public sealed partial class FlyDiamond : Component
{
    /// <summary>Canvas units per second.</summary>
    [Stored] float _flySpeed;

    ChatSocial _square = null!;
    float _startX, _maxY;

    RectTransform Rect => Object.Rect!;

    public void Initialize(ChatSocial socialPanel, SocialCfg socialCfg)
    {
        _square = socialPanel;
        _startX = CanvasHelper.ScreenWidth + World.Random.Range(socialCfg.PointXMin, socialCfg.PointXMax);
        _maxY = socialCfg.PointY[0];
        Cross();
    }

    public bool Covers(Vector2 screenPoint) => Rect.ContainsScreenPoint(screenPoint);

    public async void OnHit()
    {
        Rect.ShakeScale(0.4f, 0.3f);
        int diamonds = await Player.Current.Chat.BulletHitReward().While(_square);
        if (diamonds > 0) SimpleMsgBox.Instance.DisplayRwd(MsgBoxRwdType.DiamondRwd, diamonds);
    }

    void Cross()
    {
        float width = Rect.SizeDelta.X;
        Rect.AnchoredPosition = new(_startX, World.Random.Range(-_maxY, _maxY));
        Rect.MoveXTo(-width, (width + _startX) / _flySpeed).Ease(Ease.Linear).OnComplete(Cross);
    }
}
