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
}

public sealed partial class DialogueGuideCfgs : ScriptIdCfg<DialogueGuideCfg>;
