namespace Kelvarin.Game;

/// <summary>Stands in for a tab's page, and creates it from its template when it is first shown.</summary>
public sealed partial class LazyPage : Widget
{
    /// <summary>The root of its template has a <see cref="Widget"/>.</summary>
    [Stored] LazyWidget _source;

    Widget? _page;

    public override void Show()
    {
        base.Show();
        _page ??= _source.Value.Get<Widget>()!;
        _page.Show();
    }

    public override void Hide()
    {
        _page.Live()?.Hide();
        base.Hide();
    }
}
