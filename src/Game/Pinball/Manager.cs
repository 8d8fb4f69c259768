namespace Kelvarin.Game.Pinball;

/// <summary>The pinball game. Callers set its static members and then load <see cref="LoadScene.Pinball"/>.</summary>
public static class Manager
{
    /// <summary>The next game's boss, a row of <see cref="PinballBossCfgs"/>.</summary>
    public static int BossId { get; set; }
}
