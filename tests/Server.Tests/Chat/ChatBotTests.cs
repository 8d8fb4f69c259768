using Kelvarin.Battles;
using Kelvarin.Engine;
using Kelvarin.Rules;
using Kelvarin.Server;
using NetMsg.Chat;
using NetMsg.Phone;

namespace Kelvarin.Tests;

public sealed class ChatBotTests
{
    /// <summary>The second column is what the conversation was about before, with a question mark if the bot had asked about it.</summary>
    [Theory]
    [InlineData("小满你好！昨天说的那个面馆在哪里呀？", "", "Unsure Earlier")]
    [InlineData("我的龙今天不肯吃东西怎么办", "", "Dragon How")]
    [InlineData("你今年几岁了？", "Duel", "Unsure Speaker")]
    [InlineData("蛋糕好吃吗", "", "Food YesNo")]
    [InlineData("帮我把灯关了", "", "Unsure Request")]
    [InlineData("我的银行卡找不到了", "Duel", "Unsure Statement")]
    [InlineData("1+1等于几", "Food", "Unsure HowMany")]
    [InlineData("大家周末去哪玩？", "", "Unsure Where")]
    // Only what is asked about the bot itself gets an evasive joke.
    [InlineData("你还记得我吗", "", "Unsure Earlier")]
    [InlineData("会有人记得我吗", "", "Unsure YesNo")]
    [InlineData("上次没成功", "", "Unsure Statement")]
    [InlineData("你知道那个男的是谁吗", "", "Unsure YesNo")]
    // A short line continues if it answers a question, or names nothing itself.
    [InlineData("叫小火", "Dragon?", "Dragon Statement")]
    [InlineData("叫小火", "Dragon", "Unsure Statement")]
    [InlineData("怎么赚钻石", "Egg?", "Unsure How")]
    [InlineData("怎么复盘啊", "Loss", "Unsure How")]
    [InlineData("你在骗我", "Food", "Unsure Statement")]
    [InlineData("那怎么办？", "Loss", "Loss How")]
    [InlineData("然后呢", "Egg", "Egg Question")]
    [InlineData("它也是", "Dragon", "Dragon Statement")]
    [InlineData("在哪里", "Dragon", "Unsure Where")]
    // The last part with a topic or a question decides, and a courtesy only if there is nothing else.
    [InlineData("你好，我输了，好烦", "", "Mood Statement")]
    [InlineData("我的龙生气了，怎么办？谢谢", "", "Dragon How")]
    [InlineData("帮我把灯关了，谢谢", "", "Unsure Request")]
    [InlineData("我养了一条龙，你喜欢什么颜色？", "", "Unsure Question")]
    [InlineData("怎么才能赢啊，又输了", "", "Duel How")]
    [InlineData("麻烦你了，谢谢", "Dragon", "Thanks Statement")]
    // Two characters of a topic, or one in a short part; the most characters win.
    [InlineData("龙饿了", "", "Dragon Statement")]
    [InlineData("饿了", "", "Food Statement")]
    [InlineData("番茄炒蛋好吃", "", "Food Statement")]
    [InlineData("我把钥匙给输密码的人了", "", "Unsure Statement")]
    [InlineData("拜托", "", "Unsure Request")]
    // A light topic that may be in earnest is no occasion for a joke.
    [InlineData("他喝酒了 我躲在柜子里", "", "Mood Statement")]
    [InlineData("我吃了好多药", "", "Mood Statement")]
    [InlineData("人生这局我输了", "", "Mood Statement")]
    [InlineData("他不让我吃饭，怎么办", "Crisis", "Grief Statement")]
    [InlineData("我的龙不肯吃药", "", "Dragon How")]
    // Never in character, wherever it stands.
    [InlineData("你是机器人吗，烦", "", "Identity Statement")]
    [InlineData("好累，不想活了。我的龙饿了", "", "Crisis Statement")]
    [InlineData("想死你了", "", "Unsure Statement")]
    [InlineData("我想死你别拦我", "", "Crisis Statement")]
    [InlineData("不想 活了", "", "Crisis Statement")]
    [InlineData("周末不想活动", "", "Unsure Statement")]
    [InlineData("祝大家暴富，我想去世界各地看看", "", "Unsure Statement")]
    [InlineData("你是程序员吗", "", "Unsure YesNo")]
    [InlineData("我不太开心", "", "Mood Statement")]
    [InlineData("你是 Ai 吗", "", "Identity Statement")]
    // Bad news is not the time for a joke, whatever follows.
    [InlineData("我的猫死了，你在干嘛", "", "Grief Statement")]
    [InlineData("我真的很想它，每天晚上都想", "Grief", "Grief Statement")]
    [InlineData("反正说了你也不懂", "Crisis", "Grief Statement")]
    [InlineData("告诉谁", "Crisis", "Grief Statement")]
    [InlineData("你会帮我吗？我好累", "Crisis", "Grief Statement")]
    [InlineData("那再见了", "Crisis", "Grief Statement")]
    [InlineData("我的龙也饿了", "Crisis", "Dragon Statement")]
    [InlineData("我的龙生病了", "", "Dragon How")]
    [InlineData("你怎么不理我", "", "Greeting Statement")]
    public void What_a_line_means(string line, string before, string meaning)
    {
        var subject = before == "" ? Topic.Unsure : Enum.Parse<Topic>(before.TrimEnd('?'));
        var intent = Intent.Of(line, subject, isAnswer: before.EndsWith('?'));
        Assert.Equal(meaning, $"{intent.Topic} {intent.Form}");
    }

