namespace NetMsg.Wallpaper;

/// <summary>Answered by the push <see cref="GetCurrWallpaperP"/>.</summary>
[Request(136)] public partial class GetCurrWallpaperQ;
[Request<GetWallpaperInfoP>(137)] public partial class GetWallpaperInfoQ;
[Request<ChangeWallpaperP>(138)] public partial class ChangeWallpaperQ(int WallpaperId);

[Reply(107)] public partial class GetCurrWallpaperP(int WallpaperId);
[Reply(108)] public partial class GetWallpaperInfoP(int RefreshTime, BitVector32 Unlocks);
[Reply(109)] public partial class ChangeWallpaperP(ChangeWallpaperResult Result);
/// <summary>The wallpaper has acted on the dragons so many times.</summary>
[Reply(110)] public partial class ApplyWallpaperEffectP(int WallpaperId, int Times);

public enum ChangeWallpaperResult { Success, NoChange, Locked }
