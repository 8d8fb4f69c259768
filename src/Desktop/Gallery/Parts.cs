/*
 * Makes the gallery's controls as extension methods on the object that is to be their parent.
 * Placement goes through Box, which turns a distance from the upper left corner into a rect; Area
 * adds a stretchable picture drawn from a Shape, and the larger controls are put together from
 * Box, Area, Text and Sign. A switch, slider or drop-down gets its starting value or options
 * before the caller's handler is added, so setting it up is kept apart from a change by the user.
 * CenterPivot and Middle then adjust rects that Box has placed.
 */
using System.Numerics;
using Kelvarin.Data;
using Kelvarin.Engine;

namespace Kelvarin.Desktop.Gallery;

/// <summary>The parts that the gallery's pages are made of. Places count from the parent's upper left corner, y downwards.</summary>
static class Parts
{
    /// <summary>
    /// These shapes are shared templates. Code that needs another radius, height or colour takes a
    /// copy by "with", so the template stays as it is for the other controls.
    /// </summary>
    public static readonly Shape Panel = new(36, Look.Dusk.Shade(0.06f), Look.Dusk) { Shadow = 24, HasRim = true };
    public static readonly Shape Well = new(24, Look.Ink, Look.Ink);
    public static readonly Shape MainButton = new(56, Color.Parse("#FFC878"), Color.Parse("#FFA93F")) { Shadow = 10 };
    public static readonly Shape LockedButton = new(56, Look.Slate, Look.Slate);
    /// <summary>
    /// The clear Top does more than hide the fill: Button reads its alpha to choose the colour of
    /// the caption.
    /// </summary>
    public static readonly Shape PlainButton = new(56, Color.Clear, Color.Clear) { Line = Color.Parse("#5B68A8"), LineWidth = 3 };
    /// <summary>
    /// White here and in Knob, so that the colour set on each image decides what is seen.
    /// </summary>
    static readonly Shape Rail = new(6, Color.White, Color.White) { Height = 12 };
    static readonly Shape Knob = new(26, Color.White, Color.White) { Shadow = 8, Height = 52 };
    /// <summary>Path data for a sign.</summary>
    public const string Star = "M24 5 L30 18 L44 20 L33 29 L36 43 L24 36 L12 43 L15 29 L4 20 L18 18 Z";

    const string ArrowDown = "M12 18 L24 30 L36 18";

    extension(SceneObject parent)
    {
        public SceneObject Box(string name, float left, float top, float width, float height)
        {
            var rect = new SceneObject(name, parent).Add<RectTransform>();
            // Anchors and pivot sit on the parent's upper left corner, where y grows upwards, so
            // top is negated: left 48 and top 12 become (48, -12). As both anchors coincide,
            // SizeDelta is the size itself.
            rect.AnchorMin = rect.AnchorMax = rect.Pivot = new(0, 1);
            (rect.SizeDelta, rect.AnchoredPosition) = (new(width, height), new(left, -top));
            return rect.Object;
        }

        public Image Area(string name, float left, float top, float width, float height, Shape shape) =>
            parent.Box(name, left, top, width, height).Filled(shape);

        /// <summary>Gives the object itself a picture.</summary>
        public Image Filled(Shape shape)
        {
            // Sliced leaves the corners unstretched when the rect is larger than the sprite, so a
            // shape drawn without the rect's width still gets round corners.
            var image = parent.Add<Image>();
            (image.Sprite, image.Type) = (shape.Sprite(), ImageType.Sliced);
            return image;
        }

        public Image Sign(string path, float left, float top, float size, Color color, float strokeWidth = 5)
        {
            // The sign takes no raycasts, so a press on it reaches the control beneath, as with
            // the arrow of a drop-down.
            var image = parent.Box("sign", left, top, size, size).Add<Image>();
            (image.Sprite, image.Color, image.RaycastTarget) = (Paint.Sign(path, size, strokeWidth), color, false);
            return image;
        }

        public Label Text(string text, float left, float top, float width, float height, float size = 36, Color? color = null,
            Alignment alignment = Alignment.Left, bool bold = false, string name = "text")
        {
            // Null stands for Look.Mist, which can't be written as a default value in the
            // signature. Raycasts are off so that a caption doesn't catch the presses meant for
            // its button.
            var label = parent.Box(name, left, top, width, height).Add<Label>();
            (label.Text, label.FontSize, label.Color, label.Alignment) = (text, size, color ?? Look.Mist, alignment);
            (label.FontStyle, label.RaycastTarget, label.VerticalOverflow) =
                (bold ? FontStyle.Bold : FontStyle.Normal, false, TextOverflow.Overflow);
            return label;
        }

