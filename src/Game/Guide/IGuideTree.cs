namespace Kelvarin.Game;

/// <summary>A step of a guide graph.</summary>
public interface IGuideNode : IDialogueNode
{
    /// <summary>Calls the <c>HandleGuide</c> overload for the node's own class.</summary>
    void ExecuteGuide(IGuideTree tree);
}

/// <summary>Gives each guide node its effect.</summary>
public interface IGuideTree
{
    void HandleGuide(AddNpc node);
    void HandleGuide(CardOpWaitNode node);
    void HandleGuide(FinishGuide node);
    void HandleGuide(GetCall node);
    void HandleGuide(GuideMask node);
    void HandleGuide(GuideOver node);
    void HandleGuide(GuideStart node);
    void HandleGuide(HideDialogueMessageBox node);
    void HandleGuide(OpenCardTutoSkip node);
    void HandleGuide(OpenDragon node);
    void HandleGuide(RunScene node);
    void HandleGuide(ShowAttackOrder node);
    void HandleGuide(ShowDragOrClick node);
    void HandleGuide(ShowFocus node);
    void HandleGuide(ShowOrHideFocus node);
    void HandleGuide(ShowSay node);
    void HandleGuide(ShowSystemNotice node);
    void HandleGuide(WaitBeginDrag node);
    void HandleGuide(WaitClick node);
    void HandleGuide(WaitEndDrag node);
    void HandleGuide(WaitPointerDown node);
    void HandleGuide(WaitPointerUp node);
}
