namespace Kelvarin.Game;

/// <summary>
/// A phone setting such as the wallpaper. It is requested from the server on first use; until the reply, the value last used on this
/// machine applies.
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

    /// <summary>Compares without requesting the value from the server.</summary>
    public bool Is(int id) => id == _id;
}
