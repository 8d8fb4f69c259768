namespace Kelvarin.Engine;

/// <summary>
/// For components whose code relies on more than stored members tell: lists with one entry a level, parameters
/// of an animator. The content build asks each of them, with all members set and nothing awake, and reports the answers with file and line.
/// </summary>
public interface IContentValidator
{
    /// <summary>One sentence for each fault: what is wrong and how it is mended.</summary>
    IEnumerable<string> Validate();
}
