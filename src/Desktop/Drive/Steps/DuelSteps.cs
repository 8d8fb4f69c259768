using Kelvarin.Game;

namespace Kelvarin.Desktop.Drive;

sealed class DuelSteps
{
    [Step("computer joins after SECONDS", "in the open duel app, sets how long a normal match waits before the computer takes the seat")]
    public void SetMatchingTime(int seconds) => DuelManager.Current.DuelCfg.StartAITime = seconds;
}
