namespace NetMsg.Food;

[Request<GetFoodInfoP>(165)] public partial class GetFoodInfoQ;

[Reply(126)] public partial class GetFoodInfoP(List<FoodInfo> Foods);
/// <summary>The count is what was added.</summary>
[Reply(127)] public partial class NoticeNewFoodP(FoodInfo New);

[Record] public partial class FoodInfo(int CfgId, int Count);
