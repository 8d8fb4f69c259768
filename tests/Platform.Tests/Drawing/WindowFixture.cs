using Kelvarin.Data;
using Kelvarin.Engine;
using Kelvarin.Platform;
using static SDL.SDL3;

namespace Kelvarin.Tests;

/// <summary>Windows without a display for all tests that draw; they run one after another.</summary>
[CollectionDefinition(Name)]
public sealed class WindowTests : ICollectionFixture<WindowFixture>, ICollectionFixture<CardWindowFixture>
{
    public const string Name = "window";
}

/// <summary>A window that is drawn as without a graphics card.</summary>
public class WindowFixture : IDisposable
{
    public WindowFixture() : this("software") { }

    protected WindowFixture(string way)
    {
        Environment.SetEnvironmentVariable(GlRenderer.DrawingVariable, way);
        SDL_SetHint(SDL_HINT_VIDEO_DRIVER, "offscreen"u8);
        Log.MessageLogged += entry => Told.Add(entry.Message);
        Window = new GameWindow(Screen.Width / 4, Screen.Height / 4);
    }

    public GameWindow Window { get; }
    public List<string> Told { get; } = [];

    /// <summary>Draws one frame and returns its picture. At this size one pixel is 4 logical units.</summary>
    public Screenshot Draw(Action<DrawQueue> frame)
    {
        Screenshot? picture = null;
        Window.Capture(taken => picture = taken);
        Window.Step(frame);
        var test = TestContext.Current;
        if (Environment.GetEnvironmentVariable("KELVARIN_PICTURES") is { Length: > 0 } folder)
            picture!.Save(Path.Combine(folder, $"{test.TestClass?.TestClassSimpleName}.{test.TestMethod?.MethodName}.png"));
        return picture!;
    }

    public void Dispose() => Window.Dispose();
}

/// <summary>A window that is drawn as with a graphics card, whatever the driver is.</summary>
public sealed class CardWindowFixture() : WindowFixture("card");
