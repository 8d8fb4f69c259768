namespace Kelvarin.Server;

/// <summary>The bottles that real players have thrown. Stored under key 0.</summary>
sealed partial class BottleSea
{
    const int Capacity = 300;

    /// <summary>Oldest first.</summary>
    [Stored] public List<Bottle> Bottles = [];
    [Stored] public int NextId = 1;

    /// <summary>Beyond its capacity, the sea loses its oldest bottle.</summary>
    public void Throw(long playerId, int theme, string text)
    {
        Bottles.Add(new(NextId++, playerId, theme, text));
        if (Bottles.Count > Capacity) Bottles.RemoveAt(0);
    }
}

[Stored]
readonly partial record struct Bottle(int Id, long PlayerId, int Theme, string Text);
