namespace Kelvarin.Game.NpcChat;

/// <summary>The lines of a conversation before its current node. They follow from the graph and the recorded replies.</summary>
public static class NpcChatHistory
{
    public static List<NpcChatRecord> Rebuild(DialogueTree tree, NpcInfo talk, NpcConfig npc, Str texts)
    {
        var records = new List<NpcChatRecord>();
        var visited = new HashSet<int>();
        // A loop would go round for ever, because each choice has only one recorded reply.
        for (int id = tree.InitialId; id != talk.NodeId && visited.Add(id) && tree.Item(id) is INpcChatNode node and not Idle;)
        {
            int reply = 0;
            switch (node)
            {
                case Say line:
                    records.Add(NpcChatRecord.Of(line, npc.Id, isNew: false));
                    break;
                case Branch choice:
                    // An update may have inserted this question above the place where the talk stands.
                    reply = talk[id] ?? 0;
                    records.Add(NpcChatRecord.OfReply(choice, reply, isNew: false));
                    break;
                case Offline:
                    records.Add(NpcChatRecord.OfTip(texts.OfflieMessage, npc));
                    records.Add(NpcChatRecord.OfTip(texts.LoginMessage, npc));
                    break;
            }
            id = node.GetNextId(reply);
        }
        return records;
    }
}
