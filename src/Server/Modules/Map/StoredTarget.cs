using NetMsg.Map;

namespace Kelvarin.Server;

/// <summary>A monster on the map as the server saves it.</summary>
[Stored]
readonly partial record struct StoredTarget(int Id, float Longitude, float Latitude, TargetReward Reward)
{
    public static StoredTarget Of(TargetInfo target) => new(target.Id, target.Longitude, target.Latitude, target.Reward);

    public TargetInfo ToMessage() => new(Id, Longitude, Latitude, Reward);
}
