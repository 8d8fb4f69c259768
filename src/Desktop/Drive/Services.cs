namespace Kelvarin.Desktop.Drive;

/// <summary>The game's own services as a script sees them.</summary>
sealed class Services
{
    const string Missing = "this game has no services of its own yet";

    /// <summary>Ends them without a warning, as a crash would.</summary>
    public void Kill() => throw new StepException(Missing);

    public void Start() => throw new StepException(Missing);

    /// <summary>Types a line into their console.</summary>
    public void Command(string line) => throw new StepException($"{Missing}: \"{line}\" reaches nobody");
}
