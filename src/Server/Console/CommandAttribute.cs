namespace Kelvarin.Server;

/// <summary>
/// Makes a public method of a module a command of the server's console, for what is hard to provoke by playing. The method's name in small
/// letters is the command, and its parameters are the words after it.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
sealed class CommandAttribute(string help) : Attribute
{
    public string Help => help;
}
