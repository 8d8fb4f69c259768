using Kelvarin.Battles;
using Kelvarin.Data;
using Kelvarin.Rules;

namespace Kelvarin.Tests;

public class ContentTests
{
    [Fact]
    public void The_tables_fit_together() =>
        Assert.Empty(TableFaults.Of(Tables.All).All.Select(fault => $"{fault.Row.GetType().Name}: {fault.Message}"));

    /// <summary>The game reads the stored form, so nothing may get lost on the way.</summary>
    [Fact]
    public void Every_table_survives_being_stored()
    {
        foreach (object table in Tables.All.All)
        {
            byte[] bytes = Serializer.Write(table);
            object copy = Serializer.Read<object>(bytes);
            Assert.Equal(table.GetType(), copy.GetType());
            Assert.Equal(Serializer.Print(bytes), Serializer.Print(Serializer.Write(copy)));
        }
    }
}
