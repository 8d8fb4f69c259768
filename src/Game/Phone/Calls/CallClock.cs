namespace Kelvarin.Game;

static class CallClock
{
    /// <summary>A routine that writes into the label how long a call has lasted.</summary>
    public static IEnumerator<Wait> Run(Label label)
    {
        double start = label.World.Clock.RealTime;
        while (true)
        {
            int seconds = (int)(label.World.Clock.RealTime - start);
            label.Text = $"{seconds / 60:D2}:{seconds % 60:D2}";
            yield return Wait.RealSeconds(start + seconds + 1 - label.World.Clock.RealTime);
        }
    }
}
