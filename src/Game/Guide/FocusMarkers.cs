namespace Kelvarin.Game;

/// <summary>Makes an object a guide target. It stays registered while it is hidden, so that a guide can show it again.</summary>
public sealed partial class GuideFoucsAble : Component, IFocusAble
{
    [Stored] string _focusName = "";

    /// <summary>The target, where that is not this component's own object.</summary>
    [Stored] SceneObject? _appoint;

    public string FocusName => _focusName;

    SceneObject IFocusAble.Object => _appoint.Live() ?? Object;

    /// <summary>Replaces the name. The marker registers under it when it is next enabled.</summary>
    public void SetName(string name)
    {
        if (name != _focusName) GuideManager.RemoveFocus(this);
        _focusName = name;
    }

    protected override void OnWake() => GuideManager.RegisterFocus(this);

    /// <summary>A marker of the same name may have taken its place while it was hidden.</summary>
    protected override void OnEnable() => GuideManager.RegisterFocus(this);

    protected override void OnDestroy() => GuideManager.RemoveFocus(this);
}

/// <summary>Marks a part of a card on the battle board as a guide target. The tutorial seat registers and removes it.</summary>
public sealed partial class CardFocusAble : Component, IFocusAble
{
    /// <summary>Stands between the card's name and the part's.</summary>
    public const char Separator = '|';

    public string FocusName { get; private set; } = "";

    /// <summary>Takes its name from the card that the view above it shows, and from its own object.</summary>
    public void Initailize() => FocusName = $"{Object.GetInParents<FieldCardRenderer>()?.Cfg?.Name}{Separator}{Object.Name}";
}
