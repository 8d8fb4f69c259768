/*
 * Changes dragons directly from commands, without the conditions that player requests must meet;
 * Change looks up the dragon and sends the player the new list.
 */
namespace Kelvarin.Server;

sealed partial class DragonModule
{
    /// <summary>
    /// Create gives level 1, so level 5 means 4 more.
    /// </summary>
    [Command("adds a dragon of a kind and level; its app appears after the next login")]
    public void AddDragon(Player player, int kind, int level) => Create(player, kind, Dragon.MaxPropertyValue).ModifyLevel(level - 1);

    [Command("gives experience to a dragon; ids count from 1 in the order of birth")]
    public void Experience(Player player, int dragonId, int amount) => Change(player, dragonId, dragon => dragon.ModifyExp(amount));

    /// <summary>
    /// ModifyFriendship takes a difference: for 100 at 30 it gets 70.
    /// </summary>
    [Command("sets a dragon's friendship")]
    public void Friendship(Player player, int dragonId, int value) =>
        Change(player, dragonId, dragon => dragon.ModifyFriendship(value - dragon.FriendExp));

    [Command("sets a dragon's health")]
    public void Health(Player player, int dragonId, int value) =>
        Change(player, dragonId, dragon => dragon.ModifyHealth(Math.Max(value, 0) - dragon.NowHp));

    /// <summary>
    /// An unknown id throws here instead of being dropped.
    /// </summary>
    void Change(Player player, int dragonId, Action<Dragon> change)
    {
        change(Find(player, dragonId) ?? throw new ArgumentException($"there is no dragon {dragonId}"));
        player.Push(GetAll(player, new()));
    }
}
