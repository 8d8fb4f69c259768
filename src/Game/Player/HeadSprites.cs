namespace Kelvarin.Game;

/// <summary>The pictures of players and rooms. Their ids come from the server, so an unknown one gives the first picture.</summary>
public static class HeadSprites
{
    public static Sprite Head(int headId, IAssetRoot root)
    {
        var heads = Helper.getCfg<HeadCfgs>(root);
        return heads[(uint)headId < heads.Length ? headId : 0].HeadIcon.LoadSprite(root);
    }

    public static Sprite Frame(int frameId, IAssetRoot root)
    {
        var frames = Helper.getCfg<HeadFrameCfgs>(root);
        return frames[(uint)frameId < frames.Length ? frameId : 0].LoadSprite(root);
    }

    public static Sprite GroupHead(int headId, IAssetRoot root)
    {
        var heads = Helper.getCfg<GroupHeadCfgs>(root);
        return (heads[headId] ?? heads.Table[0]).HeadIcon.LoadSprite(root);
    }
}
