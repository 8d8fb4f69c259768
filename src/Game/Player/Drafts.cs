namespace Kelvarin.Game;

public sealed partial class Player
{
    public Drafts Drafts { get; } = new();
}

/// <summary>
/// What the player has written in forms and conversations and not sent yet. A form takes it back when it opens again, also after a restart:
/// changes are saved within a second.
/// </summary>
public sealed class Drafts
{
    const float SavePeriod = 1;

    readonly Dictionary<string, Draft> _drafts = [];
    readonly HashSet<string> _changed = [];
    readonly TimerValueRef _saving = new();

    /// <summary>What stands in a form's text field.</summary>
    public string this[string form]
    {
        get => Find(form).Text;
        set
        {
            if (Find(form).Text != value) Change(form).Text = value;
        }
    }

    /// <summary>Returns the form's draft for reading; an empty one if there is none.</summary>
    public Draft Find(string form)
    {
        if (_drafts.TryGetValue(form, out var known)) return known;
        var draft = Database.GetDraft(form) ?? new();
        // Whatever was sent before this login is no longer answered.
        draft.TakeBack();
        return _drafts[form] = draft;
    }

    /// <summary>Returns the form's draft for a change.</summary>
    public Draft Change(string form)
    {
        _changed.Add(form);
        if (!_saving.IsInRunning) _saving.Set(TimerManager.AddTimer(SavePeriod, Save));
        return Find(form);
    }

    public void Delete(string form)
    {
        Change(form);
        _drafts[form] = new();
    }

    /// <summary>Saves what has changed. If the disk is full, the next change tries it again.</summary>
    public void Save()
    {
        _saving.Stop();
        if (_changed.Count > 0 && Database.UpdateDrafts(_changed.Select(form => (form, _drafts[form])))) _changed.Clear();
    }
}

public static class DraftExtension
{
    /// <summary>Records whatever is typed into the field. Emptying it with a notification drops the draft.</summary>
    /// <param name="form">Returns null while nothing should be recorded.</param>
    public static void KeepDraft(this TextField field, Func<string?> form) => field.ValueChanged.Add(text =>
    {
        if (Player.Instance is { } player && form() is { } name) player.Drafts[name] = text;
    });

    /// <summary>Shows the form's draft in the field.</summary>
    public static void RestoreDraft(this TextField field, string form) => field.SetWithoutNotify(Player.Current.Drafts[form]);
}
