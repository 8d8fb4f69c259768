namespace Kelvarin.Game;

/// <summary>The player's position in a story character's conversation. A placeholder: changes aren't sent to the server yet.</summary>
public sealed class NpcInfo
{
    /// <summary>The name of the dialogue graph.</summary>
    public string Tree { get; set; } = "";
    public int NodeId { get; set; }
}
