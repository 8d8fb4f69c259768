using System.Numerics;

namespace Kelvarin.Engine.Tests;

public sealed class WebViewTests : TestWorld
{
    internal sealed class EchoPage : WebViewPage
    {
        protected override void OnLoad(IReadOnlyDictionary<string, string> settings) =>
            Emit($"loaded with {settings.GetValueOrDefault("greeting", "nothing")}");

        protected override void OnMessage(string message) => Emit(message.ToUpperInvariant());
        protected override void OnClick(Vector2 point) => Emit($"clicked {point.X}");
    }

    [Fact]
    public void Its_first_page_answers_until_another_or_a_broken_one_replaces_it()
    {
        var view = new SceneObject("view").Add<WebView>();
        var told = new List<string>();
        view.CreatePage = (name, parent) =>
            name == "Echo" ? new SceneObject(name, parent).Add<EchoPage>() : throw new ArgumentException($"There is no page {name}");
        view.MessageEmitted.Add(told.Add);
        view.Initialized.Add(() => view.PostMessage("hello"));
        view.InitialUrl = "Echo";
        view.Initialize();
        Assert.Empty(told);
        Frames(1);

        view.LoadHtml("<html><meta name='page' content='Echo'/><meta name='greeting' content='a smile'/></html>");
        view.Click(new(0.5f, 0));
        view.LoadHtml("<html><meta name='page' content='Other'/></html>");
        view.PostMessage("anybody?");
        view.LoadHtml("<html>");
        view.PostMessage("anybody?");
        Assert.Equal(["loaded with nothing", "HELLO", "loaded with a smile", "clicked 0.5"], told);
    }
}
