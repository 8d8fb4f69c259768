namespace Kelvarin.Server;

/// <summary>
/// Exposes a public method of a module as a console command, for events that are hard to trigger by playing. The command is the method's
/// name in lower case, followed by its parameters.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
sealed class CommandAttribute(string help) : Attribute
{
    public string Help => help;
}
