namespace Kelvarin.Server;

/// <summary>Lines that bots are typing in rooms. A restart drops them.</summary>
sealed class TypedLines
{
    readonly List<(int Due, int RoomId, long BotId, string Text)> _lines = [];

    public bool Any(int roomId) => _lines.Exists(line => line.RoomId == roomId);

    public void Add(int roomId, Bot bot, string text, int due) => _lines.Add((due, roomId, bot.Id, text));

    /// <summary>Adds an answer that isn't in character, unless it is already being typed. Everyone else in the room falls silent.</summary>
    public void AddUrgent(int roomId, Bot bot, string text, int due)
    {
        _lines.RemoveAll(line => line.RoomId == roomId && !BotTexts.IsOutOfCharacter(line.Text));
        if (!_lines.Exists(line => line.RoomId == roomId && line.Text == text)) Add(roomId, bot, text, due);
    }

    /// <summary>Removes the lines that appear now.</summary>
    public List<(int Due, int RoomId, long BotId, string Text)> TakeDue(int now)
    {
        var due = _lines.FindAll(line => line.Due <= now);
        _lines.RemoveAll(line => line.Due <= now);
        return due;
    }
}
