/*
 * Reads the theme from the current player at each poll; without a player it is null and matches no
 * ID.
 */
using Kelvarin.Game;

namespace Kelvarin.Desktop.Drive;

sealed class ThemeSteps
{
    [Step("expect theme ID", "until this is the phone's theme")]
    public Condition IsTheme(int id) => () =>
    {
        int? current = Player.Instance?.Setting.ThemeId;
        return current == id ? null : $"the theme is {current}";
    };
}
