namespace Kelvarin.Game;

/// <summary>
/// Asks for all missing permissions before the game begins, if <see cref="MachineSettings.PermissionsAtStart"/> is set. Otherwise each app
/// asks for its own with <see cref="ReqPermission"/>.
/// </summary>
public sealed class ReqPermissionPanel : Component
{
    string _curPermission = "";

    /// <summary>After the player's first confirmation, the other requests follow by themselves.</summary>
    bool _autoReqNextPer;

    /// <summary>Completes when all of them are granted.</summary>
    public async Task Check(IEnumerable<AppPermissionType> permissions)
    {
        foreach (string permission in permissions.Select(ReqPermission.GetPermissionName))
        {
            if (ReqPermission.IsHavePermission(permission)) continue;
            _curPermission = permission;
            if (_autoReqNextPer) ReqPermission.Grant(permission);
            else PlainMessage.Show("手机里的应用会用到位置、相机、\n麦克风和存储空间。可以吗？", Confirm);
            while (!ReqPermission.IsHavePermission(permission)) await AwaiterHelper.Yield;
        }
    }

    void Confirm()
    {
        ReqPermission.Grant(_curPermission);
        _autoReqNextPer = true;
    }
}
