namespace Kelvarin.Game;

// The guide nodes that do something and then go on.

public enum WaitingOpType { Invalid, DrawCard, PlayCard, UseSkill, PassiveSkill, CardDeath, TurnStart, PropertyModify }

/// <summary>Activates the guide layer. Every guide begins with it.</summary>
public sealed partial class GuideStart : IGuideNode
{
    [Stored, NodeOutput] public int NextId;

    public void ExecuteGuide(IGuideTree tree) => tree.HandleGuide(this);
}

/// <summary>Switches the dimming of the screen. The layer blocks taps either way.</summary>
public sealed partial class GuideMask : IGuideNode
{
    [Stored] public bool IsMask;

    /// <summary>Makes the dimming fully transparent.</summary>
    [Stored] public bool Lucency;
    [Stored, NodeOutput] public int NextId;

    public void ExecuteGuide(IGuideTree tree) => tree.HandleGuide(this);
}

/// <summary>Types a message. It goes on when the typing ends or, without a <see cref="NextId"/>, offers up to two replies.</summary>
public sealed partial class ShowSay : IGuideNode
{
    [Stored, NodeText] public string Content = "";

    /// <summary>Seconds that the typing takes.</summary>
    [Stored] public float Time = 2;
    [Stored, NodeOutput(Unless = nameof(Branch1))] public int NextId;
    [Stored] public SayBranch Branch1 = new(), Branch2 = new();

    public void ExecuteGuide(IGuideTree tree) => tree.HandleGuide(this);
}

/// <summary>A reply of <see cref="ShowSay"/>. With a blank name it has no button.</summary>
public sealed partial class SayBranch
{
    [Stored, NodeText] public string ButtonName = "";
    [Stored, NodeOutput] public int NextId;
}

/// <summary>Hides the box of <see cref="ShowSay"/>.</summary>
public sealed partial class HideDialogueMessageBox : IGuideNode
{
    [Stored, NodeOutput] public int NextId;

    public void ExecuteGuide(IGuideTree tree) => tree.HandleGuide(this);
}

/// <summary>Rings, and goes on at once to the wait for the answer button.</summary>
public sealed partial class GetCall : IGuideNode
{
    /// <summary>The voice clip that plays when the player answers.</summary>
    [Stored, NodeText, Sound] public string AudioName = "";
    [Stored, NodeOutput] public int NextId;

    /// <summary>Where the guide goes on when the clip has ended.</summary>
    [Stored, NodeOutput] public int AnswerId;

    public void ExecuteGuide(IGuideTree tree) => tree.HandleGuide(this);
}

/// <summary>Replaces the highlights. A target that registers later is highlighted then.</summary>
public sealed partial class ShowFocus : IGuideNode
{
    [Stored] public List<string> FocusTargets = [];
    [Stored] public bool Show = true;
    [Stored, NodeOutput] public int NextId;

    public void ExecuteGuide(IGuideTree tree) => tree.HandleGuide(this);
}

/// <summary>Shows the hand tapping <see cref="Target1"/>, or dragging it to <see cref="Target2"/>.</summary>
public sealed partial class ShowDragOrClick : IGuideNode
{
    [Stored] public string Target1 = "", Target2 = "";
    [Stored] public bool Show = true;
    [Stored, NodeOutput] public int NextId;

    public void ExecuteGuide(IGuideTree tree) => tree.HandleGuide(this);
}

/// <summary>Activates or deactivates a target's object.</summary>
public sealed partial class ShowOrHideFocus : IGuideNode
{
    [Stored] public string Focus = "";
    [Stored] public bool IsShow;
    [Stored, NodeOutput] public int NextId;

    public void ExecuteGuide(IGuideTree tree) => tree.HandleGuide(this);
}

/// <summary>Marks a guide as done, this or another, and goes on.</summary>
public sealed partial class FinishGuide : IGuideNode
{
    [Stored] public GuideNameEnum GuideName;
    [Stored, NodeOutput] public int NextId;

    public void ExecuteGuide(IGuideTree tree) => tree.HandleGuide(this);
}

/// <summary>Shows a friend request from a story character. The chat app must be open.</summary>
public sealed partial class AddNpc : IGuideNode
{
    [Stored] public int NpcId;
    [Stored, NodeOutput] public int NextId;

    public void ExecuteGuide(IGuideTree tree) => tree.HandleGuide(this);
}

/// <summary>Shows the chat app's system notice as the target <see cref="FocusName"/>, or hides it. The app must be open.</summary>
public sealed partial class ShowSystemNotice : IGuideNode
{
    [Stored] public bool Show;
    [Stored, NodeOutput] public int NextId;
    [Stored] public string FocusName = "";

    public void ExecuteGuide(IGuideTree tree) => tree.HandleGuide(this);
}

/// <summary>Waits until a tutorial battle has played a number of events of one kind.</summary>
public sealed partial class CardOpWaitNode : IGuideNode
{
    [Stored] public WaitingOpType WaitType;
    [Stored] public int WaitCount = 1;
    [Stored, NodeOutput] public int NextId;

    public void ExecuteGuide(IGuideTree tree) => tree.HandleGuide(this);
}

/// <summary>Replaces the battle's return button with the panel that skips the tutorial.</summary>
public sealed partial class OpenCardTutoSkip : IGuideNode
{
    [Stored, NodeOutput] public int NextId;

    public void ExecuteGuide(IGuideTree tree) => tree.HandleGuide(this);
}

/// <summary>Shows or hides the picture of the order in which cards attack.</summary>
public sealed partial class ShowAttackOrder : IGuideNode
{
    [Stored] public bool Show = true;
    [Stored, NodeOutput] public int NextId;

    public void ExecuteGuide(IGuideTree tree) => tree.HandleGuide(this);
}
