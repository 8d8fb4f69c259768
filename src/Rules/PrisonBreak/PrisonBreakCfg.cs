using Kelvarin.Data;

namespace Kelvarin.Rules;

public sealed partial class PrisonBreakCfg
{
    [Stored] public string UnlockTitle = "";
    [Stored] public string Password = "";
    [Stored] public string PasswordHint = "";
    [Stored] public string PasswordWrongHint = "";
    [Stored, Sprite] public string UnlockIcon = "";
    [Stored, Sprite] public string LockIcon = "";
    [Stored, Sprite] public string TextIcon = "";
    [Stored, Sprite] public string PictureIcon = "";
}
