/*
 * Compares each row's Id, or its Level if it has no Id, with its place in the table.
 */
namespace Kelvarin.Rules;

/// <summary>Ids and levels follow each other without gaps, so that a row is found by its place.</summary>
sealed class IdChecks : ITableCheck
{
    public void Check(ITables tables, TableProblems faults)
    {
        foreach (object table in tables.All)
        {
            // Heads count from 0, other tables from 1.
            int first = table is HeadCfgs ? 0 : 1;
            var rows = table.GetType().GetProperty("Table")?.GetValue(table) as object[]
                ?? (table is EquipCfgs equips ? equips._table : []);
            var seen = new HashSet<int>();
            for (int i = 0; i < rows.Length; i++)
            {
                // Rows with neither field end the loop; ChatChecks looks after CheckId itself.
                if ((rows[i].GetType().GetField("Id") ?? rows[i].GetType().GetField("Level")) is not { } field) break;
                int id = (int)field.GetValue(rows[i])!;
                // A repeated id gets only this message: in 1, 2, 2, 4 the third row is reported
                // and the fourth passes.
                if (!seen.Add(id)) faults.Add(rows[i], $"{field.Name} {id} stands twice: this row is number {i + first}");
                else
                {
                    faults.Require(id == i + first, rows[i],
                        $"{field.Name} {id} stands where {i + first} belongs: rows follow each other without gaps");
                }
            }
        }
    }
}
