using Kelvarin.Data;

namespace Kelvarin.Rules;

public sealed partial class QAndACfg
{
    [Stored] public int Id;
    [Stored] public string Question = "";
    [Stored] public string[] Answers = [];
}

[AtLeast(1)]
public sealed partial class QAndACfgs : ScriptIdCfg<QAndACfg>;
