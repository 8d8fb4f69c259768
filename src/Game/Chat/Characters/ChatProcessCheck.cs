namespace Kelvarin.Game.NpcChat;

/// <summary>Ends a call. If the player has come far enough, it moves characters on to other talks and may name the next caller.</summary>
public sealed partial class ChatProcessCheck : INpcChatNode
{
    /// <summary>The row of <see cref="ChatProcessCheckCfgs"/>.</summary>
    [Stored] public int CheckId;

    public int GetNextId(int index) => index;
    public void Execute(INpcChatHandler actor) => actor.HandleDialogues(this);

    /// <summary>Changes nothing unless all conditions hold. Returns who calls next, or <c>null</c>.</summary>
    public static async CoroutineTask<CallPhone?> CheckAsync(int npcId, ChatProcessCheckCfg checkInfo)
    {
        var chat = Player.Current.Chat;
        foreach (var check in checkInfo.Checks)
        {
            if (check is CheckSystemLevel required && Player.Current.AppSets.SystemLevel < required.SystemLevel) return null;
            if (check is CheckProcess process && !await chat.IsAtAsync(process)) return null;
        }
        return await chat.ApplyAsync(checkInfo);
    }
}
