using System.Text.Json.Serialization;
using NetMsg.Map;

namespace Script.AOT.Jsons;

/// <summary>A command to the map page: its name, and its argument as JSON text.</summary>
public interface IMessage
{
    string Type { get; }
    string Args { get; }

    /// <summary>The text that is posted to the page.</summary>
    string ToJson() => $"{{\"type\":\"{Type}\",\"args\":{Args}}}";
}

/// <summary>A place: <c>x</c> is the longitude and <c>y</c> the latitude, in degrees.</summary>
public readonly record struct LngLat(float x, float y);

/// <summary>A monster on the map.</summary>
[method: JsonConstructor]
public sealed class Target(int id, LngLat pos, string icon, int level, int reward, bool isSelected)
{
    public Target(TargetInfo target, string icon, int level, bool isSelected)
        : this(target.Id, new(target.Longitude, target.Latitude), icon, level, (int)target.Reward, isSelected) { }

    [JsonPropertyName("id")] public int Id { get; } = id;
    [JsonPropertyName("pos")] public LngLat Pos { get; } = pos;
    [JsonPropertyName("icon")] public string Icon { get; } = icon;
    [JsonPropertyName("level")] public int Level { get; } = level;
    [JsonPropertyName("reward")] public int Reward { get; } = reward;
    [JsonPropertyName("isSelected")] public bool IsSelected { get; } = isSelected;
}

public sealed class CreateMap(LngLat pos, int zoom, int fightRange, string assetRoot) : IMessage
{
    [JsonIgnore] public string Type => "createMap";
    [JsonIgnore] public string Args => JsonRecords.Write(this);

    [JsonPropertyName("pos")] public LngLat Pos { get; } = pos;
    [JsonPropertyName("zoom")] public int Zoom { get; } = zoom;
    /// <summary>In metres.</summary>
    [JsonPropertyName("fightRange")] public int FightRange { get; } = fightRange;
    [JsonPropertyName("assetRoot")] public string AssetRoot { get; } = assetRoot;
}

/// <summary>Drags the map by so many screen pixels.</summary>
public sealed class MoveView(LngLat offset) : IMessage
{
    public string Type => "moveView";
    public string Args => JsonRecords.Write(offset);
}

/// <summary>Centres the map on a place.</summary>
public sealed class ModifyFocus(LngLat pos) : IMessage
{
    public string Type => "modifyFocus";
    public string Args => JsonRecords.Write(pos);
}

/// <summary>The player has moved.</summary>
public sealed class RefreshLocation(LngLat pos) : IMessage
{
    public string Type => "modifyPos";
    public string Args => JsonRecords.Write(pos);
}

public sealed class SetMonsters(Target[] monsters) : IMessage
{
    [JsonIgnore] public string Type => "setMonsters";
    [JsonIgnore] public string Args => JsonRecords.Write(this);

    [JsonPropertyName("monsters")] public Target[] Monsters { get; } = monsters;
}

public sealed class SetZoom(int zoom) : IMessage
{
    [JsonIgnore] public string Type => "setZoom";
    [JsonIgnore] public string Args => JsonRecords.Write(this);

    [JsonPropertyName("zoom")] public int Zoom { get; } = zoom;
}

/// <summary>The dragon that carries the player to a monster.</summary>
/// <param name="flying">Its sprite on the way.</param>
/// <param name="landed">Its sprite at the end.</param>
/// <param name="seconds">The length of the trip.</param>
/// <param name="left">The part of it that is left.</param>
public sealed class SetTraveller(string flying, string landed, int seconds, int left) : IMessage
{
    [JsonIgnore] public string Type => "setTraveller";
    [JsonIgnore] public string Args => JsonRecords.Write(this);

    [JsonPropertyName("flying")] public string Flying { get; } = flying;
    [JsonPropertyName("landed")] public string Landed { get; } = landed;
    [JsonPropertyName("seconds")] public int Seconds { get; } = seconds;
    [JsonPropertyName("left")] public int Left { get; } = left;
}

/// <summary>The monster that the player walks to; 0 for none.</summary>
public sealed class ModifyRoam(int id) : IMessage
{
    [JsonIgnore] public string Type => "modifyRoam";
    [JsonIgnore] public string Args => JsonRecords.Write(this);

    [JsonPropertyName("id")] public int Id { get; } = id;
}
