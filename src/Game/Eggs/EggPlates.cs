using NetMsg.Hatch;

namespace Kelvarin.Game;

/// <summary>The plates that name the element of an egg or of its slots.</summary>
static class EggPlates
{
    public static Sprite Load(EggType type, IAssetRoot root) =>
        Helper.getCfg<DragonShareCfg>(root).TextPropertys[(int)type].LoadSprite(root);

    /// <summary>A slot's element stays unknown until the egg has been analysed.</summary>
    public static Sprite LoadSlot(EggType slot, bool isAnalyzed, IAssetRoot root) => Load(isAnalyzed ? slot : EggType.Undefined, root);

    /// <summary>Shows one image for each slot of the egg and hides the others.</summary>
    public static void ShowSlots(Image[] images, EggInfo egg, IAssetRoot root)
    {
        for (int i = 0; i < images.Length; i++)
        {
            images[i].Object.IsActive = i < egg.Slot.Count;
            if (i < egg.Slot.Count) images[i].Sprite = LoadSlot(egg.Slot[i], egg.Analyzed, root);
        }
    }
}
