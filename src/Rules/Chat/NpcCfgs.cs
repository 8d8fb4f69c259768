using Kelvarin.Data;

namespace Kelvarin.Rules;

public enum NpcType { Undefined, Assistant, Phone, Chat }

public enum SpecialNpcIdEnum { IllustratedStrategy, SystemNotice, TolvaneServer, End }

public sealed partial class NpcConfig
{
    [Stored] public int Id;
    [Stored] public string Name = "";
    [Stored] public NpcType Type;
    [Stored] public int Head;

    /// <summary>Stands in the list of contacts until the first chat.</summary>
    [Stored] public string LastMsg = "";
    [Stored, Graph] public string Tree = "";
    [Stored] public int NodeId;
}

/// <summary>Characters by id, which need not follow each other.</summary>
public sealed partial class NpcCfgs : ScriptIdCfg<NpcConfig>
{
    [Stored] public Dictionary<int, NpcConfig> _dict = [];

    public Dictionary<int, NpcConfig> Npcs => _dict;

    /// <summary>Whom <see cref="GuideNameEnum.AddFriend"/> makes a contact.</summary>
    public NpcConfig FirstFriend => _dict.Values.Where(npc => npc.Type == NpcType.Chat).MinBy(npc => npc.Id)!;

    public override NpcConfig? this[int id] => _dict.GetValueOrDefault(id);
}
