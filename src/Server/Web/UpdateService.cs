namespace Kelvarin.Server;

/// <summary>Tells what is new in the game's content. Without a published folder there is never anything.</summary>
sealed class UpdateService
{
    /// <summary>0 lets the client go on to the login.</summary>
    public object Version => new { State = "SV", Version = 0L };

    public object? Since(long _) => null;
    public object? Bulletin(int _) => null;
    public byte[]? File(string _) => null;
}
