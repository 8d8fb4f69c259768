/*
 * Tests the dialogue compiler from source text to the DialogueTree that the game reads. Write puts
 * a source into a small but complete content folder as the graph called graph, and Compile demands
 * that it has no mistakes and reads the result back. The first tests check links, stable ids and
 * spoken lines. The later ones each plant one mistake in a source and use AssertMistake to demand
 * exactly one problem, at the second line.
 */
using System.Text;
using Kelvarin.Data;
using Kelvarin.Engine;
using Kelvarin.Game;

namespace Kelvarin.Content.Tests;

public sealed class DialogueTests : IDisposable
{
    /// <summary>
    /// Has both ways on from a branch: the first reply falls through to the next line, the second
    /// jumps to caught. The two Idle nodes differ in ShowGift, so that IdsOf can tell them apart.
    /// </summary>
    const string Chat = """
        <testtalk>
          在吗？
          那晚风大。
          <Branch Branches1="是吗" Branches2="骗人 > caught"/>
          坐吧。
          <Idle/>
          <Say id="caught">我看着它们灭的。</Say>
          别问了。
          <Idle ShowGift="yes"/>
        </testtalk>
        """;

    const string AnswerWait = "<WaitClick ClickType='ClickFocus' TargetName='GuideAnswer' InputId='end'/>";

    /// <summary>
    /// The hub stays on the first line, so the nodes under test begin on the second, where
    /// AssertMistake expects the problem. The place is filled with Replace, not with string.Format.
    /// </summary>
    const string DiaryFrame = "<diary><CheckMissionEnter id='hub'/>\n{0}</diary>";

    readonly string _folder = Directory.CreateTempSubdirectory("dialogues").FullName;

    public void Dispose() => Directory.Delete(_folder, true);

    /// <summary>
    /// The tables hold just enough for the checks to find some ids and miss others. Character 3 has
    /// a chat, 6 only a phone and 9 doesn't exist. Changing a row can turn a case below into a
    /// different mistake or into none.
    /// </summary>
    Workspace Write(string source)
    {
        Add(Palette.File, "Lamp #FFB454");
        Add("sound/instruments.txt", "hum held attack 0.02 release 0.05 harmonics 4");
        Add("dialogues/voices.txt", "高 hum pitch 72 pace 8\n低 hum pitch 52 pace 4");
        Add("tables/CardCfgs.json", """{"_table": [{"Id": 1, "Name": "甘露水母"}]}""");
        Add("tables/FoodCfgs.json", """{"_table": [{"Id": 1}]}""");
        Add("tables/NpcCfgs.json", """{"_dict": {"3": {"Id": 3, "Type": "Chat"}, "6": {"Id": 6, "Type": "Phone"}}}""");
        // Leads to node 1 of the graph under test, so each chat needs a node 1, a call can't take
        // its place, and sending this gift from the graph would lead back into it.
        Add("tables/GiftItemCfg.json", """{"_table": [{"Id": 1, "ReciverId": 3, "ActiveDialog": "graph", "NodeId": 1}]}""");
        Add("tables/WishMissionCfgs.json", """{"_table": [{"Id": 1}]}""");
        Add("tables/ChatProcessCheckCfgs.json", """{"_table": [{"CheckId": 1}]}""");
        // Mission 2 follows mission 1, so a talk may not start it by itself. There is no mission
        // 3.
        Add("tables/DiaryTaskCfgs.json", """{"_table": [{"Id": 1, "NextId": 2}, {"Id": 2}]}""");
        Add("tables/DiaryActorCfgs.json", """{"_npcs": [{"Id": 1, "Name": "老陆"}]}""");
        Add("tables/DiaryAreaCfgs.json", """{"_table": [{"Id": 1, "Name": "长街"}]}""");
        Add("tables/PinballBossCfgs.json", """{"_table": [{"Id": 1}]}""");
        Add("tables/BabelTowerCfgs.json", """{"_table": [{"Id": 1}]}""");
        Add("scenes/home.xml", "<scene name='home'><object><GuideFoucsAble _focusName='GuideAnswer'/></object></scene>");
        // The line gets the id 1 and the end has 40, which makes 41 a node that isn't there.
        Add("dialogues/other.xml", "<testtalk>一<Idle id='40'/></testtalk>");
        Add("dialogues/graph.xml", source);
        return new Workspace(new ContentFolder(_folder));

        void Add(string file, string text)
        {
            string path = Path.Combine(_folder, file);
            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            File.WriteAllText(path, text);
        }
    }

