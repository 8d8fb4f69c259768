namespace Kelvarin.Game;

/// <summary>A fighter's crystals, one for each column.</summary>
public sealed partial class CrystalRenderer : Component
{
    List<CrystalItemRenderer> _crystalItemsRenderer = [];

    public CrystalItemRenderer this[int position] => _crystalItemsRenderer[position];

    public void Initialize(List<int> crystals, List<int> crytalsMaxHp)
    {
        _crystalItemsRenderer = Object.GetAllInChildren<CrystalItemRenderer>();
        for (int i = 0; i < crystals.Count; i++) this[i].Initialize(crystals[i], crytalsMaxHp[i]);
    }

    /// <summary>Shows the loss of a point by resonance with a broken crystal, and signals when that has ended.</summary>
    public async void BeHurt(int position, AsyncCompletedWaiter waiter)
    {
        await this[position].WaitBeHurt(CardBattleManager.Current.StrCfg.BattleCrystalResonance);
        waiter.Signal();
    }

    public CoroutineTask WaitBeHurt(int position) => this[position].WaitBeHurt();

    /// <summary>The crystal's world position.</summary>
    public Vector3 GetPosition(int position) => this[position].Transform.Position;
}
