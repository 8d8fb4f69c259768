using Script.UI.CardBattle.Renderers;
using Script.UI.CardBattle.Servers.Battlefields;
using BoardCard = Script.UI.CardBattle.Servers.Battlefields.Card;

namespace Kelvarin.Game;

// An attack: a copy of the card flies to its target, above all other cards, and back.
partial class BoardRenderer
{
    [Stored] public FieldCardRenderer AttackAgent;

    /// <summary>Canvas units a second on the way to the target, in a short fight.</summary>
    [Stored] public int Speed = 4000;

    /// <summary>Seconds for the way back, in a short fight.</summary>
    [Stored] float _returnTime = 0.5f;

    /// <summary>Follows the copy on its way to the target. Drawn for an attack upwards.</summary>
    [Stored] Image _attackTrail;

    /// <summary>The attack changes no number: those follow as events of their own.</summary>
    public async CoroutineTask HandleRendering(RenderAttack attack)
    {
        var hurts = new AsyncCompletedWaiter(attack.Targets.Count);
        // A card that died in its first strike still makes its second.
        if (this[attack.Position].Card is not { } attacker)
        {
            Hit(attack, hurts);
            await hurts;
            return;
        }

        var copy = AttackAgent.RectTransform;
        var start = copy.Parent!.ToLocalPoint(this[attack.Position].Transform.Position);
        var target = copy.Parent.ToLocalPoint(GetTargetPoint(attack));
        float distance = Vector3.Distance(start, target);
        float side = start.Y > target.Y ? 1 : -1;
        float tempo = _battleRenderer.Tempo, returnTime = _returnTime / tempo;

        AttackAgent.Display(attacker.SkinId, attacker);
        AttackAgent.Animate("ChangeScale");
        attacker.Object.IsActive = false;
        copy.LocalPosition = start;
        ShowTrail(attacker.Cfg.Property, target - start);
        var edge = target + new Vector3(0, side * attacker.RectTransform.Height / 2, 0);
        await copy.MoveLocalTo(edge, distance / Speed / tempo).Ease(Ease.InQuad).WaitForCompletion();

        Hit(attack, hurts);
        _attackTrail.FadeTo(0, returnTime / 2);
        await copy.MoveLocalTo(start, returnTime).Ease(Ease.InOutQuad).WaitForCompletion();
        await hurts;
        attacker.Object.IsActive = true;
        AttackAgent.Object.IsActive = false;
    }

    Vector3 GetTargetPoint(RenderAttack attack) => attack.Targets[0] switch
    {
        Crystal crystal => _battleRenderer.Fighters[crystal.Fighter.PlayerId].Crystal.GetPosition(crystal.Position),
        BoardCard => this[attack.TargetPositions[0]].Transform.Position,
        _ => throw new InvalidOperationException("非法的攻击类型"),
    };

    void ShowTrail(CardProperty element, Vector3 direction)
    {
        _attackTrail.KillTweens();
        _attackTrail.Color = ColorOf(element);
        _attackTrail.Transform.LocalAngles = new(0, 0, direction.Y < 0 ? 180 : 0);
    }

    void Hit(RenderAttack attack, AsyncCompletedWaiter hurts)
    {
        var element = attack.Attacker.Cfg.Property;
        for (int i = 0; i < attack.Targets.Count; i++)
        {
            if (attack.Targets[i] is BoardCard && this[attack.TargetPositions[i]].Card is { } view)
            {
                view.BeHurt(element, hurts);
                ExplainImmunity(view);
                continue;
            }
            if (attack.Targets[i] is Crystal && AttackAgent.Object.IsActive)
                AttackAgent.EffectRenderer.PlayEffect(Manager.CardBatCfg.BeAttackEffect, element);
            hurts.Signal();
        }
    }

    /// <summary>The rules raise no event when a frozen card shrugs off a blow.</summary>
    void ExplainImmunity(FieldCardRenderer target)
    {
        var frozen = Agent.Host.Tables.Buffs.DamageDeduction;
        if (!target.Buffs.Contains(frozen)) return;
        target.EffectRenderer.PlayEffect(frozen.TriggerEffect, CardProperty.Ice);
        _caption.Display(target.Cfg.Name, ColorOf(CardProperty.Ice), frozen.Describe);
    }
}
