using Kelvarin.Data;

namespace Kelvarin.Engine;

public sealed partial class OptionData
{
    [Stored] public string Text { get; set; } = "";
    [Stored] public Sprite? Image { get; set; }
}

/// <summary>
/// Lets the player choose one option from a list that opens on a tap. The list is a copy of the template and no taller than it. The toggle
/// that contains <see cref="ItemText"/> is copied for each option, and its parent scrolls.
/// </summary>
public partial class DropDown : Selectable, IPointerClick
{
    /// <summary>The list's sorting order, above everything else on a screen.</summary>
    const int PopupOrder = 30000;

    SceneObject? _popup;
    int _value;

    /// <summary>Hidden while the drop-down is active.</summary>
    [Stored]
    public RectTransform? Template
    {
        get;
        set
        {
            field = value;
            if (IsRunning) HideTemplate();
        }
    }

    [Stored] public Label? CaptionText { get; set; }
    [Stored] public Image? CaptionImage { get; set; }
    [Stored] public Label? ItemText { get; set; }
    [Stored] public Image? ItemImage { get; set; }

    [Stored]
    public List<OptionData> Options
    {
        get;
        set
        {
            field = value ?? [];
            ShowCaption();
        }
    } = [];

    /// <summary>Duration of the list's fade in and out, in seconds.</summary>
    [Stored] public float AlphaFadeSpeed { get; set; } = 0.15f;

    /// <summary>The index of the selected option; 0 if there are no options.</summary>
    [Stored]
    public int Value
    {
        get => Math.Clamp(_value, 0, Math.Max(0, Options.Count - 1));
        set => Set(value, notify: true);
    }

    public Signal<int> ValueChanged { get; } = new();

    public bool IsOpen => _popup.Live() is not null;

    public void SetWithoutNotify(int value) => Set(value, notify: false);

    /// <summary>Replaces the options with plain texts; keeps the value if it is still in range.</summary>
    public void SetOptions(params IEnumerable<string> texts) => Options = [.. texts.Select(text => new OptionData { Text = text })];

    public virtual void OnPointerClick(PointerEvent e)
    {
        if (IsInteractable) Open();
    }

    public void Open()
    {
        if (IsOpen || !IsRunning || Template.Live() is not { } template || ItemText.Live() is null) return;
        var screen = Object;
        for (var at = Object; at is not null; at = at.Parent)
            if (at.Rect?.Canvas is not null) screen = at;

        _popup = new SceneObject("drop-down list", screen) { IsTransient = true };
        _popup.Add<RectTransform>().Fill();
        var canvas = _popup.Add<Canvas>();
        (canvas.OverrideSorting, canvas.SortingOrder) = (true, PopupOrder);
        if (Canvas is { } own) canvas.SortingLayerName = own.SortingLayerName;
        // A blocker, so that a tap outside only closes the list.
        var around = _popup.Add<Image>();
        around.Color = Color.Clear;
        _popup.Add<EventTrigger>().On(PointerEventKind.Click).Add(_ => Close());
        _popup.Add(new OpenList { Close = Close });

        var list = template.Object.Copy(_popup).Rect!;
        var options = Fill(list);
        list.Object.IsActive = true;
        list.ForceLayout();
        Place(list, template, options.Height);
        if (options != list && options.Height > list.Height) LetScroll(list, options);
        World.Part<ControlFades>().Appear(list.Object.Require<CanvasGroup>(), AlphaFadeSpeed);
    }

    public void Close()
    {
        if (!IsOpen) return;
        _popup!.Destroy();
        _popup = null;
    }

    /// <summary>The back key and Enter close the list.</summary>
    internal sealed class OpenList : Component, IKeyLayer
    {
        public required Action Close { get; init; }
        public Action BackAction => Close;
        public Action EnterAction => Close;
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        HideTemplate();
        ShowCaption();
    }

