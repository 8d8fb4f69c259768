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

    public bool IsTip => SayId == 0;

    public static NpcChatRecord Of(Say line, int npcId, bool isNew) =>
        new() { ContentType = line.Type, SayId = npcId, Content = line.Content, IsNew = isNew };

    public static NpcChatRecord OfReply(Branch choice, int index, bool isNew) =>
        new() { SayId = Player.Current.PlayerId, Content = choice.GetChoies(index).Choise, IsNew = isNew };

    /// <param name="format">The text, with {0} for the character's name.</param>
    public static NpcChatRecord OfTip(string format, NpcConfig npc) => new() { Content = string.Format(format, npc.Name) };
}
