using System.Globalization;
using System.Reflection;
using System.Text.RegularExpressions;

namespace Kelvarin.Server;

/// <summary>Executes console commands. Players are identified by account or name, which can be omitted if only one is online.</summary>
sealed partial class ServerConsole(GameWorld world)
{
    readonly Dictionary<string, (Module Module, MethodInfo Method, string Help)> _commands = (
        from module in world.Modules
        from method in module.GetType().GetMethods()
        let command = method.GetCustomAttribute<CommandAttribute>()
        where command is not null
        select (module, method, command.Help)).ToDictionary(command => command.method.Name.ToLowerInvariant());

    /// <summary>Runs one command line and returns "ok" or an error message.</summary>
    public async Task<string> Run(string line)
    {
        string[] words = [.. Word().Matches(line).Select(word => word.Value.Trim('"'))];
        if (words is [] or ["help"]) return string.Join('\n', _commands.Select(Describe));
        if (!_commands.TryGetValue(words[0], out var command)) return $"error: there is no command \"{words[0]}\"; \"help\" lists them all";
        try
        {
            await world.Run(() =>
                command.Method.Invoke(command.Module, BindingFlags.DoNotWrapExceptions, null, Arguments(command.Method, words[1..]), null));
            return "ok";
        }
        catch (Exception e)
        {
            // A bad command must not stop the server.
            return $"error: {e.Message}";
        }
    }

    static string Describe(KeyValuePair<string, (Module Module, MethodInfo Method, string Help)> command) =>
        $"{string.Join(' ', command.Value.Method.GetParameters().Select(p => p.Name!.ToUpperInvariant()).Prepend(command.Key))}: "
            + $"{command.Value.Help}";

    object[] Arguments(MethodInfo method, string[] words)
    {
        var parameters = method.GetParameters();
        if (words.Length == parameters.Length - 1 && parameters[0].ParameterType == typeof(Player) && world.Online.Count == 1)
            return [world.Online.First(), .. words.Zip(parameters.Skip(1), Argument)];
        if (words.Length != parameters.Length)
            throw new FormatException($"the command takes {parameters.Length} words: {string.Join(' ', parameters.Select(p => p.Name))}");
        return [.. words.Zip(parameters, Argument)];
    }

    object Argument(string word, ParameterInfo parameter)
    {
        if (parameter.ParameterType == typeof(string)) return word;
        if (parameter.ParameterType == typeof(int)) return int.Parse(word, CultureInfo.InvariantCulture);
        if (parameter.ParameterType == typeof(long)) return long.Parse(word, CultureInfo.InvariantCulture);
        if (parameter.ParameterType.IsEnum) return Enum.Parse(parameter.ParameterType, word, ignoreCase: true);
        return world.Online.FirstOrDefault(player => player.Role.Name == word || player.Connection!.Account == word)
            ?? world.FindPlayer(world.State.Get<Account>(word).PlayerId) ?? throw new FormatException($"nobody is called \"{word}\"");
    }

    [GeneratedRegex("\"[^\"]*\"|\\S+")]
    private static partial Regex Word();
}
