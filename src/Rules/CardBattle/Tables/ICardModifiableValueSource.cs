namespace Kelvarin.Rules;

/// <summary>The attack and health to show on a card's face: the card's own, a set-up's, or those of another view.</summary>
public interface ICardModifiableValueSource
{
    int HealthValue { get; }

    int AttackValue { get; }
}
