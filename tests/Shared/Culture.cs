using System.Globalization;
using System.Runtime.CompilerServices;

namespace Kelvarin.Tests;

/// <summary>Numbers in expected texts look the same on every machine, as they do in the game.</summary>
static class Culture
{
    [ModuleInitializer]
    internal static void Fix() => CultureInfo.DefaultThreadCurrentCulture = CultureInfo.CurrentCulture = new CultureInfo("zh-CN");
}
