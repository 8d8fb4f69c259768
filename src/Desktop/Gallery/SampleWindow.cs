using Kelvarin.Engine;
using Kelvarin.Game;

namespace Kelvarin.Desktop.Gallery;

/// <summary>Stays below all sample windows, as the phone's home page does.</summary>
sealed class SampleHome : Frame
{
    public override void OnBackrack() { }
}

/// <summary>Covers the one before; the back key returns to it.</summary>
sealed class SampleWindow : Window
{
    static int _count;

    public static void Open()
    {
        var window = new SceneObject("window", CanvasHelper.WindowsLayer, active: false);
        int number = ++_count;
        window.Area("paper", 0, 0, Screen.Width, Screen.Height, new Shape(0, Look.Dusk, Look.Elements[number % 4].Shade(-0.6f)));
        window.Text($"第 {number} 个窗口", 0, 500, Screen.Width, 100, 60, alignment: Alignment.Center, bold: true);
        window.Button("next", "再开一个", 290, 760, 500, Parts.MainButton, Open);
        window.Button("close", "返回", 290, 900, 500, Parts.PlainButton, FrameStack.Backrack);
        window.Add<SampleWindow>().Show();
    }
}
