namespace NetMsg.Music;

/// <summary>Answered by the push <see cref="GetCurrMusicP"/>.</summary>
[Request(139)] public partial class GetCurrMusicQ;
[Request<GetMusicInfoP>(140)] public partial class GetMusicInfoQ;
[Request(141)] public partial class PlayMusicQ(int MusicId);
[Request(142)] public partial class StopMusicQ;
/// <summary>A pinball game starts.</summary>
[Request(143)] public partial class StartQ;
/// <summary>The pinball ball is revived.</summary>
[Request(144)] public partial class ReStartQ;
/// <summary>A pinball game is over, with what was earned in it.</summary>
[Request(145)] public partial class GetRewardQ(bool IsWin, int Gold, List<PinballFoodReward> Foods);

[Reply(111)] public partial class GetCurrMusicP(int MusicId);
[Reply(112)] public partial class GetMusicInfoP(BitVector32 Unlocks);

[Record] public partial class PinballFoodReward(int FoodId, int Number);
