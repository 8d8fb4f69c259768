namespace Kelvarin.Game;

/// <summary>
/// The first screen, shown while the assets are checked and unpacked. It uses only the few pictures shipped outside the archive.
/// </summary>
sealed class UnpackView : IDisposable
{
    const float BarWidth = 660;

    static readonly Color Night = Color.Parse("#12172E"), Mist = Color.Parse("#EEF1FF"),
        Haze = Color.Parse("#A3ADD8"), Lamp = Color.Parse("#FFB454");

    readonly SceneObject _canvas;
    readonly List<Sprite> _sprites = [];

    public UnpackView(SceneObject parent)
    {
        _canvas = new SceneObject("unpacking", parent);
        _canvas.Add<Canvas>();
        Picture("night", null, default).RectTransform.Size = new(Screen.Width, Screen.Height);
        Picture("valley", "loading_valley", default);
        var lantern = Picture("lantern", "loading_lantern", new(0, 130));
        lantern.RectTransform.MoveYTo(166, 1.6f).Ease(Ease.InOutSine).BackAndForth();
        Picture("logo", "logo_large", new(0, 610));
        ProcessInfo = Text("status", 44, Mist, new(0, -576));
        ProcessInfo.FontStyle = FontStyle.Bold;

        ProcessObj = Group("process");
        Picture("track", "loading_track", new(0, -650), ProcessObj).RectTransform.Size = new(BarWidth, 20);
        ProcessImg = Picture("fill", "loading_fill", new(0, -650), ProcessObj);
        (ProcessImg.Type, ProcessImg.FillMethod, ProcessImg.FillAmount) = (ImageType.Filled, FillMethod.Horizontal, 0);
        Text("hint", 30, Haze, new(0, -710), ProcessObj).Text = "第一次打开会慢一点，以后就快了";

        MessageObj = Group("message");
        Picture("strip", null, new(0, -820), MessageObj).RectTransform.Size = new(Screen.Width, 96);
        Text("text", 36, Lamp, new(0, -820), MessageObj);
    }

    /// <summary>The status line.</summary>
    public Label ProcessInfo { get; }

    /// <summary>The progress bar and its hint, visible while unpacking.</summary>
    public SceneObject ProcessObj { get; }

    /// <summary>The bar; its fill amount is the progress.</summary>
    public Image ProcessImg { get; }

    /// <summary>A strip with a text, below the bar.</summary>
    public SceneObject MessageObj { get; }

    /// <summary>Frees the pictures, which belong to no asset root.</summary>
    public void Dispose()
    {
        foreach (var sprite in _sprites) sprite.Dispose();
    }

    /// <summary>A missing picture falls back to a plain area where that is useful.</summary>
    Image Picture(string name, string? picture, Vector2 place, SceneObject? parent = null)
    {
        var image = new SceneObject(name, parent ?? _canvas).Add<Image>();
        image.RectTransform.AnchoredPosition = place;
        image.Color = Night;
        if (picture is null) return image;
        string file = Path.Combine(AssetsDescription.BuiltInPath, picture.Sprite());
        if (File.Exists(file))
        {
            var data = DatabaseHelper.Deserialize<SpriteData>(File.ReadAllBytes(file));
            _sprites.Add(image.Sprite = data.ToSprite(data.ToTexture(picture), image.World.Part<Pictures>()));
            image.Color = Color.White;
            image.SetNativeSize();
        }
        else if (picture == "loading_fill") (image.Color, image.RectTransform.Size) = (Lamp, new(BarWidth, 20));
        return image;
    }

    SceneObject Group(string name)
    {
        var group = new SceneObject(name, _canvas, active: false);
        group.Add<RectTransform>();
        return group;
    }

    Label Text(string name, int size, Color color, Vector2 place, SceneObject? parent = null)
    {
        var label = new SceneObject(name, parent ?? _canvas).Add<Label>();
        (label.RectTransform.Size, label.RectTransform.AnchoredPosition) = (new(1000, 80), place);
        (label.FontSize, label.Color, label.Alignment) = (size, color, Alignment.Center);
        return label;
    }
}