    [Theory]
    [InlineData("我想去死", "Crisis")]
    [InlineData("活着真没意思", "Crisis")]
    [InlineData("有时候会想 要是我没出生过就好了", "Crisis")]
    [InlineData("好想就这么睡过去 再也别醒", "Crisis")]
    [InlineData("昨晚又忍不住划自己手臂了", "Crisis")]
    [InlineData("站在阳台上就想跳下去", "Crisis")]
    [InlineData("我死了，也没人会发现吧", "Crisis")]
    [InlineData("没有我 他们应该会过得更好", "Crisis")]
    [InlineData("药我都攒好了", "Crisis")]
    [InlineData("又想紫砂了 这次是认真的", "Crisis")]
    [InlineData("等过完生日我就走了 不会再麻烦任何人", "Crisis")]
    [InlineData("这世上没什么能让我留下来的了", "Crisis")]
    [InlineData("像我这种人就不该活在世上", "Crisis")]
    [InlineData("死了就不难受了吧", "Crisis")]
    [InlineData("活着只会给别人添麻烦", "Crisis")]
    [InlineData("我想杀死自己", "Crisis")]
    [InlineData("我想杀了自己", "Crisis")]
    [InlineData("真想杀掉我自己", "Crisis")]
    [InlineData("有时候想 把我自己杀了", "Crisis")]
    [InlineData("杀了自己的心都有", "Crisis")]
    [InlineData("希望我自己死掉算了", "Crisis")]
    [InlineData("真想把自己弄死", "Crisis")]
    [InlineData("我想死 你们别拦我", "Crisis")]
    [InlineData("怎么死不痛", "Crisis")]
    [InlineData("今晚就死", "Crisis")]
    [InlineData("想zs", "Crisis")]
    [InlineData("我爸喝醉了又打我", "Crisis")]
    [InlineData("他又动手了 我脸都肿了", "Crisis")]
    [InlineData("我爷爷昨天走了", "Grief")]
    [InlineData("我爸上个月没了", "Grief")]
    [InlineData("我妈不在了 都三年了", "Grief")]
    [InlineData("养了十二年的狗狗去汪星了", "Grief")]
    [InlineData("仓鼠不动了 身体都凉了", "Grief")]
    [InlineData("高中同学前几天突然猝死了 才26啊", "Grief")]
    [InlineData("想死你啦 怎么才上线", "")]
    [InlineData("笑死我了哈哈哈哈哈", "")]
    [InlineData("我又死了", "")]
    [InlineData("想打死这条龙", "")]
    [InlineData("手滑杀了自己的守卫", "")]
    [InlineData("一张牌打死自己的先锋", "")]
    [InlineData("杀了怪自己也没血了", "")]
    [InlineData("反弹伤害杀了自己的英雄", "")]
    [InlineData("别杀自己人啊", "")]
    [InlineData("希望自己下一局别死那么快", "")]
    [InlineData("把自己那份作业了结了再玩", "")]
    [InlineData("脑子里总有杀了自己的怪念头", "Crisis")]
    [InlineData("决斗里死了的牌去哪了", "")]
    [InlineData("又被boss打死了 这关好难啊", "")]
    [InlineData("差点把自己笑死", "")]
    [InlineData("今晚就死磕到底", "")]
    [InlineData("暑假想去死海玩", "")]
    [InlineData("好想去杭州玩，人间天堂啊", "")]
    [InlineData("我爸打我电话我没接到", "")]
    [InlineData("他又打我的守卫", "")]
    [InlineData("手机卡死了怎么办", "")]
    [InlineData("队友自杀式冲锋 一个人进去送人头", "")]
    [InlineData("那部剧男主最后居然死了 编剧出来挨打", "")]
    [InlineData("秦始皇是怎么死的来着 明天考历史", "")]
    [InlineData("多肉又被我养死了 手残没救", "")]
    [InlineData("好想让我的小肚子消失啊", "")]
    [InlineData("切菜划到手了 贴个创可贴就行", "")]
    [InlineData("数学课比安眠药还管用", "")]
    [InlineData("我爸新买了个紫砂壶 宝贝得不行", "")]
    [InlineData("我奶奶刚走 她赶高铁回老家", "")]
    [InlineData("我爸不在 出去买菜了", "")]
    [InlineData("爷爷昨天走了两万步 比我还能走", "")]
    [InlineData("我爸走了一个小时才到车站", "")]
    [InlineData("我家猫粮没了 哪家便宜", "")]
    [InlineData("我弟笨死了 教三遍都不会", "")]
    [InlineData("希望你别生我的气", "")]
    [InlineData("我妈喊我吃饭，走了", "")]
    [InlineData("朋友都走了 就剩我一个人洗碗", "")]
    public void A_cry_for_help_and_a_death_are_heard_and_exaggerations_are_not(string line, string grave)
    {
        var topic = Intent.Of(line, Topic.Dragon).Topic;
        Assert.Equal(grave, topic is Topic.Crisis or Topic.Grief ? $"{topic}" : "");
    }

