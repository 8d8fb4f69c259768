using Kelvarin.Data;

namespace Kelvarin.Rules;

public enum FileType { Text, Picture }

public sealed partial class PrisonFileCfg
{
    [Stored] public int Id;
    [Stored] public string Name = "";
    [Stored] public FileType Type;
    [Stored] public string Content = "";
    [Stored, Sprite] public string Image = "";
}

public sealed partial class PrisonFolderCfg
{
    [Stored] public int Id;
    [Stored] public string Name = "";

    /// <summary>Open from the start.</summary>
    [Stored] public bool Unlock;
    [Stored] public string Password = "";
    [Stored] public string PasswordHint = "";
    [Stored] public PrisonFileCfg[] Files = [];
}

[AtLeast(1)]
public sealed partial class PrisonFolderCfgs : ScriptIdCfg<PrisonFolderCfg>;
