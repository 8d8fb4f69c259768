namespace Kelvarin.Game;

static class PrisonPassword
{
    /// <summary>Upper and lower case don't matter.</summary>
    public static bool Matches(string typed, string password) => typed.ToLowerInvariant() == password.ToLowerInvariant();
}
