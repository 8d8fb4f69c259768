using Kelvarin.Data;

namespace Kelvarin.Rules;

public sealed partial class PinballShopCfg
{
    [Stored] public int FoodId;
    [Stored] public int Gold;
    [Stored] public int Number;
}

[AtLeast(1)]
public sealed partial class PinballShopCfgs : ScriptIdCfg<PinballShopCfg>;
