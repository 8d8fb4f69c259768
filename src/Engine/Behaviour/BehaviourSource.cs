using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>A compiled behaviour tree. Any number of objects share it: each <see cref="BehaviourTree"/> runs a copy of its own.</summary>
public sealed partial class BehaviourSource : IStoredReference
{
    /// <summary>The variable that every tree has: the object that owns it.</summary>
    public const string Self = "Self";

    [Stored] public string Name = "";
    [Stored] public string Description = "";
    [Stored] public List<SharedVariable> Variables = [];

    /// <summary>What runs from the start.</summary>
    [Stored] public SequenceTask Root = new();

    /// <summary>What runs when an event comes.</summary>
    [Stored] public OnTask[] Handlers = [];

    /// <summary>All tasks, depth first.</summary>
    public IEnumerable<BehaviourTask> Tasks => Root.All().Concat(Handlers.SelectMany(handler => handler.All()));

    /// <summary>Null for an unknown name.</summary>
    public SharedVariable? FindVariable(string name)
    {
        foreach (var variable in Variables)
            if (variable.Name == name) return variable;
        return null;
    }

    /// <summary>New tasks and variables, linked to each other as these are.</summary>
    internal BehaviourSource Instantiate()
    {
        var instance = new BehaviourSource();
        StoredType.Copy(this, instance, new InstanceCopy());
        return instance;
    }

    sealed class InstanceCopy : StoredCopy
    {
        protected override IStoredReference Resolve(IStoredReference original) => original;
    }
}