    DialogueTree Compile(string source) => Compile(Write(source));

    static DialogueTree Compile(Workspace workspace)
    {
        // The key comes from the file name, graph.xml. The problems are checked before the bytes
        // are read, so a mistake shows as a message and not as a puzzling tree.
        byte[] bytes = workspace.Assets.Find("bin.graph")!.Compile();
        Assert.Empty(workspace.Problems.All);
        return Serializer.Read<DialogueTree>(bytes);
    }

    /// <summary>
    /// Tries each id that the tree may use, so a node with an id above MaxId would be missing from
    /// the result.
    /// </summary>
    static IEnumerable<(int Id, IDialogueNode Node)> NodesOf(DialogueTree tree) =>
        from id in Enumerable.Range(1, DialogueTree.MaxId) where tree.Item(id) is not null select (id, tree.Item(id)!);

    /// <summary>
    /// Finds nodes by what they say, since their ids are what is being tested. The labels must
    /// differ or ToDictionary throws, so this suits only graphs with one branch and no repeated
    /// line.
    /// </summary>
    static Dictionary<string, int> IdsOf(DialogueTree tree) => NodesOf(tree).ToDictionary(entry => entry.Node switch
    {
        Talk.Say say => say.Content,
        Talk.Idle idle => $"idle {idle.ShowGift}",
        _ => "branch",
    }, entry => entry.Id);

    [Fact]
    public void Lines_lead_on_and_replies_find_their_nodes()
    {
        var tree = Compile(Chat);
        var ids = IdsOf(tree);
        var branch = (Talk.Branch)tree.Item(ids["branch"])!;
        Assert.Equal((1, 1), (tree.InitialId, ids["在吗？"]));
        Assert.Equal(ids["branch"], ((Talk.Say)tree.Item(ids["那晚风大。"])!).NextId);
        Assert.Equal(("是吗", ids["坐吧。"]), (branch.Branches1.Text, branch.Branches1.NextId));
        Assert.Equal(("骗人", ids["我看着它们灭的。"]), (branch.Branches2.Text, branch.Branches2.NextId));
    }

    [Fact]
    public void Another_family_has_its_own_Say_with_speakers_and_names_in_lists()
    {
        var tree = Compile("""
            <teststory>
              <speaker name="陆" Actor="灯匠老陆" Head="calm"/>
              <CheckMissionEnter id="hub"><Checks><Check MissionId="1" NextId="later"/></Checks></CheckMissionEnter>
              陆: 门没锁。
              <StopDialogue NextId="hub"/>
              <Say id="later" speaker="陆" Head="smile">站着对腰好。</Say>
              <StopDialogue NextId="hub"/>
            </teststory>
            """);
        // The hub names no default, so its DefaultNextId must have been filled with the line after
        // it, while the check leads to the line called later.
        var hub = (Story.CheckMissionEnter)tree.Item(tree.InitialId)!;
        var (first, later) = ((Story.Say)tree.Item(hub.DefaultNextId)!, (Story.Say)tree.Item(hub.Checks[0].NextId)!);
        Assert.Equal(("灯匠老陆", "calm", "门没锁。"), (first.Actor, first.Head, first.Content));
        // The Head on the line itself wins over the speaker's calm, and the Actor still comes from
        // the speaker.
        Assert.Equal(("灯匠老陆", "smile", "站着对腰好。"), (later.Actor, later.Head, later.Content));
        Assert.Equal(tree.InitialId, ((Story.StopDialogue)tree.Item(later.NextId)!).NextId);
    }

