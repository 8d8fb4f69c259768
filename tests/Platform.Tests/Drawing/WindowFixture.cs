using Kelvarin.Data;
using Kelvarin.Engine;
using Kelvarin.Platform;
using static SDL.SDL3;

namespace Kelvarin.Tests;

/// <summary>One window without a display for all tests that draw; they run one after another.</summary>
[CollectionDefinition(Name)]
public sealed class WindowTests : ICollectionFixture<WindowFixture>
{
    public const string Name = "window";
}

public sealed class WindowFixture : IDisposable
{
    public WindowFixture()
    {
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
        if (Environment.GetEnvironmentVariable("KELVARIN_PICTURES") is { Length: > 0 } folder)
            picture!.Save(Path.Combine(folder, $"{TestContext.Current.TestMethod?.MethodName}.png"));
        return picture!;
    }

    public void Dispose() => Window.Dispose();
}
