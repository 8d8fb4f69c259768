using System.Collections.Specialized;
using NetMsg;
using NetMsg.App;
using NetMsg.Card;
using NetMsg.CardBattle;
using NetMsg.Chat;
using NetMsg.CrazyShopping;
using NetMsg.Dragon;
using NetMsg.Equip;
using NetMsg.Gate;
using NetMsg.Journal;
using NetMsg.Mail;
using NetMsg.Map;
using NetMsg.Music;
using NetMsg.ParallelWorld;
using NetMsg.Phone;
using NetMsg.Player;
using NetMsg.PrisonBreak;
using NetMsg.Setting;
using Script.UI.CardBattle.Agents.Contexts;

namespace Kelvarin.Tests;

public class MessageTests
{
    static readonly (IPackable Message, string Bytes)[] Requests =
    [
        (new HeartQ(), "00"),
        (new UnLoginQ(), "03"),
        (new LoginQ(1, "ann", 300, "t"), "01 01 03 61 6E 6E AC 02 01 74"),
        (new GetPayFlagsQ(), "99 01"),
        (new GetPlayersDynamicQ(new BitVector32(32), []), "95 01 20 00"),
        (new InstallQ(8, null), "04 08 00"),
        (new InstallQ(7, new(5, 2)), "04 07 01 05 02"),
        (new GetRewardQ(true, 5, []), "91 01 01 05 00"),
        (new RepAddContactRepQ(4, 10_000_000_001, false), "31 04 81 C8 AF A0 25 00"),
        (new VoiceInfoQ(new NetMsgBuffer { Data = [0, 7, 8], Offset = 1, Used = 2 }), "37 02 07 08"),
        (new SetBrandGroupQ(2, []), "61 02 00"),
        (new RepRoomInviteQ(1, 2, 3, true), "55 01 02 03 01"),
        (new LaunchBarrageQ(new(2, "a")), "4E 02 01 61"),
        (new ReqOperationQ(7, new EndTurn(5)), "AA 01 07 09 05"),
        (new ReqOperationQ(7, new FightFinished()), "AA 01 07 0A"),
        (new ReqOperationQ(7, new UseSkill(5, 3, [])), "AA 01 07 08 05 03 00"),
        (new ReqOperationQ(7, new UseSkill(5, 3, [new(6), new SkillRowParameter(6, [1, -1])])),
            "AA 01 07 08 05 03 02 01 06 04 06 02 01 FF FF FF FF 0F"),
        (new PushSyncDataQ(3, new PositionData(9, -1, 2)), "DC 01 03 03 09 01 04"),
        (new NetMsg.Journal.ExitRoomQ(), "DB 01"),
        (new RequireRoomQ(), "DA 01"),
        (new MakeOrderQ([], 0, PostCostType.Ticket), "BB 01 00 00 01"),
        (new ModifyMaterialQ(-3), "1D 05"),
        (new ModifyMaterialQ(3), "1D 06"),
        (new UpdateLocationQ(1.5f, -2), "14 3F C0 00 00 C0 00 00 00"),
        (new SearchQ([]), "0F 00"),
        (new GetMonsterRewardQ(1, 2, [new(3, 4)], MonsterExtraRawardType.Egg, 5, 6), "16 01 02 01 03 04 03 05 06"),
        (new GetRankQ(0, 10), "86 01 00 0A"),
        (new ReqUnLockQ(3), "E3 01 03"),
    ];

    static readonly (IPackable Message, string Bytes)[] Replies =
    [
        (new KickByTimeFullP(), "04"),
        (new HeartP(-1), "00 FF FF FF FF 0F"),
        (new GetPlayerDynamicP(new BitVector32(32), [new(5, [], ["A"])]), "74 20 01 05 00 01 01 41"),
        (new InstallP(9, 7, new(5, 2), InstallResult.Again), "06 09 07 01 05 02 01"),
        (new GetAppStoreInfoP([new(3, null)]), "08 01 03 00"),
        (new UseGiftCodeP(UseGiftCodeResult.Invalid, null), "92 01 03 00"),
        (new UseGiftCodeP(UseGiftCodeResult.Success, new(RewardType.Head, [4], 1)), "92 01 00 01 08 01 04 01"),
        (new GetMailP([new(1, "a", "b", "[]", false, true, 2)]), "9A 01 01 01 01 61 00 01 62 00 02 5B 5D 00 01 02"),
        (new GetPhoneP([], CallerSetup.OnlyContacts), "13 00 01"),
        (new CallPlayerP(7, CallPlayerR.Busy), "1B 07 02"),
        (new NoticeVoiceInfoP([7, 8]), "21 02 07 08"),
        (new NoticeCancelInviteP(), "58"),
        (new SetRankedGroupP(), "60"),
        (new GetMailableCardsP([]), "50 00"),
        (new NoticeNewTrendP(), "38"),
        (new HasUnReadInviteP(), "40"),
        (new GetRoomInfoP(null), "31 00"),
        (new NoticeDeleteRoomP(3, [10_000_000_001]), "30 03 01 81 C8 AF A0 25"),
        (new NoticeOperationP(new EndChose()), "83 01 04"),
        (new SyncDiaryRoomP(1, []), "A0 01 01 00"),
        (new SyncDiaryRoomP(1, [new(4), new EnterArea(4, 2, 1, -1)]), "A0 01 01 02 01 04 02 04 02 02 01"),
        (new UpgradeP(UpgradeResult.MaxLevel, null), "0D 01 00"),
        (new UpgradeP(UpgradeResult.Success, new(1, 2, 3, 4, 5, 6)), "0D 00 01 01 02 03 04 05 06"),
        (new NewDragonP(new("", false, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, -1, 1, 0, 0, 13, 14, 15, null)),
            "12 00 00 01 02 03 04 05 06 07 08 09 0A 0B 0C 01 02 00 00 0D 0E 0F 00"),
        (new GetParallelWorldP(ParallelWorldState.Make, -1, 0, 0), "61 00 01 00 00"),
        (new UnLockedP(true), "A2 01 01"),
    ];