    [Fact]
    public void Ids_survive_edits()
    {
        // Ids must stay because a player's progress is kept as one. Each edit below is compiled
        // from a fresh workspace and compared with the ids of the unedited chat.
        var before = IdsOf(Compile(Chat));
        var added = IdsOf(Compile(Chat.Replace("那晚风大。", "那晚风大。\n很大。\n真的。")));
        Assert.All(before, entry => Assert.Equal(entry.Value, added[entry.Key]));

        // A reworded line must keep its id, so the id can't hang on the text alone. The same goes
        // for a branch whose reply changes.
        var reworded = IdsOf(Compile(Chat.Replace("坐吧。", "请坐。").Replace("是吗", "哦")));
        Assert.Equal((before["坐吧。"], before["branch"]), (reworded["请坐。"], reworded["branch"]));

        // The new branch stands before the old one and could push it to another id. The old id
        // must still lead to the branch that says "是吗". IdsOf can't be used here, as two branches
        // would have the same label.
        var inserted = Compile(Chat.Replace("那晚风大。", "那晚风大。\n<Branch id='+new' Branches1='然后呢' Branches2='哦 > +new'/>"));
        Assert.Equal("是吗", ((Talk.Branch)inserted.Item(before["branch"])!).Branches1.Text);
        Assert.All(before.Values, id => Assert.NotNull(inserted.Item(id)));

        // Someone who stopped at the line that was cut goes on at the line before it. An id that
        // still exists is its own answer, and 0 means the beginning.
        var cut = Compile(Chat.Replace("别问了。", ""));
        Assert.Equal(before["我看着它们灭的。"], cut.Resume(before["别问了。"]));
        Assert.Equal((before["branch"], cut.InitialId), (cut.Resume(before["branch"]), cut.Resume(0)));
    }

    [Fact]
    public void A_large_graph_gets_different_ids_within_the_range_of_the_wire()
    {
        // Each of the 400 sections has four nodes, and the first two lines and the last Idle make
        // three more, 1603 in all. The lines 甲 and 乙 repeat in each section, so ids drawn from the
        // text alone would clash, and a clash or an id out of range would lower the count. 32767
        // is taken on purpose, as the highest id allowed.
        var sections = Enumerable.Range(0, 400).Select(i => $"<Say id='s{i}'>{i}</Say>\n甲\n乙\n<Branch Branches1='好' Branches2='行'/>");
        var tree = Compile($"<testtalk><Say id='32767'>末</Say>\n丙\n{string.Concat(sections)}<Idle/></testtalk>");
        Assert.Equal(400 * 4 + 3, NodesOf(tree).Count());
    }

    [Fact]
    public void A_spoken_line_names_its_clip_and_the_text_is_found_by_that_name()
    {
        var workspace = Write("""
            <testcall voice="高">
              <speaker name="陆" voice="低"/>
              你不是小舟。
              陆: 你不是小舟。
              你不是小舟。
              <Idle/>
            </testcall>
            """);
        // Content holds the name of the clip instead of the words. The first and third lines share
        // text and voice and so share a clip, while the second has the same words in the speaker's
        // voice.
        var tree = Compile(workspace);
        string[] clips = [.. Enumerable.Range(1, 3).Select(id => ((Talk.Say)tree.Item(id)!).Content)];
        Assert.Equal(clips[0], clips[2]);
        Assert.Equal("你不是小舟。", Encoding.UTF8.GetString(workspace.Assets.Find($"txt.{clips[1]}")!.Compile()));
        // The voices differ in pace. Five characters at pace 8 take about 0.6 seconds and at pace
        // 4 about 1.25, and the ranges leave room for the pause at the full stop.
        Assert.InRange(Length(clips[0]), 0.5f, 1f);
        Assert.InRange(Length(clips[1]), 1.2f, 1.8f);

        float Length(string clip) => SoundClip.FromOgg(clip, workspace.Assets.Find($"aud.{clip}")!.Compile()).Length;
    }

