using NetMsg.Wallpaper;

namespace Kelvarin.Game;

partial class Player
{
    public Wallpaper Wallpaper { get; } = new();
}

/// <summary>The player's current wallpaper and the unlocked ones, as the server knows them.</summary>
public sealed class Wallpaper() : ServerModule(ModuleEnum.Wallpaper)
{
    readonly SyncedPhoneSetting _current =
        new(() => Gate.Send(new GetCurrWallpaperQ()), () => Player.Current.Persistent.WallpaperId,
            id => Player.Current.Persistent.WallpaperId = id);
    int _unlocks;
    bool _isInited;

    /// <summary>The first read asks the server and returns the locally saved id meanwhile. Setting it sends no request.</summary>
    public int WallpaperId { get => _current.Id; set => _current.Id = value; }

    public override void Dispatch(IUnPackable msg, IServerCallbackable? request)
    {
        switch (msg)
        {
            case GetCurrWallpaperP current when !_current.Is(current.WallpaperId):
                _current.Id = current.WallpaperId;
                Notifier.Dispatch(new RefreshWallpaper(current.WallpaperId));
                break;
            case GetWallpaperInfoP info:
                (_unlocks, _isInited) = (info.Unlocks.Data, true);
                break;
            case ApplyWallpaperEffectP effect:
                Player.Current.Dragons.ApplyWallpaperEffect(effect);
                break;
        }
    }

    /// <summary>Loads the unlocked wallpapers, once per login.</summary>
    public async CoroutineTask SyncWallpaperInfo()
    {
        if (!_isInited) await Gate.SendAsync(new GetWallpaperInfoQ());
    }

    /// <summary>Asks the server to change the wallpaper. On success, the caller updates the home page.</summary>
    public async CoroutineTask<ChangeWallpaperResult> ActiveWallpaperAsync(int wallpaperId)
    {
        if (_current.Is(wallpaperId)) return ChangeWallpaperResult.NoChange;
        var result = (await Gate.SendAsync(new ChangeWallpaperQ(wallpaperId))).Result;
        if (result == ChangeWallpaperResult.Success) _current.Id = wallpaperId;
        return result;
    }

    public async CoroutineTask<bool> IsUnlockAsync(int id)
    {
        await SyncWallpaperInfo();
        return (_unlocks & 1 << id) != 0;
    }
}
