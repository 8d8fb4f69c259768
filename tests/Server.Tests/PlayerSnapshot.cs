using System.Text.Json;
using Kelvarin.Battles;
using Kelvarin.Game;
using Kelvarin.Rules;
using Logics.Gates;
using NetMsg.App;
using NetMsg.Player;

namespace Kelvarin.Tests;

/// <summary>
/// Everything that the client's models tell about the player, line by line. The client keeps its own balances, so after any play a new
/// login must show the same lines.
/// </summary>
static class PlayerSnapshot
{
    /// <summary>How the line begins that changes as time passes.</summary>
    public const string Stamina = "stamina";

    static readonly JsonSerializerOptions _json = new() { IncludeFields = true };

    static Player Player => Player.Current;

    public static async CoroutineTask<string[]> Read()
    {
        // Pushes answer these three before the next reply.
        (_, _, _) = (Player.Setting.ThemeId, Player.Wallpaper.WallpaperId, Player.Music.MusicId);
        await Player.Music.GetMusicAsync();
        return [.. await ReadPhone(), .. await ReadDragons(), .. await ReadCards(), .. await ReadStory()];
    }

    static async CoroutineTask<List<string>> ReadPhone()
    {
        var (apps, setting, music) = (Player.AppSets, Player.Setting, Player.Music);
        const PlayerDynamicTag tags =
            PlayerDynamicTag.Name | PlayerDynamicTag.Head | PlayerDynamicTag.HeadFrame | PlayerDynamicTag.CardProcess;
        var look = (await Gate.SendAsync(new GetPlayerDynamicQ(new((int)tags), Player.PlayerId))).Dynamics[0];
        var kinds = Enumerable.Range(1, (int)AppType.End - 1);
        var frames = Tables.All.Get<SetCfg>().UsableFrames.Select(frame => frame.FrameId);
        await setting.SynchronizedFrames();
        await apps.CheckSelfEvaluateSync();
        List<string> ratings = [];
        foreach (int app in kinds)
            if ((await apps.GetSelfEvaluateInfo((AppType)app)).Info is { } rating) ratings.Add($"{app}:{rating.Describe}");
        List<int> wallpapers = [];
        foreach (var wallpaper in Tables.All.Get<WallpaperCfgs>().Table)
            if (await Player.Wallpaper.IsUnlockAsync(wallpaper.Id)) wallpapers.Add(wallpaper.Id);
        await Player.Mail.RefreshMailAsync(0);
        return
        [
            $"purse: gold {Player.Gold}, diamonds {Player.Diamond}, data {Player.DataExp}",
            $"{Stamina}: {Player.Stamina}, recovering {Player.RecoveryStaminaStartTime > 0}",
            $"phone: level {apps.SystemLevel}, "
                + $"guided {List(kinds.Where(app => apps.HasGuided((AppType)app)))}, "
                + $"open {List(kinds.Where(app => apps.IsUnLocked((AppType)app)))}, rated {List(ratings)}",
            .. apps.GetApplicationIds().Order().Select(id => apps.GetApplication(id)!)
                .Select(app => $"app: {app.AppId} of type {app.CfgId}, level {app.Level}, {Json(app.ExtraInfo)} {app.Name}"),
            $"look: {List(look.Numerics)} {List(look.Strings)}",
            $"heads: {List((await setting.GetHeadAsync()).Cast<bool>().Index().Where(head => head.Item).Select(head => head.Index))}",
            $"frames: {List(frames.Where(setting.IsFrameUnlock))}, rewarded {List(frames.Where(setting.IsFrameRwdGeted))}",
            $"achievements: {List((await setting.GetAchievementAsync()).Values)}",
            $"home: theme {setting.ThemeId}, wallpaper {Player.Wallpaper.WallpaperId} of {List(wallpapers)}, track {music.MusicId} of "
                + List(Enumerable.Range(1, 8).Where(music.IsUnLocks)),
            $"mails: {Player.Mail.MailInfoCount}, waiting {Player.Mail.IsAnyRewardNotGeted()}",
        ];
    }

