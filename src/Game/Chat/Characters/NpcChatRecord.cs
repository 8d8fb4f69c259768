// A namespace of its own, because the engine's text fields have a ContentType too.
namespace Kelvarin.Game.NpcChat;

/// <summary>What a character's line holds. For a voice and a picture, the content is the asset's name.</summary>
public enum ContentType { Text, Voice, Picture, Url, Phone }

/// <summary>One line of the conversation with a story character.</summary>
public sealed class NpcChatRecord
{
    public ContentType ContentType { get; init; }

    /// <summary>The character's or the player's id; 0 for a tip.</summary>
    public long SayId { get; init; }
    public string Content { get; init; } = "";

    /// <summary>The bubble still has to play its arrival.</summary>
    public bool IsNew { get; set; }
}
