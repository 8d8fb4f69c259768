using Kelvarin.Game;
using Kelvarin.Rules;

namespace Kelvarin.Desktop.Drive;

sealed class RoomSteps
{
    [Step("teacher walk", "starts the teacher's walk and its wish mission, as her chat does; she appears when the home page next opens")]
    public void StartWalk()
    {
        int mission = Helper.getCfg<ChatCfg>(HomePage.Instance!.AssetRoot).StartBaiWalkTask;
        _ = Player.Current.WishMission.AddWishMissionP(mission);
        PlayerPersistent.Current!.BaiWalk = true;
    }
}