    static async CoroutineTask<List<string>> ReadDragons()
    {
        await Player.Dragons.CheckDragonSynchronized();
        var equip = await Player.Equip.GetEquip();
        List<string> hatching = [];
        foreach (var app in Apps(AppType.Hatch))
        {
            var egg = (await Player.Hatch.GetHatchingEggAsync(app.ExtraInfo!.Id))!;
            hatching.Add($"hatching: {egg.EggId} of kind {egg.CfgId}, growth {egg.GrowthExp}, {List(egg.Sacrifices)} in {List(egg.Slot)}");
        }
        return
        [
            .. Player.Dragons.DragonDict.Values.Select(dragon => $"dragon: {Json(dragon.ToMessage())}"),
            $"fighters: {List(await Player.Map.GetMapFightersAsync())}, quest {Json(await Player.Map.GetQuestAsync())}",
            $"material: {equip.Materials}",
            .. equip.Equips!.Values.OrderBy(piece => piece.EquipId).Select(piece => $"equipment: {Json(piece)}"),
            .. (await Player.Food.GetFoodInfoAsync()).Values.OrderBy(food => food.CfgId).Select(food => $"food: {Json(food)}"),
            .. (await Player.Hatch.GetEggsAsync()).Values.Select(egg => $"egg: {Json(egg)}"),
            .. hatching,
            $"speed-ups: {await Player.Hatch.GetAdSpeedTimes()}",
        ];
    }

    static async CoroutineTask<List<string>> ReadCards()
    {
        var (cards, shop) = (Player.Card, Player.CrazyShopping);
        var owned = (await cards.GetCardsAsync()).Values.OrderBy(card => card.CfgId);
        List<string> decks = [];
        for (int slot = 0; slot < cards.GroupNum; slot++) decks.Add($"deck: {List(await cards.GetCardGroupInfo(slot))}");
        return
        [
            $"duels: lesson {await cards.GetTutoAsync()}, coins {await cards.GetDuelCoin()}, draws {await cards.GetDrawSkinLeftTimes()}",
            $"cards: {List(owned.Select(card => $"{card.CfgId}:{card.SkinId}"))}, skins {List((await cards.GetSkins()).Order())}",
            .. decks,
            $"to mail: {List((await cards.GetMailableCards()).Select(card => $"{card.CardId}:{card.CfgId}"))}",
            $"post: money {await shop.PostMoney.Get()}, tickets {await shop.Ticket.Get()}, "
                + $"orders {List((await shop.GetOrderSummariesAsync()).Select(order => order.GameOrderId))}",
        ];
    }

    static async CoroutineTask<List<string>> ReadStory()
    {
        List<string> talks = [];
        foreach (var npc in Tables.All.Get<NpcCfgs>().Npcs.Values.OrderBy(npc => npc.Id))
            if (await Player.Chat.GetNpcChatInfos(npc.Id) is { } talk) talks.Add($"talk: {npc.Name} at {talk.Tree} {talk.NodeId}");
        var bottles = await Player.ParallelWorld.GetParallelWorldAsync();
        return
        [
            .. talks,
            $"wishes: {List((await Player.WishMission.GetTasksAsync()).Order())}, "
                + $"gifts {List((await Player.WishMission.GetGiftsAsync()).Order())}",
            $"friends: {List((await Player.Phone.GetContactInfosAsync()).Order())}",
            $"folders: {await Player.PrisonBreak.IsUnLockedAsync()} {(await Player.PrisonBreak.GetFolderStateAsync()).Data}, "
                + $"refreshes {(await Player.PrisonBreak.GetStoreInfoAsync()).RefreshTimes}",
            $"bottles: {bottles.State}, {bottles.ThemeTimes} themes, {bottles.MatchTimes} draws",
        ];
    }

    static IEnumerable<App> Apps(AppType type) =>
        Player.AppSets.GetApplicationIds().Order().Select(id => Player.AppSets.GetApplication(id)!).Where(app => app.CfgId == (int)type);

    static string List<T>(IEnumerable<T> items) => $"[{string.Join(' ', items)}]";

    static string Json<T>(T record) => JsonSerializer.Serialize(record, _json);
}
