/*
 * Stores the help shown for each type of question: icons, a description and a series of
 * explanations that pair a text with an image. Callers reach an entry through the indexer of
 * QuestionExplainCfgs.
 */
using Kelvarin.Data;

namespace Kelvarin.Rules;

public enum QuestionType { Battery, Growth, Wallpaper, SystemLevel }

public sealed partial class Explain
{
    [Stored] public string TxtExplain = "";
    [Stored, Sprite] public string ImgExplain = "";
}

public sealed partial class QuestionExplainCfg
{
    [Stored, Sprite] public string QuesChIcon = "";
    [Stored, Sprite] public string QuesEnIcon = "";
    [Stored] public string QuesDesc = "";
    [Stored] public Explain[] Explains = [];
}

public sealed partial class QuestionExplainCfgs
{
    [Stored] public Dictionary<QuestionType, QuestionExplainCfg> _quesExplainDic = [];

    /// <summary>
    /// Throws a KeyNotFoundException for a type without an entry.
    /// </summary>
    public QuestionExplainCfg this[QuestionType type] => _quesExplainDic[type];
}
