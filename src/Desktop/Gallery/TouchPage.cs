using System.Numerics;
using Kelvarin.Data;
using Kelvarin.Engine;

namespace Kelvarin.Desktop.Gallery;

/// <summary>Cards that are dragged into slots, and pictures in all their ways: filled, masked, with shadow and outline.</summary>
[GalleryPage("touch", "触摸", Order = 5)]
static class TouchPage
{
    const string Moon = "M30 6 A18 18 0 1 0 42 30 A14 14 0 0 1 30 6 Z";

    public static void Build(SceneObject page)
    {
        var told = page.Text("把牌拖进空位。", 48, 860, 984, 60, 34, Look.Haze, Alignment.Center, name: "told");
        for (int i = 0; i < 3; i++)
        {
            var slot = page.Area($"slot {i}", 90 + i * 310, 30, 280, 380,
                new Shape(24, Look.Ink, Look.Ink) { Line = Look.Slate, LineWidth = 4 });
            slot.Object.Text($"空位 {i + 1}", 0, 0, 280, 380, 34, Look.Slate.Shade(0.3f), Alignment.Center);
            slot.Object.Add<CardSlot>();
        }
        for (int i = 0; i < 3; i++)
        {
            var color = Look.Elements[i];
            var card = page.Area($"card {i}", 150 + i * 280, 470, 220, 320,
                new Shape(24, color.Shade(0.1f), color.Shade(-0.45f)) { Line = color.Shade(0.35f), LineWidth = 5, Shadow = 14 });
            card.Object.Sign(Moon, 50, 70, 120, Look.Mist, strokeWidth: 0);
            card.Object.Text($"{Look.ElementNames[i]}之牌", 0, 220, 220, 70, 36, alignment: Alignment.Center, bold: true);
            card.RectTransform.CenterPivot();
            card.Object.Add<DraggedCard>().Told = text => told.Text = text;
        }
        BuildPictures(page);
    }

    static void BuildPictures(SceneObject page)
    {
        var panel = page.Area("pictures", 48, 950, 984, 600, Parts.Panel).Object;
        panel.Area("track", 60, 60, 220, 220, new Shape(110, Look.Ink, Look.Ink) { Height = 220 });
        var wheel = panel.Area("wheel", 60, 60, 220, 220, new Shape(110, Look.Jade, Look.Jade.Shade(-0.3f)) { Height = 220 });
        (wheel.Type, wheel.FillMethod, wheel.FillOrigin) = (ImageType.Filled, FillMethod.Radial360, 2);
        var amount = panel.Text("", 60, 60, 220, 220, 44, alignment: Alignment.Center, bold: true, name: "amount");
        void Fill(float value) => (wheel.FillAmount, amount.Text) = (value, $"{value * 100:0}%");
        panel.Slider("fill", 60, 330, 864, 0.7f, Fill);
        Fill(0.7f);

        // A round window onto something square.
        var window = panel.Area("round window", 382, 60, 220, 220, new Shape(110, Look.Night, Look.Night) { Height = 220 }).Object;
        window.Add<ShapeMask>();
        window.Area("sky", 0, 0, 220, 220, new Shape(0, Color.Parse("#31508F"), Look.Night));
        window.Sign(Moon, 110, 20, 90, Look.Lamp, strokeWidth: 0);
        window.Area("hill", -60, 130, 260, 260, new Shape(120, Look.Jade.Shade(-0.5f), Look.Jade.Shade(-0.7f)));
        window.Area("near hill", 90, 160, 260, 260, new Shape(120, Look.Jade.Shade(-0.65f), Look.Jade.Shade(-0.8f)));

        var leaning = panel.Area("leaning", 714, 70, 190, 190, new Shape(48, Look.Ember, Look.Ember.Shade(-0.3f)) { Shadow = 14 });
        leaning.RectTransform.CenterPivot();
        leaning.Transform.LocalAngles = new(0, 0, 12);
        leaning.Object.Add<Button>().PressedScale = 0.94f;
        leaning.Object.Text("歪的\n也能点", 0, 0, 190, 190, 34, alignment: Alignment.Center, bold: true);

        var outlined = panel.Text("描边", 60, 450, 400, 110, 80, Look.Lamp, Alignment.Center, bold: true).Object.Add<Outline>();
        (outlined.EffectColor, outlined.EffectDistance) = (Color.Parse("#7A4A10"), new(5));
        var shadow = panel.Text("投影", 520, 450, 400, 110, 80, Look.Mist, Alignment.Center, bold: true).Object.Add<Shadow>();
        (shadow.EffectColor, shadow.EffectDistance) = (Look.Sky.WithAlpha(0.7f), new(7, -7));
    }
}

/// <summary>Lights up while a card is over it.</summary>
sealed class CardSlot : Component, IPointerEnter, IPointerExit
{
    public void OnPointerEnter(PointerEvent e)
    {
        if (e.Dragged?.Get<DraggedCard>() is not { } card) return;
        card.Slot = this;
        Get<Image>()!.Color = Look.Lamp;
    }

    public void OnPointerExit(PointerEvent e)
    {
        if (e.Dragged?.Get<DraggedCard>() is { } card && card.Slot == this) card.Slot = null;
        Get<Image>()!.Color = Color.White;
    }
}

/// <summary>Follows the finger, and settles in the slot below it or goes home.</summary>
sealed class DraggedCard : Component, IPointerDown, IPointerUp, IBeginDrag, IDrag, IEndDrag
{
    Vector3 _grip, _home;

    public CardSlot? Slot;
    public Action<string> Told = _ => { };

    protected override void OnWake() => _home = Transform.Position;

    public void OnPointerDown(PointerEvent e) => Transform.LocalScale = new(1.06f);
    public void OnPointerUp(PointerEvent e) => Transform.LocalScale = Vector3.One;

    public void OnBeginDrag(PointerEvent e)
    {
        _grip = Transform.Position - new Vector3(e.PressPosition, 0);
        Object.MoveToFront();
        // What lies below must hear of the pointer.
        Object.Require<CanvasGroup>().BlocksRaycasts = false;
    }

    public void OnDrag(PointerEvent e) => Transform.Position = new Vector3(e.Position, 0) + _grip;

    public void OnEndDrag(PointerEvent e)
    {
        Object.Require<CanvasGroup>().BlocksRaycasts = true;
        string name = Object.GetInChildren<Label>()!.Text;
        Told(Slot is null ? $"{name}回去了" : $"{name}放好了");
        Transform.Position = Slot is null ? _home : new Vector3(Slot.Object.Rect!.WorldBounds.Center, 0);
        if (Slot is not null) Slot.Get<Image>()!.Color = Color.White;
        Slot = null;
    }
}
