namespace Kelvarin.Game;

/// <summary>The folder of this game's data: the process's <see cref="DataFolder"/>, unless several games run in it.</summary>
public static class GameFolder
{
    static readonly WorldLocal<string?> _root = new();

    public static string Root
    {
        get => _root.Value ?? DataFolder.Root;
        set => _root.Value = value;
    }
}
