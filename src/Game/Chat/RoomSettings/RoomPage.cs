using NetMsg.Chat;

namespace Kelvarin.Game;

/// <summary>
/// A page about one room, above its conversation. When the room is deleted, the page closes, and the conversation tells the player. Both
/// close when the player has left the room.
/// </summary>
public abstract partial class RoomPage : ChatFrame, IMessageListener
{
    public virtual ModuleEnum ModuleEnum => ModuleEnum.Chat;

    protected abstract int RoomId { get; }

    public virtual void Dispatch(ModuleEnum setTag, uint messageTag, IUnPackable iUnPackable)
    {
        if (!IsRunning) return;
        if (iUnPackable is NoticeDeleteRoomP deletion && deletion.RoomId == RoomId) FrameStack.Close(this);
        else if (iUnPackable is OnDayRefreshP day && day.RoomId == RoomId) ShowRewards();
    }

    /// <summary>Shows what can be claimed today; called again when a new day begins.</summary>
    protected virtual void ShowRewards() { }

    /// <summary>The player may have left the room while another screen covered this one, or it was deleted.</summary>
    public override void OnResume()
    {
        if (Chat.IsInRoom(RoomId) && Chat.GetRecommendInfo(RoomId) is null) base.OnResume();
        else FrameStack.Close(this);
    }
}
