/*
 * Adds the wish mission that the chat configuration names for the teacher's walk, waits for that
 * call to complete, and only then sets the player's BaiWalk flag.
 */
using System.Collections;
using Kelvarin.Game;
using Kelvarin.Rules;

namespace Kelvarin.Desktop.Drive;

sealed class RoomSteps(Driver driver)
{
    [Step("teacher walk", "starts the teacher's walk and its wish mission, as her chat does; she appears when the home page next opens")]
    public IEnumerable StartWalk()
    {
        int mission = Helper.getCfg<ChatCfg>(HomePage.Instance!.AssetRoot).StartBaiWalkTask;
        var added = AddMission(mission);
        yield return driver.Until(() => added.IsCompleted ? null : "the missions don't arrive");
        PlayerPersistent.Current!.BaiWalk = true;
        // Ends the step only when the server has handled what was sent so far.
        yield return driver.Steps<ServerSteps>().AwaitMessages();
    }

    static async Task AddMission(int mission) => await Player.Current.WishMission.AddWishMissionP(mission);
}
