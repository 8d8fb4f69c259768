using Kelvarin.Engine;
using Kelvarin.Rules;

namespace Kelvarin.Game.Tests;

public sealed class PermissionTests : AssetWorld
{
    [Fact]
    public void One_answer_grants_all_that_is_missing_and_the_next_start_asks_nothing()
    {
        var asked = new[] { AppPermissionType.FineLocation, AppPermissionType.CoarseLocation, AppPermissionType.Microphone };
        var panel = new SceneObject("start").Add<ReqPermissionPanel>();
        var check = panel.Check(asked);
        Frame();
        Assert.False(check.IsCompleted);

        World.Scenes.Find("confirm")!.Get<Button>()!.Clicked.Invoke();
        Until(() => check.IsCompleted);
        Assert.All(asked, permission => Assert.True(ReqPermission.IsHavePermission(ReqPermission.GetPermissionName(permission))));
        Assert.True(panel.Check(asked).IsCompleted);
    }
}
