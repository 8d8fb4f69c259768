namespace Kelvarin.Game;

/// <summary>The root of an effect's template. It may look and sound different for each element.</summary>
public sealed partial class BattleEffect : Component, IContentValidator
{
    /// <summary>None, or one for each <see cref="CardProperty"/>, of which only one is shown.</summary>
    [Stored] SceneObject[] _elements = [];

    /// <summary>None, one, or one for each <see cref="CardProperty"/>.</summary>
    [Stored, Sound] public string[] Sounds = [];

    /// <summary>Seconds for which it fades away after its duration, while the battle already goes on.</summary>
    [Stored] public float Tail;

    /// <summary>Runs while a timed effect is shown.</summary>
    public TimerValueRef Timer { get; } = new();

    public void Show(CardProperty element)
    {
        for (int i = 0; i < _elements.Length; i++) _elements[i].IsActive = i == (int)element;
        Object.IsActive = true;
    }

    public string? GetSound(CardProperty element) => Sounds.Length == 0 ? null : Sounds[(int)element % Sounds.Length];

    public IEnumerable<string> Validate()
    {
        int elements = Enum.GetValues<CardProperty>().Length;
        if (_elements.Length != 0 && _elements.Length != elements) yield return "needs one look for each element, or none";
        if (Sounds.Length > 1 && Sounds.Length != elements) yield return "needs one sound for each element, or one for all";
    }
}
