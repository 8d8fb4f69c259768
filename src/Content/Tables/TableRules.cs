namespace Kelvarin.Content;

/// <summary>What must hold between tables.</summary>
static class TableRules
{
    public static void Check(Workspace workspace) => _ = workspace;
}
