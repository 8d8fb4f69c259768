using System.Reflection;

namespace Kelvarin.Desktop.Tests;

public sealed class StaticsTests
{
    const BindingFlags Statics =
        BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    /// <summary>Several games run in one process; use a <see cref="Engine.WorldLocal{T}"/>. These three are the process's own.</summary>
    [Fact]
    public void No_static_variable_of_the_game_is_shared_by_two_games()
    {
        var variables = typeof(Game.Player).Assembly.GetTypes()
            .Where(type => !type.Name.Contains('<'))
            .SelectMany(type => type.GetFields(Statics))
            .Where(field => field is { IsLiteral: false, IsInitOnly: false } && !field.Name.StartsWith("<>", StringComparison.Ordinal)
                && !field.IsDefined(typeof(ThreadStaticAttribute)))
            .Select(field => $"{field.DeclaringType!.Name}.{field.Name}");
        Assert.Equal(
            ["AssetsDescription.<BuiltInPath>k__BackingField", "CharacterGraphic.<ShowsHitAreas>k__BackingField", "LoginConfig._ofProcess"],
            variables.Order());
    }
}
