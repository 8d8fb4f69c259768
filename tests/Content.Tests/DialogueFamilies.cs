/*
 * Supplies the dialogue nodes and families that DialogueTests compiles in place of the game's own.
 * A source's root element, such as testtalk, picks the family, and the family decides which node
 * classes may occur, which one holds a plain line, which end a talk and which lines are spoken.
 * The attributes on the node fields tell the compiler where text goes and which numbers lead to
 * other nodes.
 */
using Kelvarin.Data;
using Kelvarin.Game;
using Kelvarin.Rules;

// Two families with the shapes that chats, calls and the diary have. Both have a node called Say.

namespace Kelvarin.Content.Tests.Talk
{
    interface ITalkNode : IDialogueNode;

    [StoredName("TestTalkSay")]
    partial class Say : ITalkNode
    {
        [Stored] public string Type = "Text";
        [Stored, NodeText] public string Content = "";
        /// <summary>
        /// Filled with the id of the following node when the source names none.
        /// </summary>
        [Stored, NodeOutput] public int NextId;
    }

    [StoredName("TestTalkBranch")]
    partial class Branch : ITalkNode
    {
        /// <summary>
        /// In a source, "骗人 &gt; caught" sets the text of a choice and its next node. Without the
        /// arrow the choice leads to the node after the branch.
        /// </summary>
        [Stored] public Choice Branches1 = new(), Branches2 = new();
    }

    [StoredName("TestTalkChoice")]
    partial class Choice
    {
        [Stored, NodeText] public string Text = "";
        [Stored, NodeOutput] public int NextId;
    }

    [StoredName("TestTalkIdle")]
    partial class Idle : ITalkNode
    {
        [Stored] public bool ShowGift;
    }

    [StoredName("TestTalkSwitchTree")]
    partial class SwitchTree : ITalkNode
    {
        /// <summary>
        /// The jump leaves the graph, so NodeId is not marked as an output, and TalkFamily.Validate
        /// checks it instead.
        /// </summary>
        [Stored, Graph] public string TreeName = "";
        [Stored] public int NodeId;
    }

    sealed class TalkFamily() : DialogueFamily("testtalk", typeof(ITalkNode))
    {
        public override IReadOnlyList<Type> LineNodes => [typeof(Say)];

        public override bool IsEnd(IDialogueNode node) => node is Idle or SwitchTree;

        /// <summary>
        /// Decides from the attributes as written in the source. A line without a Type is not
        /// spoken, as the lookup then gives null.
        /// </summary>
        public override bool IsSpoken(Type node, IReadOnlyDictionary<string, string> attributes) =>
            attributes.GetValueOrDefault("Type") == "Voice";

        public override void Validate(IDialogueGraph graph)
        {
            // Reports at the jump, so that the mistake gets the jump's line. With the tests' graph
            // "other", which has the nodes 1 and 40, a jump to 41 is reported.
            foreach (var jump in graph.Nodes.OfType<SwitchTree>().Where(jump => !graph.HasNode(jump.TreeName, jump.NodeId)))
                graph.Report(jump, $"{jump.TreeName} has no node {jump.NodeId}");
        }
    }

    /// <summary>Shares its nodes with <see cref="TalkFamily"/>, but allows fewer and speaks every line.</summary>
    sealed class CallFamily() : DialogueFamily("testcall", typeof(ITalkNode))
    {
        public override IReadOnlyList<Type> LineNodes => [typeof(Say)];

        /// <summary>
        /// Without SwitchTree, a source that uses it is told that the family has no such node,
        /// although the class exists.
        /// </summary>
        public override bool Allows(Type node) => base.Allows(node) && node != typeof(SwitchTree);
        public override bool IsEnd(IDialogueNode node) => node is Idle;
        public override bool IsSpoken(Type node, IReadOnlyDictionary<string, string> attributes) => node == typeof(Say);
    }
}

namespace Kelvarin.Content.Tests.Story
{
    interface IStoryNode : IDialogueNode;

    [StoredName("TestStorySay")]
    partial class Say : IStoryNode
    {
        [Stored] public string Actor = "", Head = "";
        [Stored, NodeText] public string Content = "";
        [Stored, NodeOutput] public int NextId;
    }

    [StoredName("TestStoryHub")]
    partial class CheckMissionEnter : IStoryNode
    {
        /// <summary>
        /// Each check leads to a node of its own and DefaultNextId to another, so outputs are also
        /// found inside lists.
        /// </summary>
        [Stored] public List<Check> Checks = [];
        [Stored, NodeOutput] public int DefaultNextId;
    }

    [StoredName("TestStoryCheck")]
    partial class Check
    {
        [Stored] public int MissionId;
        [Stored, NodeOutput] public int NextId;
    }

    [StoredName("TestStoryStop")]
    partial class StopDialogue : IStoryNode
    {
        [Stored, NodeOutput] public int NextId;
    }

    sealed class StoryFamily() : DialogueFamily("teststory", typeof(IStoryNode))
    {
        public override IReadOnlyList<Type> LineNodes => [typeof(Say)];

        /// <summary>
        /// An end here still has a next node. It is where the next talk begins, so a way back to
        /// the hub doesn't count as a talk that never ends.
        /// </summary>
        public override bool IsEnd(IDialogueNode node) => node is StopDialogue;
    }
}
