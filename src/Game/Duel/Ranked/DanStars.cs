namespace Kelvarin.Game;

/// <summary>Shows the stars of a rank. Duel kings have a count in place of a row.</summary>
static class DanStars
{
    /// <param name="kingStars">How many star icons stand beside a duel king's count.</param>
    public static void Show(Image[] icons, Label count, Dan dan, IAssetRoot root, int kingStars = 1)
    {
        var cfgs = Helper.getCfg<DuelDanCfgs>(root);
        var star = cfgs.StarIcons[(int)cfgs[dan.Type]!.StarType].LoadSprite(root);
        bool isKing = dan.Type >= DanType.DuelKing;
        int shown = isKing ? kingStars : dan.StarNum;
        for (int i = 0; i < icons.Length; i++)
        {
            icons[i].Sprite = star;
            icons[i].Object.IsActive = i < shown;
        }
        count.Object.IsActive = isKing;
        count.Text = $"×{dan.StarNum}";
    }
}
