namespace Kelvarin.Game;

/// <summary>Where a pointer event has to happen for a wait node to accept it.</summary>
public enum InputType { ClickAnyWhere, ClickFocus, DragFocus, DropFocus }

public enum WaitingInputType { Click, PointerUp, PointerDown, PointerEnter, BeginDrag, Drag, EndDrag }

/// <summary>A guide node that waits for one pointer event.</summary>
public interface IWaitingInput
{
    InputType InputType { get; }
    string FocusName { get; }

    /// <summary>The accepted event is held back until the guide leaves this node; 0 delivers it at once.</summary>
    int CallBackNodeId { get; }
    int NextId { get; }
    WaitingInputType WaitingInputType { get; }
}

/// <summary>A wait node with at most one target.</summary>
public abstract partial class TargetWaitNode : IGuideNode, IWaitingInput
{
    [Stored] public InputType ClickType;
    [Stored] public string TargetName = "";
    [Stored, NodeReference] public int CallBackNode;
    [Stored, NodeOutput] public int InputId;

    public InputType InputType => ClickType;
    public string FocusName => TargetName;
    public int CallBackNodeId => CallBackNode;
    public int NextId => InputId;
    public abstract WaitingInputType WaitingInputType { get; }

    public abstract void ExecuteGuide(IGuideTree tree);
}

/// <summary>Waits for a tap. This is what buttons react to.</summary>
public sealed partial class WaitClick : TargetWaitNode
{
    public override WaitingInputType WaitingInputType => WaitingInputType.Click;

    public override void ExecuteGuide(IGuideTree tree) => tree.HandleGuide(this);
}

/// <summary>Waits for a press.</summary>
public sealed partial class WaitPointerDown : TargetWaitNode
{
    public override WaitingInputType WaitingInputType => WaitingInputType.PointerDown;

    public override void ExecuteGuide(IGuideTree tree) => tree.HandleGuide(this);
}

/// <summary>Waits for a release. This is what app icons react to.</summary>
public sealed partial class WaitPointerUp : TargetWaitNode
{
    public override WaitingInputType WaitingInputType => WaitingInputType.PointerUp;

    public override void ExecuteGuide(IGuideTree tree) => tree.HandleGuide(this);
}

/// <summary>Waits until the pointer starts to drag.</summary>
public sealed partial class WaitBeginDrag : TargetWaitNode
{
    public override WaitingInputType WaitingInputType => WaitingInputType.BeginDrag;

    public override void ExecuteGuide(IGuideTree tree) => tree.HandleGuide(this);
}

/// <summary>Moves <see cref="DragTarget"/> with the pointer and waits until it is dropped on <see cref="FieldTarget"/>.</summary>
public sealed partial class WaitEndDrag : IGuideNode, IWaitingInput
{
    [Stored] public InputType ClickType;
    [Stored] public string FieldTarget = "", DragTarget = "";
    [Stored, NodeReference] public int CallBackNode;
    [Stored, NodeOutput] public int InputId;

    /// <summary>Where the guide goes after a drop anywhere else.</summary>
    [Stored, NodeOutput] public int BackId;

    public InputType InputType => ClickType;
    public string FocusName => FieldTarget;
    public int CallBackNodeId => CallBackNode;
    public int NextId => InputId;
    public WaitingInputType WaitingInputType => WaitingInputType.EndDrag;

    public void ExecuteGuide(IGuideTree tree) => tree.HandleGuide(this);
}
