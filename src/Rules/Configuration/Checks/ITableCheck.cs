namespace Kelvarin.Rules;

/// <summary>All tables, each by its class.</summary>
public interface ITables
{
    T Get<T>() where T : class;

    IEnumerable<object> All { get; }
}

/// <summary>
/// A constraint within or between tables. Checks are declared beside the classes they concern, and the content build discovers them
/// automatically.
/// </summary>
public interface ITableCheck
{
    void Check(ITables tables, TableProblems faults);
}

/// <summary>A problem, the row or table in which to fix it, and the member if it concerns one.</summary>
public readonly record struct TableProblem(object Row, string? Member, string Message);

public sealed class TableProblems
{
    readonly List<TableProblem> _all = [];

    public IReadOnlyList<TableProblem> All => _all;

    /// <summary>The message names the problem and its fix in one sentence.</summary>
    public void Add(object row, string message) => _all.Add(new(row, null, message));

    public void Require(bool holds, object row, string message)
    {
        if (!holds) Add(row, message);
    }

    /// <summary>The message is appended to the member's name.</summary>
    public void Require(bool holds, TableMember member, string message)
    {
        if (!holds) _all.Add(new(member.Row, member.Name, $"{member.Name}{message}"));
    }

    public static TableProblems Of(ITables tables)
    {
        var faults = new TableProblems();
        foreach (var type in typeof(ITableCheck).Assembly.GetTypes())
            if (type.IsClass && type.IsAssignableTo(typeof(ITableCheck)))
                ((ITableCheck)Activator.CreateInstance(type)!).Check(tables, faults);
        return faults;
    }
}
