using Kelvarin.Battles;
using Kelvarin.Data;
using Kelvarin.Rules;

namespace Kelvarin.Tests;

public class ContentTests
{
    [Fact]
    public void The_tables_fit_together() =>
        Assert.Empty(TableProblems.Of(Tables.All).All.Select(fault => $"{fault.Row.GetType().Name}: {fault.Message}"));

    /// <summary>The game reads the stored form, so nothing may get lost on the way.</summary>
    [Fact]
    public void Every_table_survives_being_stored()
    {
        foreach (object table in Tables.All.All)
        {
            byte[] bytes = Serializer.Write(table);
            object copy = Serializer.Read<object>(bytes);
            Assert.Equal(table.GetType(), copy.GetType());
            Assert.Equal(Serializer.Print(bytes), Serializer.Print(Serializer.Write(copy)));
        }
    }

    [Fact]
    public void A_mistake_is_named()
    {
        Names<SetCfg>(set => set.PriceFmt = "元", "PriceFmt, \"元\", lacks {0}");
        Names<StringCfg>(texts => texts.LevelNoDot = "Lv{1}", "LevelNoDot, \"Lv{1}\", lacks {0}");
        Names<StringCfg>(texts => texts.Tip = "", "Tip has no text");
        Names<FoodCfgs>(foods => foods._table[2].Id = 2, "Id 2 stands twice: this row is number 3");
        Names<AppCfgs>(apps => apps._table = apps._table[..15], "row 16 is missing");
        Names<AppCfgs>(apps => apps._table[0].AppIcons = apps._table[0].AppIcons[..2], "needs one icon for theme 3");
        Names<MusicCfgs>(music => music._unlockByLevel.RemoveAt(4), "_unlockByLevel has 4 entries, but the Music app has 5 levels");
        Names<StringCfg>(texts => texts.LevelNoDot = "Lv{0} :-}", "has a brace that belongs to no value");
        Names<ThemeCfgs>(themes => themes._table = [], "_table has 0 entries, but the game needs 1");
        Names<DragonShareCfg>(share => share.Propertys = share.Propertys[..4], "Propertys has 4 entries, but the game needs 5");
        Names<HomePageCfg>(home => home.AppPosInit[1].AppIds[0] = 6, "app 6 has two places");
        Names<AppStoreCfgs>(store => store._table[1].AppCfgId = 8, "app 8 is offered twice");
        Names<WishMissionCfgs>(missions => missions._table[0].Rewards = [new FoodReward { CfgId = 99 }], "there is no food 99");
        Names<PayCfg>(pay => pay.AppKey = "k", "the services' settings");
        Names<CardCfgs>(cards => cards._table = [.. cards._table, new() { Id = 72, Skins = [72] }], "72 is a skin of another card");
    }

    static void Names<T>(Action<T> spoil, string fault) where T : class
    {
        var table = Serializer.Read<T>(Serializer.Write(Tables.All.Get<T>()));
        spoil(table);
        Assert.Contains(TableProblems.Of(new Spoilt(table)).All, found => found.Message.Contains(fault));
    }

    sealed class Spoilt(object table) : ITables
    {
        public IEnumerable<object> All => Tables.All.All.Where(other => other.GetType() != table.GetType()).Append(table);

        public T Get<T>() where T : class => table as T ?? Tables.All.Get<T>();
    }
}
