namespace Script.UI.BabelTowers;

/// <summary>One hit.</summary>
/// <param name="DrawBack">The impulse of the knock-back, along <paramref name="Direction"/>.</param>
public readonly record struct AttackInfo(float Demage, float DrawBack, Vector2 Direction);

/// <summary>What buffs add to a holder's ammunition.</summary>
/// <param name="PowerAdd">Is added to the damage.</param>
/// <param name="SizeAdd">The scale is multiplied by this plus 1.</param>
/// <param name="RangeAdd">A blast's range is multiplied by this plus 1.</param>
public readonly record struct AtkAdditionInfo(int PowerAdd, int SizeAdd, int RangeAdd);

public interface IBeAttackedable
{
    SceneObject Object { get; }

    /// <summary>Does nothing to an actor that isn't alive.</summary>
    void BeAttacked(AttackInfo info);
}

/// <summary>An actor that can hold weapons.</summary>
public interface IWeaponUsable
{
    AtkAdditionInfo AdditionInfo { get; }

    void SetAttackAddition(AtkAdditionInfo info);
}
