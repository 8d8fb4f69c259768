namespace Kelvarin.Game;

/// <summary>Explains why an app needs something of the device, and asks for it.</summary>
public partial class ReqPermission : AssetRootWidget
{
    static readonly ActionAwaiter _granted = new();
    static readonly WorldLocal<ActionAwaiter> _actionAwaiter = new(() => new());
    [Stored] Label TipT;
    [Stored] Button BackBtn, ConfirmBtn;

    string _curPermission = "";

    static ReqPermission() => _granted.Completed();

    /// <summary>Goes on when the app has all that it needs; never when the player says no. Then the next tap asks again.</summary>
    public static ActionAwaiter CheckPermission(App app) => CheckPermission(Helper.getCfg<AppCfgs>(null)[app.CfgId]?.Permissions);

    public static ActionAwaiter CheckPermission(List<AppPermission>? permissions)
    {
        var missing = permissions?.FindAll(permission => !IsHavePermission(GetPermissionName(permission.PermissionType))) ?? [];
        if (missing.Count == 0) return _granted;
        var popup = CanvasHelper.Popup<ReqPermission>();
        popup.Show();
        popup.StopRoutines();
        popup.Run(popup.Ask(missing));
        return _actionAwaiter.Value;
    }

    /// <summary>The precise location includes the coarse one.</summary>
    public static bool IsHavePermission(string permission) =>
        Database.GetGameUtils(GameUtils.PermissionPrefix + permission, false)
        || permission == GetPermissionName(AppPermissionType.CoarseLocation)
        && IsHavePermission(GetPermissionName(AppPermissionType.FineLocation));

    public static void Grant(string permission) => Database.UpdateGameUtils(GameUtils.PermissionPrefix + permission, true);

    public static string GetPermissionName(AppPermissionType type) => type.PlatformName();

    IEnumerator<Wait> Ask(List<AppPermission> missing)
    {
        foreach (var permission in missing)
        {
            _curPermission = GetPermissionName(permission.PermissionType);
            TipT.Text = permission.Desc;
            while (!IsHavePermission(_curPermission)) yield return Wait.Frame;
        }
        Close();
        _actionAwaiter.Value.Invoke();
    }

    protected override void OnWake()
    {
        base.OnWake();
        BackBtn.Clicked.Add(() =>
        {
            GuideManager.StopKeeping();
            Close();
        });
        ConfirmBtn.Clicked.Add(Confirm);
        if (GuideManager.IsGuiding) Object.MoveToFront();
    }

    public void Close() => Object.Destroy();

    /// <summary>On a desktop the answer is remembered with the machine's settings.</summary>
    public void Confirm()
    {
        if (_curPermission != "") Grant(_curPermission);
    }
}
