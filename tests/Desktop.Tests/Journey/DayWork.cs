using Kelvarin.Battles;
using Kelvarin.Game;
using Kelvarin.Rules;
using NetMsg.Map;

namespace Kelvarin.Desktop.Tests;

/// <summary>
/// One kind of thing that the player does in an evening, piece by piece. It acts through the client's models, with the checks and the costs
/// of the screens, and lets the time pass that a person needs.
/// </summary>
abstract class DayWork(Journey journey)
{
    int _day, _done;

    protected Journey Journey => journey;
    protected static Player Player => Player.Current;

    protected static T Table<T>() where T : class => Tables.All.Get<T>();

    /// <summary>Pieces that the player has the patience for in one evening.</summary>
    protected virtual int TimesPerDay => int.MaxValue;

    /// <summary>Does the next piece; false if there is nothing to do now, or nothing that the player can pay.</summary>
    protected abstract bool DoNext();

    public bool TryNext()
    {
        if (_day != journey.Day) (_day, _done) = (journey.Day, 0);
        if (_done >= TimesPerDay || !DoNext()) return false;
        _done++;
        return true;
    }

    /// <summary>The dragon that fights on the map.</summary>
    protected Dragon Fighter
    {
        get
        {
            int id = Wait(Player.Map.GetMapFightersAsync)[(int)FighterPos.Centre];
            Wait(() => Player.Dragons.CheckDragonSynchronized(id));
            return Player.Dragons.GetDragon(id)!;
        }
    }

    /// <summary>Pays with what the player has now: a recovery that is still on its way would undo the payment on this side.</summary>
    protected bool PayStamina(int amount)
    {
        journey.Sync();
        return Player.CheckDeductStamina(amount);
    }

    protected T Wait<T>(Func<CoroutineTask<T>> start) => journey.Phone.Wait(start);

    protected void Wait(Func<CoroutineTask> start) => journey.Phone.Wait(start);

    protected void Spend(double seconds) => journey.Spend(seconds);
}
