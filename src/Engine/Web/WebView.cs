using System.Numerics;
using System.Security;
using System.Xml;
using System.Xml.Linq;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// Shows a page that its owner reaches only by text messages, as it would a web page. There is no browser behind it: the HTML names a
/// <see cref="WebViewPage"/> and holds its settings, <c>&lt;meta name="page" content="CityPage"/&gt;</c>.
/// </summary>
public sealed partial class WebView : UiComponent
{
    WebViewPage? _page;
    bool _isStarting;

    [Stored]
    public bool Visible
    {
        get;
        set
        {
            field = value;
            _page.Live()?.Object.IsActive = value;
        }
    } = true;

    /// <summary>Name of the page that it shows from the start; empty for none.</summary>
    [Stored] public string InitialUrl = "";

    /// <summary>Creates a page by its name under the given object. Set it before the first <see cref="LoadHtml"/>.</summary>
    public Func<string, SceneObject, WebViewPage> CreatePage { get; set; } =
        (name, _) => throw new ArgumentException($"There is no page {name}");

    /// <summary>Raised in the frame after <see cref="Initialize"/>; pages can be loaded from then on.</summary>
    public Signal Initialized { get; } = new();

    /// <summary>A message from the page.</summary>
    public Signal<string> MessageEmitted { get; } = new();

    public void Initialize() => _isStarting = true;

    /// <summary>Replaces the page. One that can't be read or created is logged, and the view stays empty.</summary>
    public void LoadHtml(string html)
    {
        _page.Live()?.Object.Destroy();
        _page = null;
        try
        {
            var settings = XElement.Parse(html).Descendants("meta")
                .ToDictionary(meta => (string?)meta.Attribute("name") ?? "", meta => (string?)meta.Attribute("content") ?? "");
            _page = CreatePage(settings.GetValueOrDefault("page", ""), Object);
            _page.View = this;
            _page.Object.IsActive = Visible;
            _page.OnLoad(settings);
        }
        catch (Exception e) when (e is XmlException or ArgumentException)
        {
            Log.Exception(e, "The web view can't show its page");
        }
    }

    public void PostMessage(string message) => _page.Live()?.OnMessage(message);

    /// <summary>Clicks on the page, at a point from 0,0 (the upper left corner) to 1,1.</summary>
    public void Click(Vector2 point) => _page.Live()?.OnClick(point);

    protected override void OnFrame()
    {
        if (!_isStarting) return;
        _isStarting = false;
        if (InitialUrl.Length > 0) LoadHtml($"<html><meta name='page' content='{SecurityElement.Escape(InitialUrl)}'/></html>");
        Initialized.Invoke();
    }
}

/// <summary>A page in a <see cref="WebView"/>, on the root of its own object.</summary>
public abstract partial class WebViewPage : Component
{
    internal WebView? View { get; set; }

    /// <summary>Sends a message to the view's owner.</summary>
    protected void Emit(string message) => View.Live()?.MessageEmitted.Invoke(message);

    /// <param name="settings">The page's <c>meta</c> elements, by name.</param>
    protected internal abstract void OnLoad(IReadOnlyDictionary<string, string> settings);

    protected internal abstract void OnMessage(string message);

    /// <summary>The point is 0,0 at the upper left corner and 1,1 at the lower right one.</summary>
    protected internal virtual void OnClick(Vector2 point) { }
}
