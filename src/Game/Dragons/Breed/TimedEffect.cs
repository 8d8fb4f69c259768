namespace Kelvarin.Game;

public static class TimedEffect
{
    /// <summary>Shows an effect for some seconds. One that is still visible starts again, and so does its timer.</summary>
    public static void ShowEffect(this Component owner, SceneObject effect, float seconds, TimerValueRef timer)
    {
        timer.Stop();
        effect.IsActive = false;
        effect.IsActive = true;
        owner.AddTimer(seconds, () => effect.IsActive = false, valueRef: timer);
    }
}
