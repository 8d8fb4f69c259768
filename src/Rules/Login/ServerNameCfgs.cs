using Kelvarin.Data;

namespace Kelvarin.Rules;

public sealed partial class ServerIdMap
{
    [Stored] public int ServerId;
    [Stored] public string Name = "";
}

[AtLeast(1)]
public sealed partial class ServerNameCfgs : ScriptIdCfg<ServerIdMap>
{
    Dictionary<int, string> _dict = [];

    /// <summary>Call before the first lookup. Of two rows for one server the later one wins.</summary>
    public void Initialize()
    {
        foreach (var row in Table) _dict[row.ServerId] = row.Name;
    }

    /// <summary>Empty for a server without a name.</summary>
    public string GetServerName(int serverId) => _dict.GetValueOrDefault(serverId, "");
}
