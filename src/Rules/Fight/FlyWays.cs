using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Rules;

/// <summary>The closed paths on which monsters fly around the player, who stands at the origin.</summary>
public sealed partial class FlyWays
{
    [Stored] public Vector3[][] Ways = [];
}
