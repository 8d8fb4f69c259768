using System.Collections;

namespace Kelvarin.Desktop.Drive;

/// <summary>Loops, delays and time limits.</summary>
sealed class ControlSteps(Driver driver)
{
    const int DefaultRounds = 200;

    [Step("repeat TIMES", "runs the steps up to \"end\" so many times")]
    public static IEnumerable Repeat(int times, IReadOnlyList<Step> body) => Enumerable.Repeat(body, Math.Max(0, times));

    [Step("repeat until STEP...", "runs them until a wait or expect step would pass, at most 200 times")]
    public static IEnumerable RepeatUntil(Condition condition, IReadOnlyList<Step> body) => RepeatUntil(DefaultRounds, condition, body);

    [Step("repeat TIMES until STEP...", "the same with another limit")]
    public static IEnumerable RepeatUntil(int times, Condition condition, IReadOnlyList<Step> body)
    {
        yield return new Interruptible(Rounds(), condition);

        IEnumerable Rounds()
        {
            for (int round = 0; condition() is { } reason; round++)
            {
                if (round >= times) throw new StepException($"the loop has not ended after {times} rounds: {reason}");
                yield return body;
                yield return null;
            }
        }
    }

    [Step("within SECONDS STEP...", "gives a wait or expect step another time limit")]
    public IEnumerable Within(double seconds, Condition condition) => driver.Until(condition, seconds);

    [Step("sleep SECONDS", "lets the game's time pass; only for things that can't be waited for")]
    public IEnumerable Sleep(double seconds) => driver.Delay(seconds);
}