    /// <summary>
    /// The two lines differ only in their last character and punctuation, so a difference in melody
    /// comes from the question.
    /// </summary>
    [Theory]
    [InlineData("你是小舟吗？", true)]
    [InlineData("你是小舟吧。", false)]
    public void A_question_ends_higher_than_it_began(string line, bool rises)
    {
        var workspace = Write($"<testcall voice='低'>{line}<Idle/></testcall>");
        string name = ((Talk.Say)Compile(workspace).Item(1)!).Content;
        float[] samples = ((IPlayable)workspace.Assets.Find($"aud.{name}")!).Play()[0];
        int length = samples.Length;
        // Compares the pitch at four fifths of the clip with the pitch near its start. For the
        // statement, an equal pitch passes as well.
        Assert.Equal(rises, Crossings(length * 8 / 10) > Crossings(length / 40));
        // Loud enough to be heard and far from the limit of 1, where samples would be cut off.
        Assert.InRange(samples.Max(Math.Abs), 0.02f, 0.4f);

        // Counts the steps from below zero to zero or above, one for each period of a plain wave,
        // so more of them in the same 4000 samples means a higher pitch. The later window must fit
        // into the last fifth, so the clip needs more than 20000 samples or the index runs out of
        // range.
        int Crossings(int start) => Enumerable.Range(start, 4000).Count(i => samples[i] < 0 && samples[i + 1] >= 0);
    }

    /// <summary>The mistake is on the second line of each source.</summary>
    [Theory]
    [InlineData("\n<dialog/>", "no dialogue family <dialog>")]
    [InlineData("<testtalk>好\n<Idel/></testtalk>", "has no node Idel")]
    [InlineData("<testcall voice='高'>好\n<SwitchTree/></testcall>", "has no node SwitchTree")]
    [InlineData("<testtalk>\n<Branch Branches1='好' Branches2='不 > gone'/><Idle/></testtalk>", "no node here has the id \"gone\"")]
    [InlineData("<testtalk>\n<Branch><Branches1 NextId='a'>好</Branches1></Branch><Idle id='a'/></testtalk>", "both members and text")]
    [InlineData("<testtalk>\n<Branch Branches1='好' Branches2='不 > end'/><Idle/></testtalk>", "a path stops here")]
    [InlineData("<testtalk>好\n没有结尾</testtalk>", "a path stops here")]
    [InlineData("<testtalk><Idle/>\n没人来\n也没人来<Idle/></testtalk>", "no path leads here")]
    [InlineData("<testtalk><Say id='a'>好</Say>\n<Say NextId='a'>好</Say></testtalk>", "never ends")]
    [InlineData("<testtalk>好\n<Idle id='32768'/></testtalk>", "out of range")]
    [InlineData("<testtalk><Say id='a'>好</Say>\n<Idle id='a'/></testtalk>", "two nodes have the id")]
    [InlineData("<testtalk>好\n<Idle>好</Idle></testtalk>", "takes no text")]
    [InlineData("<testtalk>好\n路: 门没锁。<Idle/></testtalk>", "no speaker \"路\"")]
    [InlineData("<testtalk>好\n<Say Type='Voice'>好</Say><Idle/></testtalk>", "say by whom")]
    [InlineData("<testcall voice='中'>\n好<Idle/></testcall>", "no voice \"中\"")]
    [InlineData("<testtalk>好\n<SwitchTree TreeName='other' NodeId='41'/></testtalk>", "other has no node 41")]
    [InlineData("<guide>\n好<GuideOver/></guide>", "begins with <GuideStart/>")]
    public void A_mistake_is_reported_once_at_its_line(string source, string message) => AssertMistake(source, message);

