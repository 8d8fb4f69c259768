using Kelvarin.Data;

namespace Kelvarin.Rules;

/// <summary>Parts of the names that a new player is offered.</summary>
public sealed partial class NameCfgs
{
    [Stored] public string[] Prefix = [];
    [Stored] public string[] Suffix = [];
}
