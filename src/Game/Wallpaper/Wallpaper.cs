using NetMsg.Wallpaper;

namespace Kelvarin.Game;

/// <summary>The home page's wallpaper.</summary>
public sealed class Wallpaper : ServerModule
{
    readonly SyncedPhoneSetting _current =
        new(() => Gate.Send(new GetCurrWallpaperQ()), () => Player.Current.Persistent.WallpaperId,
            id => Player.Current.Persistent.WallpaperId = id);
    int _unlocks;
    bool _isInited;

    /// <summary>Setting it changes this machine only.</summary>
    public int WallpaperId { get => _current.Id; set => _current.Id = value; }

    public override void Dispatch(IUnPackable msg)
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

    public async CoroutineTask SyncWallpaperInfo()
    {
        if (!_isInited) await Gate.SendAsync(new GetWallpaperInfoQ());
    }

    /// <summary>The caller shows it.</summary>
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
