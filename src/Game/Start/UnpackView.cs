namespace Kelvarin.Game;

/// <summary>The screen shown while the assets are unpacked. It uses only the few pictures shipped outside the archive.</summary>
sealed class UnpackView
{
    const float BarWidth = 660;

    static readonly Color Night = Color.Parse("#12172E"), Mist = Color.Parse("#EEF1FF"),
        Haze = Color.Parse("#A3ADD8"), Lamp = Color.Parse("#FFB454");

    readonly SceneObject _canvas;
    readonly Image _fill;
    readonly Label _status;

    public UnpackView(SceneObject parent)
    {
        _canvas = new SceneObject("unpacking", parent);
        _canvas.Add<Canvas>();
        Picture("night", null, default).RectTransform.Size = new(Screen.Width, Screen.Height);
        Picture("valley", "loading_valley", default);
        var lantern = Picture("lantern", "loading_lantern", new(0, 130));
        lantern.RectTransform.MoveYTo(166, 1.6f).Ease(Ease.InOutSine).BackAndForth();
        Picture("logo", "logo_large", new(0, 610));
        Picture("track", "loading_track", new(0, -650)).RectTransform.Size = new(BarWidth, 20);
        _fill = Picture("fill", "loading_fill", new(0, -650));
        (_fill.Type, _fill.FillMethod, _fill.FillAmount) = (ImageType.Filled, FillMethod.Horizontal, 0);
        _status = Text("status", 44, Mist, new(0, -576));
        _status.FontStyle = FontStyle.Bold;
        Text("hint", 30, Haze, new(0, -710)).Text = "第一次打开会慢一点，以后就快了";
    }

    public string Status { set => _status.Text = value; }

    /// <summary>From 0 to 1.</summary>
    public float Progress { set => _fill.FillAmount = value; }

    /// <summary>A missing picture falls back to a plain area where that is useful.</summary>
    Image Picture(string name, string? picture, Vector2 place)
    {
        var image = new SceneObject(name, _canvas).Add<Image>();
        image.RectTransform.AnchoredPosition = place;
        image.Color = Night;
        if (picture is null) return image;
        string file = Path.Combine(AssetsDescription.BuiltInPath, picture.Sprite());
        if (File.Exists(file))
        {
            var data = DatabaseHelper.Deserialize<SpriteData>(File.ReadAllBytes(file));
            image.Sprite = data.ToSprite(data.ToTexture(picture), image.World.Part<Pictures>());
            image.Color = Color.White;
            image.SetNativeSize();
        }
        else if (picture == "loading_fill") (image.Color, image.RectTransform.Size) = (Lamp, new(BarWidth, 20));
        return image;
    }

    Label Text(string name, int size, Color color, Vector2 place)
    {
        var label = new SceneObject(name, _canvas).Add<Label>();
        (label.RectTransform.Size, label.RectTransform.AnchoredPosition) = (new(1000, 80), place);
        (label.FontSize, label.Color, label.Alignment) = (size, color, Alignment.Center);
        return label;
    }
}