        public Button Button(string name, string text, float left, float top, float width, Shape shape, Action onClick, float height = 112)
        {
            // Half the height as radius makes the ends round: 44 for a height of 88, 56 for 112.
            // The pressed and disabled sprites below use the same radius, so the outline holds
            // when they are swapped in.
            shape = shape with { Radius = height / 2, Height = height };
            var button = parent.Box(name, left, top, width, height).Add<Button>();
            button.Object.Filled(shape);
            // A fill that can be seen gets dark text, a clear one light text. A dark fill
            // therefore also gets dark text, and the caller must recolour the caption, as RigPage
            // does.
            bool isMain = shape.Top.A > 0;
            button.Caption = button.Object.Text(text, 0, 0, width, height, height > 90 ? 40 : 32,
                isMain ? Look.Ink : Look.Mist, Alignment.Center, bold: true);
            button.SpriteState = new()
            {
                PressedSprite = (shape with { Top = shape.Top.Shade(-0.1f), Bottom = shape.Bottom.Shade(-0.1f) }).Sprite(),
                DisabledSprite = (LockedButton with { Radius = height / 2 }).Sprite(),
            };
            (button.Transition, button.PressedScale) = (Transition.SpriteSwap, 0.94f);
            button.Colors.DisabledColor = Color.White.WithAlpha(0.5f);
            // Turns and grows about its middle.
            button.RectTransform.CenterPivot();
            button.Clicked.Add(onClick);
            return button;
        }

        public Toggle Switch(string name, float left, float top, bool isOn, Action<bool> onChange)
        {
            var track = new Shape(32, Look.Slate, Look.Slate) { Height = 64 };
            var toggle = parent.Area(name, left, top, 112, 64, track).Object.Add<Toggle>();
            var on = toggle.Object.Area("on", 0, 0, 112, 64, track with { Top = Look.Jade, Bottom = Look.Jade });
            // Lies over the whole track, so it must let presses through to the toggle beneath.
            on.RaycastTarget = false;
            // The stretch for the knob's centre, from 32 to 80 within the 112 of the track. With a
            // knob 50 wide, 7 remain free at either end: 32 - 25 = 7 and 112 - (80 + 25) = 7.
            var way = toggle.Object.Box("way", 32, 0, 48, 64);
            var knob = way.Area("knob", 0, 0, 50, 50, Knob with { Radius = 25, Height = 50 });
            knob.RectTransform.Middle();
            (toggle.Graphic, toggle.HandleRect, toggle.Transition) = (on, knob.RectTransform, Transition.None);
            toggle.Colors.FadeDuration = 0.15f;
            toggle.IsOn = isOn;
            toggle.ValueChanged.Add(onChange);
            return toggle;
        }

        public Slider Slider(string name, float left, float top, float width, float value, Action<float> onChange)
        {
            var slider = parent.Box(name, left, top, width, 88).Add<Slider>();
            // Can't be seen but takes presses, so the full height of 88 can be grabbed and not
            // just the rail of 12.
            slider.Object.Add<Image>().Color = Color.Clear;
            slider.Object.Area("rail", 0, 38, width, 12, Rail).Color = Look.Slate;
            var fill = slider.Object.Area("fill", 0, 38, width, 12, Rail);
            fill.Color = Look.Lamp;
            (fill.RectTransform.AnchorMin, fill.RectTransform.AnchorMax) = (new(0, 1), new(1, 1));
            // The anchors now span the parent's width, so a SizeDelta of 0 across means "as wide
            // as the anchors". The two top anchors coincide, so 12 is still the height, and the
            // offset of 38 from Area stays.
            fill.RectTransform.SizeDelta = new(0, 12);
            var knob = slider.Object.Area("knob", 0, 0, 52, 52, Knob);
            knob.RectTransform.Middle();
            (slider.FillRect, slider.HandleRect, slider.TargetGraphic) = (fill.RectTransform, knob.RectTransform, knob);
            slider.Value = value;
            slider.ValueChanged.Add(onChange);
            return slider;
        }

        public TextField Field(string name, string hint, float left, float top, float width, float height = 112)
        {
            // The radius stops growing at a height of 112, so a taller field keeps corners of 56
            // instead of turning into a large oval.
            var well = new Shape(Math.Min(height, 112) / 2, Color.Parse("#151B38"), Color.Parse("#151B38"))
            {
                Line = Look.Slate,
                LineWidth = 3,
            };
            var field = parent.Area(name, left, top, width, height, well).Object.Add<TextField>();
            field.SpriteState = new() { SelectedSprite = (well with { Line = Look.Sky, LineWidth = 4 }).Sprite() };
            // A press shows the same frame as the focus that follows it, so the outline doesn't
            // change twice.
            field.SpriteState.PressedSprite = field.SpriteState.SelectedSprite;
            field.Transition = Transition.SpriteSwap;
            // Above 112 the field is laid out for several lines: text starts at the top with a
            // margin of 24, so a height of 300 leaves 252 for it. Up to 112 the text uses the full
            // height and is centred upright. Hint and text share these values, so that typed text
            // appears where the hint was.
            var alignment = height > 112 ? Alignment.TopLeft : Alignment.Left;
            float edge = height > 112 ? 24 : 0;
            field.Placeholder = field.Object.Text(hint, 48, edge, width - 96, height - 2 * edge,
                38, Look.Haze.WithAlpha(0.6f), alignment, name: "hint");
            field.TextComponent = field.Object.Text("", 48, edge, width - 96, height - 2 * edge, 38, alignment: alignment);
            (field.CustomCaretColor, field.CaretColor) = (true, Look.Lamp);
            return field;
        }

