using Kelvarin.Data;

namespace Kelvarin.Engine;

// Creating, pooling and recycling items.
partial class ListView
{
    readonly List<ListItem> _waiting = [];

    /// <summary>Items taken out for a refresh; they stay active if their index is requested again.</summary>
    readonly List<ListItem> _kept = [];
    int _asked;

    /// <summary>The item handed to the provider, which hasn't returned it yet.</summary>
    ListItem? _given;

    ListItem? Ask(int index)
    {
        // The provider may have changed or destroyed the list at an earlier index.
        if (_count != _countAtWork || IsDestroyed) return null;
        (_asked, _given) = (index, null);
        ListItem? item = null;
        try
        {
            item = _provider!(this, index).Live();
        }
        catch (Exception e)
        {
            Log.Exception(e, $"The provider of {this} at {index}");
        }
        // The provider may have taken an item and returned another, or none.
        if (_given != item) TakeBackGiven();
        _given = null;
        if (item is null) return null;
        (item.Index, item.List) = (index, this);
        return item;
    }

    ListItem Take(ListTemplate template)
    {
        TakeBackGiven();
        return _given = Find(template);
    }

    void TakeBackGiven()
    {
        if (_given is not null) PutBack(_given);
        _given = null;
    }

    ListItem Find(ListTemplate template)
    {
        string name = template.Template!.Name;
        for (int i = 0; i < _kept.Count; i++)
        {
            var same = _kept[i];
            if (same.IsDestroyed || same.Index != _asked || same.TemplateName != name) continue;
            _kept.RemoveAt(i);
            return same;
        }
        for (int i = _waiting.Count - 1; i >= 0; i--)
        {
            var item = _waiting[i];
            if (item.IsDestroyed) _waiting.RemoveAt(i);
            else if (item.TemplateName == name)
            {
                _waiting.RemoveAt(i);
                item.Object.IsActive = true;
                return item;
            }
        }
        return Make(template, active: true);
    }

    ListItem Make(ListTemplate template, bool active)
    {
        var made = template.Template!.Copy(Content!.Object);
        made.IsTransient = true;
        made.IsActive = active;
        var item = made.Require<ListItem>();
        (item.TemplateName, item.List, item.IsInitialized) = (made.Name, this, false);
        (item.Padding, item.StartOffset) = (template.Padding, template.StartPosOffset);
        return item;
    }

    void Prepare(ListTemplate template)
    {
        if (template.Template.Live() is not { } source || Content.Live() is null) return;
        int there = _waiting.Count(item => item.TemplateName == source.Name);
        for (int i = there; i < template.InitCreateCount; i++) _waiting.Add(Make(template, active: false));
        // Hide a template that is a descendant of the list.
        if (source.IsDescendantOf(Object)) source.IsActive = false;
    }

    void RecycleFrom(int first) => Recycle(first, _shown.Count - first);

    void Recycle(int first, int count)
    {
        for (int i = first; i < first + count; i++)
        {
            RaiseRecycled(_shown[i]);
            PutBack(_shown[i]);
        }
        _shown.RemoveRange(first, count);
    }

    void RaiseRecycled(ListItem item)
    {
        try
        {
            item.Recycled?.Invoke();
        }
        catch (Exception e)
        {
            Log.Exception(e, $"Recycling {item}");
        }
    }

    void PutBackKept()
    {
        foreach (var item in _kept) PutBack(item);
        _kept.Clear();
    }

    void PutBack(ListItem item)
    {
        if (item.IsDestroyed) return;
        (item.Index, item.PlacedLength) = (-1, 0);
        item.Object.IsActive = false;
        _waiting.Add(item);
    }
}