    protected override void OnDisable()
    {
        Close();
        base.OnDisable();
    }

    void HideTemplate() => Template.Live()?.Object.IsActive = false;

    void Set(int value, bool notify)
    {
        int before = Value;
        _value = value;
        if (Options.Count > 0 && IsAwake) _value = Value;
        if (Value == before) return;
        ShowCaption();
        if (notify) ValueChanged.Invoke(Value);
    }

    void ShowCaption()
    {
        if (!IsAwake) return;
        var chosen = Options.Count > 0 ? Options[Value] : null;
        if (CaptionText.Live() is { } text) text.Text = chosen?.Text ?? "";
        if (CaptionImage.Live() is not { } image) return;
        image.Sprite = chosen?.Image;
        image.IsEnabled = image.Sprite is not null;
    }

    /// <summary>Copies the template's toggle for each option and returns their parent.</summary>
    RectTransform Fill(RectTransform list)
    {
        var pattern = list.Object.GetInChildren<Toggle>();
        if (pattern is null) return list;
        string textPath = PathBelow(ItemText!.Object), imagePath = ItemImage.Live() is { } image ? PathBelow(image.Object) : "";
        var parent = pattern.Object.Parent!;
        for (int i = 0; i < Options.Count; i++)
        {
            var item = pattern.Object.Copy(parent, $"option {i}");
            item.IsActive = true;
            (textPath == "" ? item : item.Find(textPath))?.Get<Label>()?.Text = Options[i].Text;
            if (imagePath != "" && item.Find(imagePath)?.Get<Image>() is { } icon)
                (icon.Sprite, icon.IsEnabled) = (Options[i].Image, Options[i].Image is not null);
            var toggle = item.Get<Toggle>()!;
            toggle.Group = null;
            toggle.SetWithoutNotify(i == Value);
            int index = i;
            toggle.ValueChanged.Add(_ =>
            {
                Close();
                Value = index;
            });
        }
        pattern.Object.Destroy();
        if (parent.Get<LayoutGroup>() is null) parent.Add<VerticalLayoutGroup>().ChildForceExpandWidth = true;
        parent.Require<ContentSizeFitter>().VerticalFit = FitMode.PreferredSize;
        return parent.Rect!;
    }

    /// <summary>Returns the path from an option's toggle to one of its descendants.</summary>
    static string PathBelow(SceneObject part)
    {
        string path = "";
        for (var at = part; at is not null && at.Get<Toggle>() is null; at = at.Parent) path = path == "" ? at.Name : $"{at.Name}/{path}";
        return path;
    }

    /// <summary>
    /// Places the list at the template's position, shrunk to its options, and flips it above the control if it doesn't fit below.
    /// </summary>
    void Place(RectTransform list, RectTransform template, float content)
    {
        var (from, size) = (template.WorldBounds, template.Size);
        float height = Math.Min(size.Y, content);
        var scale = template.Scale;
        var screen = ((RectTransform)list.Parent!).WorldBounds;
        float top = from.YMax, bottom = top - height * scale.Y;
        if (bottom < screen.Y) top = Math.Min(screen.YMax, RectTransform.WorldBounds.YMax + height * scale.Y);

        list.AnchorMin = list.AnchorMax = list.Pivot = new(0, 1);
        list.Size = new(size.X, height);
        list.Position = new(from.X, top, template.Position.Z);
        list.ForceLayout();
    }

    /// <summary>Makes an overlong list scrollable and brings the selected option into view.</summary>
    void LetScroll(RectTransform list, RectTransform options)
    {
        var scroll = list.Object.GetInChildren<ScrollView>();
        if (scroll is null)
        {
            list.Object.Add<RectMask>();
            scroll = list.Object.Add<ScrollView>();
            (scroll.Content, scroll.Horizontal) = (options, false);
        }
        scroll.VerticalNormalizedPosition = 1 - Value / Math.Max(1f, Options.Count - 1);
    }
}
