using Kelvarin.Data;

namespace Kelvarin.Rules;

/// <summary>Parts of the names that a new player is offered.</summary>
public sealed partial class NameCfgs
{
    [Stored, AtLeast(1)] public string[] Prefix = [];
    [Stored, AtLeast(1)] public string[] Suffix = [];
}
