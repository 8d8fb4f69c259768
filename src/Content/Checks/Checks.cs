/*
 * Finds the classes in this assembly that implement ITreeCheck, through reflection, and runs one
 * instance of each on a tree.
 */
namespace Kelvarin.Content;

/// <summary>Checks a freshly compiled tree. Implementations are discovered automatically.</summary>
interface ITreeCheck
{
    void Check(Workspace workspace, TreeAsset asset, Node root);
}

static class Checks
{
    /// <summary>
    /// The instances are created once and shared by all runs, so a check needs a public
    /// parameterless constructor.
    /// </summary>
    static readonly ITreeCheck[] All =
    [
        .. typeof(Checks).Assembly.GetTypes().Where(type => type.IsClass && type.IsAssignableTo(typeof(ITreeCheck)))
            .Select(type => (ITreeCheck)Activator.CreateInstance(type)!),
    ];

    public static void Run(Workspace workspace, TreeAsset asset, Node root)
    {
        foreach (var check in All) check.Check(workspace, asset, root);
    }
}
