/*
 * Compares the size of stored lists with the minimum that an AtLeast attribute demands. The check
 * walks the members of all tables through TableVisitor, finds the mark on the member or on its
 * owner's class, and hands each comparison to the TableProblems it was given.
 */
using System.Collections;
using System.Reflection;

namespace Kelvarin.Rules;

/// <summary>The minimum number of entries in a list or, on a table's class, of rows.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Class)]
public sealed class AtLeastAttribute(int count) : Attribute
{
    public int Count => count;
}

sealed class LengthChecks : ITableCheck
{
    public void Check(ITables tables, TableProblems faults)
    {
        foreach (object table in tables.All)
            foreach (var member in TableVisitor.Members(table))
            {
                // ScriptIdCfg declares "_table" once for all its tables, so a minimum for one
                // table can only stand on its class, as on GroupHeadCfgs.
                var mark = member.Name == "_table"
                    ? member.Owner.GetType().GetCustomAttribute<AtLeastAttribute>()
                    : member.GetAttribute<AtLeastAttribute>();
                // The minimum itself is enough: under AtLeast(5), 5 entries pass and 4 are
                // reported.
                if (mark is not null && member.Value is ICollection list)
                    faults.Require(list.Count >= mark.Count, member,
                        $" has {list.Count} entries, but the game needs {mark.Count}: write the rest");
            }
    }
}
