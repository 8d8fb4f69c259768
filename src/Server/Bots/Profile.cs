using NetMsg.Card;

namespace Kelvarin.Server;

/// <summary>The public profile of a player or a bot.</summary>
sealed record Profile(long Id, string Name, int Head, int Frame, bool IsOnline, bool IsIdle, TutorialProgress Progress)
{
    public PlayerDynamic ToMessage(PlayerDynamicTag tags)
    {
        var (numbers, texts) = (new List<int>(), new List<string>());
        Add(PlayerDynamicTag.Head, Head);
        Add(PlayerDynamicTag.HeadFrame, Frame);
        Add(PlayerDynamicTag.Online, IsOnline ? 1 : 0);
        Add(PlayerDynamicTag.Idle, IsIdle ? 1 : 0);
        Add(PlayerDynamicTag.CardProcess, (int)Progress);
        if (tags.HasFlag(PlayerDynamicTag.Name)) texts.Add(Name);
        return new(Id, numbers, texts);

        void Add(PlayerDynamicTag tag, int value)
        {
            if (tags.HasFlag(tag)) numbers.Add(value);
        }
    }
}
