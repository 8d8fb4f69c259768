namespace Kelvarin.Engine;

/// <summary>
/// Lets a component check its template at build time: list lengths, animator parameters and the like. The content build calls it with all
/// stored members set and nothing awake, and reports the results with file and line.
/// </summary>
public interface IContentValidator
{
    /// <summary>Returns one sentence per problem: what is wrong and how to fix it.</summary>
    IEnumerable<string> Validate();
}