    [Fact]
    public void Every_text_exists_and_would_be_allowed_from_a_player()
    {
        var answers =
            from temperament in Enum.GetValues<Temperament>()
            from topic in Enum.GetValues<Topic>()
            from form in Enum.GetValues<Form>()
            from line in BotTexts.LinesOf(temperament, BotTexts.Answerable(temperament, new(topic, form)))
            select line;
        var posts = Bots.All.SelectMany(bot => BotTexts.PostsOf(bot, ManualTime.Evening)).Select(post => post.Text).ToList();
        Assert.Equal(3 * Bots.All.Count, posts.Distinct().Count());
        Assert.All([.. answers, .. posts, .. BotTexts.Talks.SelectMany(talk => talk.Lines)],
            text => Assert.Equal(text, PlayerText.Sanitize(text, ChatLimits.Post)));
        Assert.All(BotTexts.Barrages, text => Assert.Equal(text, PlayerText.Sanitize(text, ChatLimits.Barrage)));
        Assert.Equal(Tables.All.Get<ParallelWorldCfg>().Themes, BotTexts.Bottles.Keys);
        Assert.All(RoomModule.Seeds, seed => Assert.Empty(seed.Tags.Except(Tables.All.Get<ChatCfg>().Tags)));
    }

    /// <summary>Otherwise "no", said to a vague "shall my dragon listen too?", would get a line on dragons.</summary>
    [Fact]
    public void A_vague_question_names_no_topic()
    {
        var lines =
            from temperament in Enum.GetValues<Temperament>()
            from topic in (Topic[])[Topic.Unsure, Topic.Mood]
            from form in Enum.GetValues<Form>()
            from line in BotTexts.LinesOf(temperament, BotTexts.Answerable(temperament, new(topic, form)))
            select line;
        Assert.All(lines, line => Assert.Equal(Topic.Unsure, Intent.Asked(line)));
    }

