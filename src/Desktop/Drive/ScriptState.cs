using Kelvarin.Engine;

namespace Kelvarin.Desktop.Drive;

/// <summary>The part of a running script that is handed to the next process at a restart.</summary>
sealed class ScriptState
{
    /// <summary>The script goes on after this line.</summary>
    public int Line { get; set; }

    /// <summary>The game's date and time, which go on after a restart.</summary>
    public DateTimeOffset Time { get; set; } = ManualTime.Evening;

    /// <summary>The first error that the game has logged.</summary>
    public string? FirstError { get; set; }

    public Dictionary<string, string> Variables { get; init; } = [];
    public bool DrawsEveryFrame { get; set; }
    public int? Seed { get; set; }

    /// <summary>Files of the data folder to damage while no game has them open.</summary>
    public Dictionary<string, FileDamage> Damages { get; init; } = [];
}