    /// <summary>
    /// The nodes stand on the second line between GuideStart and an end. The end is GuideOver
    /// unless a case passes its own: the case that never ends passes an empty one, since a
    /// GuideOver that no path reaches would be a second problem and AssertMistake allows only one.
    /// </summary>
    [Theory]
    [InlineData("<ShowFocus FocusTargets='App1|Ap2'/>", "focus name \"Ap2\"")]
    [InlineData("<ShowFocus FocusTargets='App1|App2|App3|App4|App5'/>", "at most 4")]
    [InlineData("<ShowDragOrClick Target1='甘露水母' Target2='GuideAgree'/>", "focus name \"GuideAgree\"")]
    [InlineData("<WaitClick ClickType='ClickFocus' TargetName='苦水母|skill'/>", "focus name")]
    [InlineData("<WaitClick TargetName='App1'/>", "target is ignored")]
    [InlineData("<WaitPointerUp id='a' ClickType='ClickFocus' TargetName='App1' CallBackNode='start'/>", "never delivered")]
    [InlineData("<ShowSay Branch1='走 > a' Branch2='留'>去吗</ShowSay><RunScene SceneName='hom'/><GuideMask id='a'/>", "no scene \"hom\"")]
    [InlineData("<ShowSay Branch1=''>好</ShowSay>", "neither a next node nor a reply")]
    [InlineData("<GetCall voice='高' AnswerId='a'>喂</GetCall><WaitClick id='a'/>", "first wait after a call")]
    [InlineData("<GetCall id='a' voice='高' AnswerId='b'>喂</GetCall>" + AnswerWait + "<GuideMask id='b' NextId='a'/>", "never ends", "")]
    [InlineData("<GuideOver/><GuideMask id='40'/>", "no path leads here")]
    [InlineData("<ShowSay id='a' Branch1='再说一遍 > a' Branch2=' > b'>好吗</ShowSay><GuideMask id='b'/>", "no button")]
    [InlineData("<WaitClick ClickType='ClickFocus' TargetName='App1'/>", "use WaitPointerUp")]
    [InlineData("<WaitBeginDrag ClickType='DragFocus' TargetName='甘露水母'/>好", "drag never ends")]
    [InlineData("<WaitEndDrag ClickType='DropFocus' DragTarget='甘露水母' FieldTarget='App1'/>", "give it a BackId")]
    [InlineData("<AddNpc NpcId='9'/>", "no character 9")]
    [InlineData("<CardOpWaitNode/>", "waits for nothing")]
    public void A_guide_that_would_strand_the_player_is_refused(string nodes, string message, string end = "<GuideOver/>") =>
        AssertMistake($"<guide><GuideStart id='start'/>\n{nodes}{end}</guide>", message);

    /// <summary>
    /// The family is the root element, and the nodes bring their own end, because families end
    /// differently: a chat may end with a jump or a check, and a wish has no end node. Where a case
    /// isn't about ids, its first line gets the id 1 that the row in GiftItemCfg asks for.
    /// </summary>
    [Theory]
    [InlineData("chat", "<Idle/>", "begins with a line")]
    [InlineData("chat", "好<Branch id='a' Branches1='好' Branches2='再说一遍 > b'/><Idle/><Say id='b' NextId='a'>好</Say>", "only once")]
    [InlineData("chat", "好<Branch Branches1='好' Branches2=' > a'/><Idle id='a'/>", "needs two replies")]
    [InlineData("chat", "好<Branch Branches1='好' Branches2='十个字的回答不能再长了'/><Idle/>", "doesn't fit")]
    [InlineData("chat", "<Say Type='Url'>file:///etc/passwd</Say><Idle/>", "no web address")]
    [InlineData("chat", "<Say Type='Picture'>nothing</Say><Idle/>", "no picture")]
    [InlineData("chat", "好<SwitchTree TreeName='graph' NodeId='1'/>", "already in this graph")]
    [InlineData("chat", "好<SwitchTree TreeName='other' NodeId='41'/>", "other has no node 41")]
    [InlineData("chat", "好<ActivationNpc NpcId='6'/><Idle/>", "character 6 has no chat")]
    [InlineData("chat", "好<ActivationMission MissionId='2'/><Idle/>", "no mission 2")]
    [InlineData("chat", "好<NpcSendGift GiftId='1'/><Idle/>", "lead back into this graph")]
    [InlineData("chat", "好<Offline/><Idle/>", "not away")]
    [InlineData("call", "<Say voice='高'>好</Say><Offline Time='5'/><Idle/>", "has no node Offline")]
    [InlineData("chat", "好<ChatProcessCheck CheckId='2'/>", "no row 2")]
    [InlineData("chat", "<Say id='2'>好</Say><Idle/>", "GiftItemCfg leads to node 1")]
    [InlineData("call", "<Say voice='高'>好</Say><Idle/>", "who is of type Chat")]
    [InlineData("wish", "好\n行", "one line at a time")]
    [InlineData("wish", "好<Branch Branches1='好' Branches2='行 > a'/><Branch id='a' Branches1='好' Branches2='行'/>行", "answers each reply")]
    public void A_talk_that_would_strand_the_player_is_refused(string family, string nodes, string message) =>
        AssertMistake($"<{family}>\n{nodes}</{family}>", message);

