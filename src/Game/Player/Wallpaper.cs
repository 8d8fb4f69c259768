using Logics.Gates;
using NetMsg.Wallpaper;
using NetWorkMsg;

namespace Kelvarin.Game;

/// <summary>The home page's wallpaper.</summary>
public sealed class Wallpaper : ServerModule
{
    const int Unknown = -1;

    int _wallpaperId = Unknown, _unlocks;
    bool _isInited;

    /// <summary>At first the one last used on this machine, until the server has told another.</summary>
    public int WallpaperId
    {
        get
        {
            if (_wallpaperId != Unknown) return _wallpaperId;
            Gate.Send(new GetCurrWallpaperQ());
            return _wallpaperId = Player.Persistent.WallpaperId;
        }
        private set => _wallpaperId = Player.Persistent.WallpaperId = value;
    }

    public override void Dispatch(IUnPackable msg)
    {
        switch (msg)
        {
            case GetCurrWallpaperP current when current.WallpaperId != _wallpaperId:
                WallpaperId = current.WallpaperId;
                Notifier.Dispatch(new RefreshWallpaper(current.WallpaperId));
                break;
            case GetWallpaperInfoP info:
                (_unlocks, _isInited) = (info.Unlocks.Data, true);
                break;
            case ApplyWallpaperEffectP effect:
                Player.Dragons.ApplyWallpaperEffect(effect);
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
        if (wallpaperId == _wallpaperId) return ChangeWallpaperResult.NoChange;
        var result = (await Gate.SendAsync(new ChangeWallpaperQ(wallpaperId))).Result;
        if (result == ChangeWallpaperResult.Success) WallpaperId = wallpaperId;
        return result;
    }

    public async CoroutineTask<bool> IsUnlockAsync(int id)
    {
        await SyncWallpaperInfo();
        return (_unlocks & 1 << id) != 0;
    }
}
