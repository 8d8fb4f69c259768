using Kelvarin.Data;

namespace Kelvarin.Rules;

public enum GuideNameEnum
{
    Invalid,
    FirstCallIn,
    ClickMap,
    EnterMap,
    FirstWin,
    SecondCallIn,
    AddFriend,
    CanBreedGuide,
    CheckBreedGuide,
    BreedGuide,
    CardTutorialSecond,
    CardTutorialFirst,
    CardTutorialA,
    CardTutorialB,
    End,
}

public sealed partial class DialogueGuideCfg
{
    [Stored] public string Name = "";
    [Stored] public string Describe = "";
    [Stored, Graph] public string Dialogue = "";
    [Stored] public GuideNameEnum PreGuide;

    /// <summary>Who talks in this guide: the name and head on the speech box and the call screen.</summary>
    [Stored] public string Speaker = "";
    [Stored, Sprite] public string Head = "";
}

public sealed partial class DialogueGuideCfgs : ScriptIdCfg<DialogueGuideCfg>;
