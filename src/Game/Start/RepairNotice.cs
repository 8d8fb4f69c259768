namespace Kelvarin.Game;

/// <summary>Tells the player once about each damaged file that was replaced.</summary>
static class RepairNotice
{
    const string Services = "Services";

    /// <summary>For the files that the game itself has read.</summary>
    public static Task ShowOwn() => Show(Repair.FindNew(GameFolder.Root).Concat(Repair.FindNew(Database.Instance.Folder)));

    /// <summary>For the files of the local services, once these have started. Completes when the player has read everything.</summary>
    public static Task ShowServices() => Show(Repair.FindNew(Path.Combine(GameFolder.Root, Services)));

    static async Task Show(IEnumerable<Repair> repairs)
    {
        foreach (var repair in repairs)
        {
            if (TextFor(repair) is { } text) await SimpleMsgBox.Instance.DisplayProblem(text);
            repair.Forget();
        }
    }

    /// <summary>Null if the player has lost nothing.</summary>
    internal static string? TextFor(Repair repair)
    {
        string folder = Path.GetFileName(Path.GetDirectoryName(repair.File))!, name = Path.GetFileName(repair.File);
        string? copied = repair.Copied?.ToLocalTime().ToString("M月d日 HH:mm");
        string? text = (folder, name, copied) switch
        {
            (Services, "store.db", not null) => $"手机的存档{Damage(repair)}，\n已经换回{copied}的备份。\n在那之后的进度没能留下来。",
            (Services, "store.db", null) => $"手机的存档{Damage(repair)}，也没有备份，\n只好从头开始。请重新注册一个账号。",
            ("PlayerDatabase", _, not null) =>
                $"这台电脑上的记录{Damage(repair)}，\n已经换回{copied}的备份。\n之后的聊天和故事进度没能留下来，\n账号里的东西都还在。",
            ("PlayerDatabase", _, null) =>
                $"这台电脑上的记录{Damage(repair)}，也没有备份。\n聊天记录和故事要从头开始，\n账号里的东西都还在。",
            // A login that can't be read any more is reported where it is needed.
            (_, "protection.key", _) => null,
            (_, _, not null) => $"{name} {Damage(repair)}，\n先换回{copied}的设置。",
            _ => $"{name} {Damage(repair)}，\n先用默认的设置。",
        };
        if (text is null || repair.SetAside is null) return text;
        return $"{text}\n\n原来的文件还在，名叫 {Path.GetFileName(repair.SetAside)}：\n{Path.GetDirectoryName(repair.SetAside)}";
    }

    static string Damage(Repair repair) => repair switch
    {
        { SetAside: null } => "不见了",
        { Line: > 0 } => $"的第{repair.Line}行写错了",
        _ => "坏了",
    };
}
