namespace Kelvarin.Game;

/// <summary>A button whose next click can be awaited: <c>await _confirmBtn;</c></summary>
public partial class AwaitableButton : Button
{
    ActionAwaiter? _awaiter;

    public Awaiter GetAwaiter()
    {
        if (_awaiter is null)
        {
            _awaiter = new ActionAwaiter();
            Clicked.Add(_awaiter.Invoke);
        }
        return _awaiter;
    }
}
