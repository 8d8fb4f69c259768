namespace NetMsg.WishMission;

[Request<GetWishMissionsP>(166)] public partial class GetWishMissionsQ;
[Request(167)] public partial class AddWishMissionQ(int MissionId);
[Request<CompleteWishMissionP>(168)] public partial class CompleteWishMissionQ(int MissionId);

/// <summary>The wishes and the gifts that the player holds, by id.</summary>
[Reply(128)] public partial class GetWishMissionsP(List<int> Missions, List<int> Gifts);
[Reply(129)] public partial class CompleteWishMissionP(bool Success);
