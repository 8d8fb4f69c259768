using System.Security.Cryptography;
using System.Text;

namespace Kelvarin.Game;

/// <summary>The machine that the game runs on.</summary>
public static class Machine
{
    /// <summary>An anonymous id of this machine and user. It differs for a copy of the data on another machine.</summary>
    public static string Id { get; } = MakeId();

    static string MakeId()
    {
        const string file = "/etc/machine-id";
        string machine = OperatingSystem.IsLinux() && File.Exists(file) ? File.ReadAllText(file).Trim() : "";
        return Convert.ToHexStringLower(
            SHA256.HashData(Encoding.UTF8.GetBytes($"{machine}/{Environment.MachineName}/{Environment.UserName}")))[..32];
    }
}
