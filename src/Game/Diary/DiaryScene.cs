namespace Script.UI.Diary;

/// <summary>The scene in which the story is played.</summary>
public static class DiaryScene
{
    /// <summary>Where the story goes on, and whether other players are seen there.</summary>
    public sealed record OpenChapterInfo(DiaryCfg Diary, ChapterCfg Chapter, TransportPoint Point, bool ShowOthers);

    /// <summary>Set before the scene is loaded.</summary>
    public static OpenChapterInfo? OpenInfo { get; set; }
}