        public DropDown DropDown(string name, float left, float top, float width, string[] options, Action<int> onChange)
        {
            var drop = parent.Area(name, left, top, width, 112, PlainButton).Object.Add<DropDown>();
            drop.CaptionText = drop.Object.Text("", 48, 0, width - 130, 112, 38);
            drop.Object.Sign(ArrowDown, width - 92, 32, 48, Look.Haze);
            // The list hangs below the field: 112 for the field and a gap of 12 make 124.
            var list = drop.Object.Area("template", 0, 124, width, 600, Panel);
            var content = list.Object.Box("options", 0, 0, width, 100);
            (content.Rect!.AnchorMin, content.Rect.AnchorMax, content.Rect.SizeDelta) = (new(0, 1), new(1, 1), new(0, 100));
            var lines = content.Add<VerticalLayoutGroup>();
            (lines.Padding, lines.ChildForceExpandWidth) = (new(12), true);
            // The sample row for the options. Its picture is white but tinted clear, so it stays
            // unseen and can still take the press for its toggle.
            var row = content.Area("option", 0, 0, width, 96, Well with { Top = Color.White, Bottom = Color.White });
            row.Color = Color.Clear;
            // The layout group arranges the rows, so the height is told to it here as well as to
            // the rect.
            row.Object.Add<LayoutElement>().PreferredHeight = 96;
            var toggle = row.Object.Add<Toggle>();
            toggle.Transition = Transition.None;
            // The toggle's graphic, a background that marks the chosen row. The 10 by 10 is a mere
            // starting size, as the mark is then made to fill the row; the text is added later and
            // so is drawn above it.
            var mark = row.Object.Area("chosen", 0, 0, 10, 10, Well with { Top = Look.Slate, Bottom = Look.Slate });
            mark.RectTransform.Fill();
            (toggle.Graphic, mark.RaycastTarget) = (mark, false);
            drop.ItemText = row.Object.Text("", 36, 0, width - 100, 96, 36);
            drop.Template = list.RectTransform;
            // Comes after the caption, the item text and the template, so that these are in place
            // when the options arrive.
            drop.SetOptions(options);
            drop.ValueChanged.Add(onChange);
            return drop;
        }

        /// <summary>A window onto a content that is scrolled.</summary>
        public T Scroller<T>(string name, float left, float top, float width, float height) where T : ScrollView, new()
        {
            var window = parent.Box(name, left, top, width, height);
            // An unseen surface that lets a drag begin in the gaps of the content too. The content
            // itself is left to the caller.
            window.Add<Image>().Color = Color.Clear;
            window.Add<RectMask>();
            return window.Add<T>();
        }

        public ScrollBar ScrollBar(string name, float left, float top, float height)
        {
            var bar = parent.Area(name, left, top, 12, height, Rail).Object.Add<ScrollBar>();
            bar.Get<Image>()!.Color = Look.Ink;
            var handle = bar.Object.Area("handle", 0, 0, 12, 100, Rail);
            handle.Color = Look.Slate.Shade(0.25f);
            // Gives up the size from Area, as the scroll bar is to set the handle's extent along
            // the track.
            handle.RectTransform.Fill();
            (bar.HandleRect, bar.Direction, bar.TargetGraphic) = (handle.RectTransform, Direction.TopToBottom, handle);
            return bar;
        }
    }

    extension(RectTransform rect)
    {
        /// <summary>Keeps its place and turns about its middle from now on.</summary>
        public void CenterPivot()
        {
            // Moves the position by as much as the pivot is about to move, so the rect stays where
            // it is. For 228 by 88 with pivot (0, 1) that is (114, -44). It must run before the
            // new pivot is set, and after the size is known.
            rect.AnchoredPosition += rect.Size * (new Vector2(0.5f) - rect.Pivot);
            rect.Pivot = new(0.5f);
        }

        /// <summary>Lies in the middle of its parent.</summary>
        public void Middle()
        {
            // Unlike CenterPivot this moves the rect; its size is kept because the anchors still
            // coincide.
            rect.AnchorMin = rect.AnchorMax = rect.Pivot = new(0.5f);
            rect.AnchoredPosition = default;
        }
    }
}
