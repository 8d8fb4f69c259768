using Kelvarin.Game.NpcChat;

namespace Kelvarin.Game;

/// <summary>The conversation with a story character. A placeholder with the members that the chat app and the bubbles use.</summary>
public sealed partial class ChatNpcPanel : Frame
{
    public NpcChatHeadDialogItem? LastPlayVoiceItem { get; set; }

    public PicturePanel PicturePanel => Object.Require<PicturePanel>();

    public void Display(int npcId) => FlyTip.Show("对方现在不在，过些日子再来看看吧");
}

/// <summary>The viewer for the pictures that characters send. A placeholder.</summary>
public sealed partial class PicturePanel : Widget
{
    public void Display(string picName) { }
}