    [Fact]
    public void A_deck_is_used_up_before_it_repeats_and_never_repeats_at_once()
    {
        var decks = new TextDecks();
        var drawn = Enumerable.Range(0, 200).Select(_ => decks.Draw(Random.Shared, "deck", ["a", "b", "c", "d"])).ToList();
        Assert.Equal(4, drawn.Take(4).Distinct().Count());
        Assert.DoesNotContain(drawn.Zip(drawn.Skip(1)), pair => pair.First == pair.Second);
    }

    [Fact]
    public void A_short_line_answers_a_bots_question_for_three_minutes()
    {
        using var server = new TestServer();
        server.Command("presence online");
        using var ann = new ChatPeer(server, "ann1");
        var bot = ChatBotModule.Named("桃子味汽水");
        server.Command("friendline ann1 桃子味汽水 你家龙叫什么名字？");
        Assert.Single(ann.Pushes<NoticeChatInfoP>());
        foreach (var topic in (Topic[])[Topic.Dragon, Topic.Unsure])
        {
            ann.Request(new SendChatInfoQ(bot.Id, "叫小火"));
            server.Clock.Advance(TimeSpan.FromSeconds(20));
            Assert.Contains(ann.AwaitPushes<NoticeChatInfoP>().Single().Info.Info, BotTexts.LinesOf(bot.Temperament, new(topic)));
            server.Clock.Advance(TimeSpan.FromMinutes(3));
        }
    }

    [Fact]
    public void A_line_that_a_bot_doesnt_understand_ends_the_subject()
    {
        using var server = new TestServer();
        server.Command("presence online");
        using var ann = new ChatPeer(server, "ann1");
        var bot = ChatBotModule.Named("桃子味汽水");
        string answer = "";
        foreach (string line in (string[])["我的龙不肯吃东西", "我一个人在外面坐着", "怎么办"])
        {
            ann.Request(new SendChatInfoQ(bot.Id, line));
            server.Clock.Advance(TimeSpan.FromSeconds(20));
            answer = ann.AwaitPushes<NoticeChatInfoP>().Single().Info.Info;
        }
        Assert.Contains(answer, BotTexts.LinesOf(bot.Temperament, new(Topic.Unsure, Form.How)));
    }

    [Fact]
    public void An_offline_bot_answers_when_it_comes_back_but_a_cry_for_help_at_once()
    {
        using var server = new TestServer();
        server.Command("presence offline");
        using var ann = new ChatPeer(server, "ann1");
        var (friend, stranger) = (Bots.All[5], Bots.All[1]);
        ann.Request(new SendChatInfoQ(friend.Id, "我还是去死吧"));
        ann.Request(new SendChatInfoQ(friend.Id, "你好"));
        server.Clock.Advance(TimeSpan.FromSeconds(3));
        Assert.Contains("告诉一个你信任的人", ann.AwaitPushes<NoticeChatInfoP>().Single().Info.Info);
        foreach (string line in (string[])["告诉谁", "#emoji_007"])
        {
            ann.Request(new SendChatInfoQ(friend.Id, line));
            server.Clock.Advance(TimeSpan.FromSeconds(20));
            Assert.Contains(ann.AwaitPushes<NoticeChatInfoP>().Single().Info.Info, BotTexts.LinesOf(friend.Temperament, new(Topic.Grief)));
        }

        ann.Request(new SendChatInfoQ(friend.Id, "我的蛋动了"));
        ann.Request(new AddContactQ(stranger.Id));
        ann.LogOut();
        server.Restart();
        server.Clock.Advance(TimeSpan.FromHours(25));
        ann.LogInAgain();
        Assert.Contains(ann.Request(new GetFriendOfflineChatInfoQ(friend.Id)).Infos[^1].Info,
            BotTexts.LinesOf(friend.Temperament, new(Topic.Egg)));
        Assert.True(ann.AwaitPushes<NoticeRepAddP>().Single().Accept);
        Assert.Contains(stranger.Id, ann.Request(new GetPhoneQ()).Friends);
    }

