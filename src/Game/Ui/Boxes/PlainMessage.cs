namespace Kelvarin.Game;

/// <summary>
/// A message that always appears. It uses the game's box if the scene has a canvas, and otherwise one that is built in code and survives
/// scene switches.
/// </summary>
public static class PlainMessage
{
    static readonly Color Night = Color.Parse("#12172E"), Dusk = Color.Parse("#232B54"),
        Mist = Color.Parse("#EEF1FF"), Lamp = Color.Parse("#FFB454"),
        Ink = Color.Parse("#1B2140");

    /// <summary>Explains why the player's data can't be saved.</summary>
    public static void Show(StoreException problem, Action? closed = null) => Show(AdviceFor(problem), closed);

    /// <summary>Says what the player can do after a failure.</summary>
    public static string AdviceFor(Exception failure) => failure is not StoreException problem ? "再试一次吧。" : problem.Error switch
    {
        StoreError.InUse => "游戏已经在运行了。\n请先关闭另一个游戏窗口。",
        StoreError.DiskFull => "磁盘空间不足，无法保存进度。\n请先清理一些空间。",
        StoreError.ReadOnly => $"这个文件夹或里面的文件不能写入，进度存不进去：\n{GameFolder.Root}",
        _ => $"这里出了点问题：\n{problem.Message}",
    };

    /// <param name="closed">Runs when the player has read it.</param>
    public static void Show(string text, Action? closed = null, string confirm = "确定")
    {
        if (CanvasHelper.Instanse is null || !ShowInBox(text, closed)) ShowPlainly(text, closed, confirm);
    }

    /// <summary>Returns false if the box itself can't be loaded.</summary>
    static bool ShowInBox(string text, Action? closed)
    {
        try
        {
            var box = SimpleMsgBox.Instance.DisplayProblem(text);
            if (closed is not null) box.OnCompleted(closed);
            return true;
        }
        catch (Exception e)
        {
            Log.Exception(e, "The message box");
            return false;
        }
    }

    static void ShowPlainly(string text, Action? closed, string confirm)
    {
        var message = new SceneObject("message");
        message.World.Scenes.MakePersistent(message);
        message.Add<Canvas>().SortingOrder = short.MaxValue;
        Fill(message, "shade", new(1080, 1920), default, Night with { A = 0.7f });
        var panel = Round(Fill(message, "panel", new(888, 520), default, Dusk), 36).Object;
        Write(panel, text, new(792, 280), new(0, 76), Mist);
        var face = Round(Fill(panel, "confirm", new(400, 112), new(0, -156), Lamp), 56);
        Write(face.Object, confirm, new(400, 112), default, Ink);
        var button = face.Object.Add<Button>();
        button.TargetGraphic = face;
        button.Clicked.Add(() =>
        {
            message.Destroy();
            closed?.Invoke();
        });
    }

    static Image Fill(SceneObject parent, string name, Vector2 size, Vector2 place, Color color)
    {
        var image = new SceneObject(name, parent).Add<Image>();
        (image.RectTransform.Size, image.RectTransform.AnchoredPosition, image.Color) = (size, place, color);
        return image;
    }

    /// <summary>Gives the image rounded corners, using a nine-sliced disc.</summary>
    static Image Round(Image image, int radius)
    {
        int size = radius * 2;
        var disc = new Texture("disc", size, size, TextureFormat.Coverage);
        for (int i = 0; i < size * size; i++)
        {
            float outside = Vector2.Distance(new(i % size + 0.5f, i / size + 0.5f), new(radius)) - radius;
            disc.Pixels[i] = (byte)(Math.Clamp(0.5f - outside, 0, 1) * 255);
        }
        image.Sprite = new Sprite("disc", disc, new(0, 0, size, size)) { Border = new(radius) };
        image.Type = ImageType.Sliced;
        return image;
    }

    static void Write(SceneObject parent, string text, Vector2 size, Vector2 place, Color color)
    {
        var label = new SceneObject("text", parent).Add<Label>();
        (label.RectTransform.Size, label.RectTransform.AnchoredPosition, label.Color) = (size, place, color);
        (label.Text, label.FontSize, label.Alignment) = (text, 40, Alignment.Center);
    }
}
