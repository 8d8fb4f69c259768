namespace Kelvarin.Game;

/// <summary>What the player hasn't sent yet in one form or conversation.</summary>
public partial class Draft
{
    /// <summary>What stands in the text field.</summary>
    [Stored] public string Text = "";

    /// <summary>Lines that have left the text field and that the server hasn't accepted yet, oldest first.</summary>
    [Stored] public List<string> Unanswered = [];

    /// <summary>For a conversation: the server's time, in seconds, up to which the player has read it.</summary>
    [Stored] public int ReadTime;

    /// <summary>How many of the unanswered lines were refused. Replies come in order, so these are the first.</summary>
    int _refused;

    public bool IsEmpty => Text == "" && Unanswered.Count == 0 && ReadTime == 0;

    /// <summary>The server has accepted the oldest line that it hadn't answered.</summary>
    public void OnAccepted()
    {
        if (_refused < Unanswered.Count) Unanswered.RemoveAt(_refused);
        if (_refused == Unanswered.Count) TakeBack();
    }

    /// <summary>The server has refused the oldest line that it hadn't answered.</summary>
    public void OnRefused()
    {
        if (++_refused >= Unanswered.Count) TakeBack();
    }

    /// <summary>Puts the lines that weren't sent before whatever has been typed since.</summary>
    public void TakeBack()
    {
        Text = string.Join(' ', Unanswered.Append(Text).Where(text => text != ""));
        Unanswered.Clear();
        _refused = 0;
    }
}
