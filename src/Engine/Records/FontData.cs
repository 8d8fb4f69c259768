using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>A font as the archive keeps it: which of the system's families it prefers.</summary>
public sealed partial class FontData
{
    [Stored] public string[] Families = [];
    [Stored] public int Weight = 400;

    public Font ToFont(string name) => new(name, Families, Weight);
}
