namespace Kelvarin.Game;

/// <summary>
/// Something chosen for the phone, such as its wallpaper. The server is asked when it is first needed; until it tells another, what was
/// last used on this machine counts.
/// </summary>
sealed class SyncedPhoneSetting(Action ask, Func<int> last, Action<int> keep)
{
    int? _id;

    public int Id
    {
        get
        {
            if (_id is { } known) return known;
            ask();
            _id = last();
            return _id.Value;
        }
        set
        {
            _id = value;
            keep(value);
        }
    }

    /// <summary>Without asking for it.</summary>
    public bool Is(int id) => id == _id;
}
