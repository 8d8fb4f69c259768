using System.Collections;
using System.Reflection;
using Kelvarin.Engine;

namespace Kelvarin.Desktop.Tests;

/// <summary>Several games can run in one process, so what one of them changes is a static readonly <see cref="WorldLocal{T}"/>.</summary>
public sealed class StaticsTests
{
    const BindingFlags Declared = BindingFlags.DeclaredOnly | BindingFlags.Public | BindingFlags.NonPublic;

    static readonly List<Type> _types = [.. typeof(Game.Player).Assembly.GetTypes().Where(type => !type.Name.Contains('<'))];

    [Fact]
    public void Only_what_belongs_to_the_process_is_shared_by_its_games()
    {
        var shared = from type in _types
                     from field in type.GetFields(Declared | BindingFlags.Static)
                     where !field.IsLiteral && !field.Name.StartsWith("<>", StringComparison.Ordinal)
                         && !field.IsDefined(typeof(ThreadStaticAttribute)) && (!field.IsInitOnly || IsCollection(field.FieldType))
                     select $"{type.Name}.{field.Name}";
        string[] ofProcess =
        [
            // Set before the first game starts.
            "AssetsDescription.<BuiltInPath>k__BackingField", "CharacterGraphic.<ShowsHitAreas>k__BackingField",
            // Thread-safe caches of what is the same for all.
            "AwaitScope._refreshCounts", "Helper._keys",
        ];
        Assert.Equal(ofProcess.Order(StringComparer.Ordinal), shared.Order(StringComparer.Ordinal));
    }

    /// <summary>Arrays and what is declared as read-only are taken for constant tables.</summary>
    static bool IsCollection(Type type) => type != typeof(string) && !type.IsArray
        && !type.Name.StartsWith("IReadOnly", StringComparison.Ordinal) && typeof(IEnumerable).IsAssignableFrom(type);

    [Fact]
    public void No_object_has_a_variable_of_the_game()
    {
        var leaking = _types.SelectMany(type => type.GetFields(Declared | BindingFlags.Instance))
            .Where(field => field.FieldType.IsGenericType && field.FieldType.GetGenericTypeDefinition() == typeof(WorldLocal<>));
        Assert.Empty(leaking);
    }
}
