using Kelvarin.Battles;
using Kelvarin.Rules;
using NetMsg.Player;
using NetMsg.PrisonBreak;

namespace Kelvarin.Tests;

public sealed class PrisonBreakTests : IDisposable
{
    readonly TestServer _server = new();
    readonly RawClient _client;

    public PrisonBreakTests() => _client = _server.LogInNewPlayer("prisoner");

    [Fact]
    public void A_folder_brings_one_refresh_however_often_it_is_solved()
    {
        int before = _client.Request(new GetStoreInfoQ()).RefreshTimes;
        foreach (int index in (int[])[0, 3, 3, 0, 99, -1, 32]) _client.Send(new ReqUnLockQ(index));
        Assert.True(_client.Request(new UnLockedQ()).UnLocked);
        Assert.Equal(1 << 3, _client.Request(new GetFoldersStateQ()).LockState.Data);
        Assert.Equal(before + 1, _client.Request(new GetStoreInfoQ()).RefreshTimes);
    }

    [Fact]
    public void Goods_need_stamina_and_eggs_need_room()
    {
        var egg = Tables.All.Get<PrisonCommodityCfgs>().Table.First(row => row.Type == CommodityType.Egg);
        _server.Command($"stamina prisoner {egg.Cost - 1}");
        _client.Read<RecoveryStaminaP>();
        _client.Send(new BuyCommodityQ(egg.Id));
        Assert.Equal(egg.Cost - 1, _client.Read<RecoveryStaminaP>().Stamina);

        _server.Command("stamina prisoner 100");
        _client.Read<RecoveryStaminaP>();
        int eggs = _client.Request(new NetMsg.Hatch.GetHatchInfoQ()).Eggs.Count;
        _client.Send(new BuyCommodityQ(egg.Id));
        int offered = _client.Request(new GetStoreInfoQ()).Infos.Find(info => info.CfgId == egg.Id).Number;
        Assert.Equal(eggs + offered, _client.Request(new NetMsg.Hatch.GetHatchInfoQ()).Eggs.Count);

        _server.Command("give prisoner Egg 20 1");
        _client.Send(new BuyCommodityQ(egg.Id));
        Assert.Equal(100 - egg.Cost, _client.Read<RecoveryStaminaP>().Stamina);
    }

    public void Dispose()
    {
        _client.Dispose();
        _server.Dispose();
    }
}
