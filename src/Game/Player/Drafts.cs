namespace Kelvarin.Game;

public sealed partial class Player
{
    public Drafts Drafts { get; } = new();
}

/// <summary>
/// What the player has written in forms and not sent yet, until the logout. A form takes it back when it opens again, also after its window
/// has been destroyed.
/// </summary>
public sealed class Drafts
{
    readonly Dictionary<string, string> _texts = [];

    /// <summary>Empty for a form without a draft.</summary>
    public string this[string form]
    {
        get => _texts.GetValueOrDefault(form, "");
        set
        {
            if (value == "") _texts.Remove(form);
            else _texts[form] = value;
        }
    }
}

public static class DraftExtension
{
    /// <summary>Records whatever is typed into the field. Emptying it with a notification drops the draft.</summary>
    public static void KeepDraft(this TextField field, Func<string> form) =>
        field.ValueChanged.Add(text => Player.Instance?.Drafts[form()] = text);

    /// <summary>Shows the form's draft in the field.</summary>
    public static void RestoreDraft(this TextField field, string form) => field.SetWithoutNotify(Player.Current.Drafts[form]);
}
