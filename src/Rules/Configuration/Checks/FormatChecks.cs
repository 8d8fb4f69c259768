/*
 * Checks texts before the game fills them in. FormatChecks goes through all tables, works out how
 * many values each member's texts receive, and compares that with the placeholders found by a
 * regular expression. TextChecks looks only at StringCfg and reports empty texts. TableProblems.Of
 * finds both by reflection, so they need a constructor without parameters.
 */
using System.Text;
using System.Text.RegularExpressions;

namespace Kelvarin.Rules;

/// <summary>
/// The number of format arguments ({0}, {1}, …) that the game passes for a text. Without this attribute a text named "…Fmt" has one, and a
/// text with a default has as many as the default.
/// </summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class SlotsAttribute(int count) : Attribute
{
    public int Count => count;
}

sealed partial class FormatChecks : ITableCheck
{
    public void Check(ITables tables, TableProblems faults)
    {
        foreach (object table in tables.All)
        {
            // A new instance still has the defaults from the code, whatever the loaded table says.
            object usual = Activator.CreateInstance(table.GetType())!;
            foreach (var member in TableVisitor.Members(table))
            {
                // Slots goes first, then a default that isn't empty, then the name. Only the
                // table's own fields have their default read, since a nested row's field would not
                // be found on the table's type.
                int slots = member.GetAttribute<SlotsAttribute>()?.Count
                    ?? (member.Owner == table && table.GetType().GetField(member.Name)!.GetValue(usual) is string { Length: > 0 } own
                        ? Slots(own).Count
                        : member.Name.EndsWith("Fmt", StringComparison.Ordinal) ? 1 : 0);
                if (slots == 0) continue;
                foreach (string text in member.Texts)
                {
                    faults.Require(CanBeFilled(text), member,
                        $", \"{text}\", has a brace that belongs to no value: write it twice, or take it out");
                    var found = Slots(text);
                    for (int i = 0; i < slots; i++)
                        faults.Require(found.Contains(i), member, $", \"{text}\", lacks {{{i}}}: put it where the value is to stand");
                    // The message is built even when the rule holds, and Max throws on an empty
                    // set of ints; DefaultIfEmpty supplies a 0.
                    faults.Require(found.Count == 0 || found.Max() < slots, member,
                        $", \"{text}\", has {{{found.DefaultIfEmpty().Max()}}}, but only {slots} values come: take it out");
                }
            }
        }
    }

    static bool CanBeFilled(string text)
    {
        try
        {
            CompositeFormat.Parse(text);
            return true;
        }
        catch (FormatException)
        {
            return false;
        }
    }

    /// <summary>
    /// A set, so "{0} and {0}" counts as one value.
    /// </summary>
    static HashSet<int> Slots(string text) => [.. Slot().Matches(text).Select(match => int.Parse(match.Groups[1].ValueSpan))];

    /// <summary>
    /// Allows for a width or format after the number, as in "{0:00}".
    /// </summary>
    [GeneratedRegex(@"\{(\d+)[^{}]*\}")]
    private static partial Regex Slot();
}

sealed class TextChecks : ITableCheck
{
    public void Check(ITables tables, TableProblems faults)
    {
        foreach (var member in TableVisitor.Members(tables.Get<StringCfg>()))
            faults.Require(member.Value is not "", member, " has no text: write one");
    }
}