    /// <summary>
    /// Most cases start from the hub of DiaryFrame and lead back to it, so that only the planted
    /// mistake is left. The first case is about a missing hub and brings its own frame, with the
    /// nodes again on the second line.
    /// </summary>
    [Theory]
    [InlineData("<Say id='a' Actor='老陆'>好</Say>", "begins with <CheckMissionEnter>", "<diary>\n{0}<StopDialogue NextId='a'/></diary>")]
    [InlineData("<StopDialogue NextId='end'/>", "never speak again")]
    [InlineData("<Say Actor='陆'>好</Say><StopDialogue NextId='hub'/>", "no actor \"陆\"")]
    [InlineData("<CompleteMission MissionId='3'/><StopDialogue NextId='hub'/>", "no mission 3")]
    [InlineData("<ActivationMission MissionId='2'/><StopDialogue NextId='hub'/>", "starts when 1 is done")]
    [InlineData("<OpenPinball BossId='2' Success='hub' Failure='hub' NextId='hub'/>", "no boss 2")]
    [InlineData("<OpenBabelTower TowerID='1' Success='hub' NextId='hub'/>", "a game needs")]
    [InlineData("<OpenPinball BossId='1' ForceAutoDialogue='no' Success='hub' Failure='hub' NextId='hub'/>", "nobody speaks")]
    [InlineData("<Transport Name='海边'/><StopDialogue NextId='hub'/>", "no area \"海边\"")]
    [InlineData("<Transport Name='长街' PreTaskId='1'/><StopDialogue NextId='hub'/>", "give it a Failure")]
    [InlineData("<Transport Name='长街'/><Say Actor='老陆'>等等</Say><StopDialogue NextId='hub'/>", "the player has left")]
    [InlineData("<CheckMissionEnter id='a' DefaultNextId='a'><Checks><Check MissionId='1' NextId='b'/></Checks></CheckMissionEnter>"
        + "<StopDialogue id='b' NextId='hub'/>", "never waits for the player")]
    public void A_diary_talk_that_would_freeze_the_player_is_refused(string nodes, string message, string frame = DiaryFrame) =>
        AssertMistake(frame.Replace("{0}", nodes), message);

    /// <summary>
    /// Doesn't use Compile, which demands that there are no problems. Try turns a thrown mistake
    /// into a recorded one, so thrown and reported mistakes are checked alike. Single also fails
    /// when one mistake sets off another message, which would send a writer looking in the wrong
    /// place.
    /// </summary>
    void AssertMistake(string source, string message)
    {
        var workspace = Write(source);
        workspace.Problems.Try(() => workspace.Assets.Find("bin.graph")!.Compile());
        string problem = Assert.Single(workspace.Problems.All).ToString();
        Assert.StartsWith("dialogues/graph.xml:2: ", problem);
        Assert.Contains(message, problem);
    }
}
