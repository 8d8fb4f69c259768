/*
 * Finds the step that a script line means and makes it runnable. Resolve picks the definition and
 * binds the arguments, so a faulty line fails before anything is done; Bind then wraps the call in
 * an iterator, and BindCondition in a delegate. Both reach the method through Invoke, which gets
 * the object to call it on from the driver.
 */
using System.Collections;
using System.Reflection;

namespace Kelvarin.Desktop.Drive;

/// <summary>All steps that this assembly declares with a <see cref="StepAttribute"/>.</summary>
static class StepRegistry
{
    /// <summary>
    /// Collected once by reflection, from public methods only. Sorting by type name keeps the
    /// classes in a steady order for Help.
    /// </summary>
    public static IReadOnlyList<StepDefinition> All { get; } =
    [
        .. from type in typeof(StepRegistry).Assembly.GetTypes()
            orderby type.Name
            from method in type.GetMethods()
            let attribute = method.GetCustomAttribute<StepAttribute>()
            where attribute is not null
            select new StepDefinition(method, attribute),
    ];

    /// <summary>The steps with their help, in a paragraph for each class.</summary>
    public static string Help()
    {
        int width = All.Max(step => step.Syntax.Length);
        var paragraphs = All
            .GroupBy(step => step.Method.DeclaringType)
            .Select(steps => string.Join('\n', steps.Select(step => $"  {step.Syntax.PadRight(width)}  {step.Help}")));
        return string.Join("\n\n", paragraphs);
    }

    /// <summary>Validates a step and returns an iterator that runs it. Nothing happens until that is enumerated.</summary>
    public static IEnumerable Bind(Step step, Driver driver)
    {
        // Outside the local iterator on purpose: in an iterator, errors of the line would appear
        // only when it is enumerated.
        var (definition, arguments) = Resolve(step, driver);
        return Run();

        IEnumerable Run()
        {
            // A condition is waited for and an iterator is handed on to run first. A method that
            // returns nothing is done here, without a frame passing.
            object? result = Invoke(definition, arguments, driver);
            if (result is Condition condition) yield return driver.Until(condition);
            else if (result is IEnumerable frames) yield return frames;
        }
    }

    /// <summary>For a step that is used as the condition of another one.</summary>
    public static Condition BindCondition(Step step, Driver driver)
    {
        var (definition, arguments) = Resolve(step, driver);
        if (definition.Method.ReturnType != typeof(Condition))
            throw new StepException($"\"{step.Source}\" is not a condition: use a step such as \"wait NAME\" or \"expect text TEXT\"");
        // Each check calls the method again with the same arguments and asks the new condition
        // once, so nothing that the method keeps in locals lasts from one check to the next.
        return () => ((Condition)Invoke(definition, arguments, driver)!)();
    }

    static object? Invoke(StepDefinition definition, object?[] arguments, Driver driver)
    {
        object? target = definition.Method.IsStatic ? null : driver.Steps(definition.Method.DeclaringType!);
        // Without this flag a StepException would arrive wrapped in a TargetInvocationException.
        return definition.Method.Invoke(target, BindingFlags.DoNotWrapExceptions, null, arguments, null);
    }

    static (StepDefinition, object?[]) Resolve(Step step, Driver driver)
    {
        var words = ScriptFile.Split(step.Source);
        // On equal keyword counts the earlier definition in All wins. Null when none matches.
        var definition = All.Where(known => known.Matches(words)).MaxBy(known => known.KeywordCount);
        if (definition is not null) return (definition, definition.Bind(step, words, driver));

        string first = words.FirstOrDefault().Text;
        string similar = string.Join("; ", All.Select(known => known.Syntax).Where(syntax => syntax.Split(' ')[0] == first));
        throw new StepException(similar == "" ? "there is no such step; ./drive lists them all" : $"expected one of: {similar}");
    }
}
