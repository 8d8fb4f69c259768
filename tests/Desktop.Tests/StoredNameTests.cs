using System.Runtime.CompilerServices;
using Kelvarin.Data;

namespace Kelvarin.Desktop.Tests;

public sealed class StoredNameTests
{
    /// <summary>The game and its services don't know each other's classes, but one program reads the data of both.</summary>
    [Fact]
    public void A_stored_name_means_one_class()
    {
        foreach (var half in new[] { typeof(Game.Player), typeof(Server.Services) })
            RuntimeHelpers.RunModuleConstructor(half.Module.ModuleHandle);
        Assert.Empty(StoredType.Names.GroupBy(name => name).Where(same => same.Count() > 1).Select(same => same.Key));
    }
}
