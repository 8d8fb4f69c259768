/*
 * Runs the bots' ordinary actions directly, without the agendas, stored tasks and online checks of
 * the timed paths. Commands for a bot resolve its name through Named before they act, so an
 * unknown name throws and nothing is sent. Room lines go out at once, but a joining bot's hello
 * still waits in the typing queue.
 */
using NetMsg.Phone;

namespace Kelvarin.Server;

// Console commands that make a bot act at once. Bots and rooms are given by name.
partial class ChatBotModule
{
    [Command("keeps all bots online or offline, or lets them follow the clock")]
    public void Presence(BotPresence presence) => World.BotPresence = presence;

    [Command("makes a bot send a friend request")]
    public void FriendRequest(Player player, string bot) => Invites.Send(Named(bot).Id, player.Id, roomId: 0);

    /// <summary>
    /// Write also remembers a question in the text, so the player's next short line can count as
    /// its answer.
    /// </summary>
    [Command("makes a bot write to the player")]
    public void FriendLine(Player player, string bot, string text) => Write(player, Named(bot).Id, text);

    [Command("makes a bot delete the player from its contacts")]
    public void Unfriend(Player player, string bot)
    {
        World.Module<PhoneModule>().DeleteContact(player, new(ContactType.Contacts, Named(bot).Id));
        player.Push(new NoticeBeDeleteP(Named(bot).Id));
    }

    [Command("makes a bot invite the player to a room")]
    public void RoomInvite(Player player, string bot, string room) => Invites.Send(Named(bot).Id, player.Id, Rooms.Named(player, room).Id);

    /// <summary>
    /// Enter's result is dropped: a full room stays unchanged, and a bot already inside says no
    /// second hello.
    /// </summary>
    [Command("makes a bot join a room")]
    public void RoomJoin(Player player, string bot, string room) => Enter(Rooms.Named(player, room).Id, Named(bot).Id);

    [Command("makes a bot write in a room")]
    public void RoomLine(Player player, string bot, string room, string text) => Rooms.Say(Rooms.Named(player, room), Named(bot).Id, text);

    [Command("makes the bots of a room hold some talks of three lines at once")]
    public void RoomTalks(Player player, string room, int count)
    {
        var place = Rooms.Named(player, room);
        // Offline bots may speak here too; with fewer than two bots in the room, DrawTalk is empty
        // and nothing is said.
        for (int i = 0; i < count; i++)
            foreach (var (bot, text) in DrawTalk(place.Type, BotsIn(place))) Rooms.Say(place, bot.Id, text);
    }

    public static Bot Named(string name) =>
        Bots.All.FirstOrDefault(bot => bot.Name == name) ?? throw new FormatException($"no bot is called \"{name}\"");
}
