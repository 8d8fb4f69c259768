using System.Collections.Concurrent;
using System.Reflection;
using NetMsg.CardBattle;
using Script.UI.CardBattle.Servers;
using Script.UI.CardBattle.Servers.Skills;

namespace Kelvarin.Battles;

/// <summary>Any targets that the rules and the screen allow, for players that try out everything.</summary>
public static class RandomTargets
{
    static readonly ConcurrentDictionary<Type, bool> Played = new();

    /// <summary>Null when there is nothing to aim at.</summary>
    public static List<SkillParameter>? Draw(ActiveSkill skill, BattleRandom random)
    {
        List<SkillParameter> parameters = [];
        foreach (var choser in skill.GetChoser())
        {
            var candidates = skill.Cfg.IsMarkCard
                ? choser.Candidates.FindAll(p => skill.Owner.Field.Board[p].Card is not { HasMark: true })
                : choser.Candidates;
            if (candidates.Count == 0) return null;
            var parameter = choser.MakeSkillParameter();
            choser.Picks(parameter)!.Add(candidates[random.Range(0, candidates.Count)]);
            parameters.Add(parameter);
        }
        return parameters;
    }

    /// <summary>Whether the skill tells the computer opponent what it is good for.</summary>
    public static bool IsPlayedByComputer(ActiveSkill skill) => Played.GetOrAdd(skill.GetType(), type =>
    {
        var (choice, basis) = typeof(CardTargetSkill).IsAssignableFrom(type)
            ? ("PreferredTargets", typeof(CardTargetSkill))
            : (nameof(ActiveSkill.GetAIParameters), typeof(ActiveSkill));
        return type.GetMethod(choice, BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic)!.DeclaringType != basis;
    });
}
