using NetMsg.CardBattle;
using Script.UI.CardBattle.Servers.Battlefields;

namespace Script.UI.CardBattle.Servers.Skills;

/// <summary>Where the player aims a skill: shows the candidates of one choice after the other and collects the picks.</summary>
public interface ISkillSelector
{
    void Display(Card card);

    void ShowSelect(ActiveSkillCardChoser choser);
    void ShowSelect(ActiveSkillFieldChoser choser);
    void ShowSelect(ActiveSkillRowChoser choser);
    void ShowSelect(ActiveSkillColumnChoser choser);

    void OnFieldSelect(int position);
    void OnRowSelect(int row);
    void OnColumnSelect(int column);

    /// <summary>Every choice is made.</summary>
    bool IsComplete { get; }

    /// <summary>Hands the picks over, once.</summary>
    List<SkillParameter> Parameters { get; }
}