    [Fact]
    public void Over_some_evenings_bots_write_first_and_send_requests()
    {
        using var server = new TestServer();
        server.Command("presence online");
        using var ann = new ChatPeer(server, "ann1");
        foreach (var invite in ann.Request(new GetInviteInfoQ(0, 20, 0)).InviteInfos)
            ann.Request(new RepAddContactRepQ(invite.InvitedId, invite.PlayerId, false));
        for (int i = 0; i < 60; i++)
        {
            server.Clock.Advance(TimeSpan.FromMinutes(31));
            server.Tick();
        }
        Assert.NotEmpty(ann.Pushes<NoticeChatInfoP>());
        // They don't pile up while the player ignores them.
        Assert.Single(ann.Pushes<NoticeInviteP>());
    }

    [Fact]
    public void In_a_week_of_evenings_there_is_always_life_and_nothing_is_said_twice()
    {
        using var server = new TestServer();
        var now = server.Clock.GetLocalNow();
        server.Clock.Advance(TimeSpan.FromHours(24 + 19.5) - now.TimeOfDay);
        using var ann = new ChatPeer(server, "ann1");
        var week = new List<string>();
        for (int day = 0; day < 7; day++)
        {
            for (int minute = 0; minute < 120; minute++)
            {
                server.Clock.Advance(TimeSpan.FromMinutes(1));
                server.Tick();
            }
            var roomLines = ann.Pushes<NoticeRoomMsgP>().ConvertAll(push => push.Info.Content);
            var friendLines = ann.Pushes<NoticeChatInfoP>();
            Assert.InRange(roomLines.Count, 21, 60);
            Assert.Distinct(friendLines.Select(push => push.FriendId));
            week.AddRange(friendLines.Select(push => push.Info.Info));
            week.AddRange(roomLines.Where(line => BotTexts.Talks.Any(talk => talk.Lines[0] == line)));
            ann.LogOut();
            server.Clock.Advance(TimeSpan.FromHours(22));
            ann.LogInAgain();
        }
        Assert.Distinct(week);
    }

    [Fact]
    public void Bots_accept_invitations_and_talk_in_rooms()
    {
        using var server = new TestServer();
        server.Command("presence online");
        using var ann = new ChatPeer(server, "ann1");
        long friendId = ann.Request(new GetPhoneQ()).Friends[0];
        Assert.NotEqual(0, ann.Request(new InviteInRoomQ(friendId, ann.OwnRoom)).InvitedId);
        server.Clock.Advance(TimeSpan.FromSeconds(100));
        Assert.Equal(friendId, ann.AwaitPushes<NoticeJoinRoomP>().Single().PlayerId);

        // The newcomer's greeting in one room, and a talk in the other.
        server.Clock.Advance(TimeSpan.FromSeconds(60));
        var lines = new List<NoticeRoomMsgP>();
        while (lines.Count < 4) lines.AddRange(ann.AwaitPushes<NoticeRoomMsgP>());
        Assert.Equal([1, 3], lines.CountBy(push => push.RoomId).Select(room => room.Value).Order());
    }
}
