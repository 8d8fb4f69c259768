namespace Kelvarin.Engine;

partial class ListView
{
    /// <summary>
    /// Starts a list whose rows all come from the first template and have a <typeparamref name="TRow"/> on their root.
    /// </summary>
    /// <param name="bind">Fills a row for an index. Rows are reused, so it must set everything that can differ.</param>
    /// <param name="initialize">Runs once for each new row, before it is first bound.</param>
    public void Begin<TRow>(int count, Action<TRow, int> bind, Action<TRow>? initialize = null, ListSettings? settings = null)
        where TRow : Component
    {
        Begin(count, Provide, settings);

        ListItem? Provide(ListView list, int index)
        {
            if (list.NewItem() is not { } item) return null;
            var row = item.Get<TRow>() ?? throw new InvalidOperationException($"{item.TemplateName} has no {typeof(TRow).Name}");
            if (!item.IsInitialized) initialize?.Invoke(row);
            item.IsInitialized = true;
            bind(row, index);
            return item;
        }
    }
}
