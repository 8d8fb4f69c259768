using System.Collections;
using System.Numerics;
using Kelvarin.Game;

namespace Kelvarin.Desktop.Drive;

/// <summary>Steps for the animated character on the home page.</summary>
sealed class CharacterSteps(Driver driver)
{
    static CharacterModel? Model => CharacterProxy.Instance is { } proxy && proxy.GetVisible() ? proxy.GetModel() : null;

    [Step("character EXPRESSION [MOTION]", "makes the home page's character play an expression and a motion")]
    public IEnumerable React(string expression, string? motion = null)
    {
        yield return driver.Until(() => Model is null ? "no character is shown" : null);
        if (!Model!.React(new(expression, motion))) throw new StepException("the character has no such expression or motion");
    }

    [Step("show hit areas", "marks the parts of characters that answer taps, until the game ends")]
    public void ShowHitAreas() => CharacterGraphic.ShowsHitAreas = true;

    [Step("expect expression NAME", "until the character has this expression; \"none\" is its resting face")]
    public Condition HasExpression(string name) => () => Model switch
    {
        null => "no character is shown",
        var model => (model.Expression ?? "none") == name ? null : $"its expression is {model.Expression ?? "none"}",
    };

    [Step("expect gaze X Y", "until the character looks about this way: -1 -1 is left and up, 0 0 ahead")]
    public Condition Looks(Vector2 direction) => () =>
    {
        if (Model?.Rig is not { } rig) return "no character is shown";
        var gaze = new Vector2(rig[CharacterParameter.LookX], rig[CharacterParameter.LookY]);
        return Vector2.Distance(gaze, direction) < 0.15f ? null : $"it looks towards {gaze}";
    };
}
