using Kelvarin.Data;

namespace Kelvarin.Rules;

/// <summary>A small effect that is shown for some seconds.</summary>
public sealed partial class TinyParticle
{
    [Stored, Template] public string Prefab = "";
    [Stored] public float Duration;
}