    [Fact]
    public void Messages_have_the_bytes_agreed_on_and_are_read_from_them()
    {
        Check(Requests, Router.DecodeRequest);
        Check(Replies, Router.Decode);

        static void Check((IPackable, string)[] table, Func<ReadOnlySpan<byte>, ServerMsgInfo?> decode)
        {
            foreach (var (message, bytes) in table)
            {
                Assert.Equal(bytes, Wire.Of(message));
                var read = decode(Wire.Bytes(bytes))!.Msg;
                Assert.IsType(message.GetType(), read);
                Assert.Equal(bytes, Wire.Of((IPackable)read));
            }
        }
    }

    /// <summary>Every module's replies, from the first id to the last; Card and the request ids have gaps.</summary>
    [Fact]
    public void Every_id_leads_to_its_module_and_tag()
    {
        var modules = new (ModuleEnum Module, int First, int Last)[]
        {
            (ModuleEnum.Gate, 0, 5), (ModuleEnum.App, 6, 9), (ModuleEnum.Map, 10, 11),
            (ModuleEnum.Equip, 12, 14), (ModuleEnum.Dragon, 15, 18),
            (ModuleEnum.Phone, 19, 34), (ModuleEnum.Chat, 35, 67), (ModuleEnum.Card, 68, 96), (ModuleEnum.ParallelWorld, 97, 106),
            (ModuleEnum.Wallpaper, 107, 110), (ModuleEnum.Music, 111, 112), (ModuleEnum.Player, 113, 118), (ModuleEnum.Hatch, 119, 125),
            (ModuleEnum.Food, 126, 127), (ModuleEnum.WishMission, 128, 129), (ModuleEnum.CardBattle, 130, 131),
            (ModuleEnum.CrazyShopping, 132, 143), (ModuleEnum.Setting, 144, 152),
            (ModuleEnum.Mail, 153, 154), (ModuleEnum.Journal, 155, 161),
            (ModuleEnum.PrisonBreak, 162, 165),
        };
        foreach (var (module, first, last) in modules)
            for (int id = first; id <= last; id++)
            {
                if (Router.GetRouteInfo((uint)id) is not { } route)
                {
                    Assert.True(id is 68 or 84);
                    continue;
                }
                Assert.Equal((module, (uint)(id - first)), (route.Module, route.Message));
                var message = (IIdUnPackable)route.Factory();
                Assert.Equal((uint)id, message.UnPackableId);
                var tags = message.GetType().Assembly.GetType($"NetMsg.{module}.{module}Enum")!;
                Assert.Equal(message.GetType().Name, Enum.GetName(tags, id - first));
            }
        Assert.Null(Router.GetRouteInfo(16000));
        Assert.Null(Router.Decode(Wire.Bytes("80 7D 07")));
        Assert.Equal([92, 110], Enumerable.Range(0, 228).Where(id => Router.GetRequestInfo((uint)id) is null));
    }

    [Fact]
    public void A_record_of_no_known_kind_is_refused_by_its_id()
    {
        Assert.Equal("Operation can not find Child 13", Refused("83 01 0D"));
        Assert.Equal("Operation can not find Child 0", Refused("83 01 00"));
        Assert.Equal("SkillParameter can not find Child 6", Refused("83 01 08 05 03 01 06"));
        Assert.Equal("SyncData can not find Child 9", Refused("A0 01 01 01 09"));

        static string Refused(string bytes) => Assert.Throws<InvalidDataException>(() => Router.Decode(Wire.Bytes(bytes))).Message;
    }

    /// <summary>A click never leaves the client as more than a plain operation, which leaves its id out when asked to.</summary>
    [Fact]
    public void Clicks_travel_as_plain_operations()
    {
        Assert.Equal("AA 01 07 01", Wire.Of(new ReqOperationQ(7, new ClickField(4))));
        Assert.Equal("", Wire.Of((ref s) => new Operation().Pack(ref s, false)));
        Assert.Equal("04", Wire.Of((ref s) => new EndChose().Pack(ref s, false)));
    }

    [Fact]
    public void Messages_never_print_what_they_carry() =>
        Assert.Equal("NetMsg.Gate.LoginQ", new LoginQ(1, "account", 2, "token").ToString());

    [Fact]
    public void Absent_texts_and_lists_have_no_encoding()
    {
        Assert.ThrowsAny<Exception>(() => Wire.Of(new ChangeNameQ(null!)));
        Assert.ThrowsAny<Exception>(() => Wire.Of(new SearchQ(null!)));
        Assert.ThrowsAny<Exception>(() => Wire.Of(new LaunchBarrageQ(null!)));
    }

    [Fact]
    public void Places_and_positions_are_computed()
    {
        Assert.Equal([FighterPos.Left, FighterPos.Right], FighterPos.Centre.GetOthers());
        Assert.Equal([FighterPos.Centre, FighterPos.Right], FighterPos.Left.GetOthers());
        Assert.Equal(new(1.5f, -0.5f), new PositionData(1, 15000, -5000).Position);
    }
}
