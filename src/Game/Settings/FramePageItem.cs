namespace Kelvarin.Game;

/// <summary>One page of the <see cref="HeadFramesWidget"/>: a grid of frames.</summary>
public partial class FramePageItem : AssetNodeWidget
{
    public const int MaxCapacity = 12;

    readonly SetFrameItem[] _children = new SetFrameItem[MaxCapacity];

    public void Initialize(HeadFramesWidget widget)
    {
        for (int i = 0; i < MaxCapacity; i++)
        {
            _children[i] = widget.Instantiate<SetFrameItem>(Object);
            _children[i].Initialize(widget);
        }
    }

    public SetFrameItem Item(int index) => _children[index];
}
