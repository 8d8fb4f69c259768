using Kelvarin.Data;
using Kelvarin.Engine;

namespace Kelvarin.Content;

/// <summary>Reads the source of a behaviour tree, with the trees that it includes. See docs/behaviour.md for the format.</summary>
sealed class BehaviourReader(Workspace workspace) : ObjectReader(workspace)
{
    const string TaskSuffix = "Task";
    const char VariableMark = '$';

    /// <summary>The attributes of the root element that declare variables.</summary>
    static readonly Dictionary<string, Type> Declarations = new()
    {
        ["objects"] = typeof(SharedObject),
        ["lists"] = typeof(SharedObjectList),
        ["ints"] = typeof(SharedInt),
        ["floats"] = typeof(SharedFloat),
        ["bools"] = typeof(SharedBool),
        ["strings"] = typeof(SharedString),
        ["vector2s"] = typeof(SharedVector2),
        ["vector3s"] = typeof(SharedVector3),
    };

    readonly Workspace _workspace = workspace;
    readonly BehaviourSource _source = new() { Variables = [new SharedObject { Name = BehaviourSource.Self }] };
    readonly List<OnTask> _handlers = [];
    readonly Stack<string> _openFiles = [];

    /// <summary>The type of a constant in a member that takes any: that of the task's variable.</summary>
    Type? _constantType;

    public BehaviourSource Read(string file)
    {
        _source.Name = Path.GetFileNameWithoutExtension(file);
        _source.Root = ReadFile(file);
        _source.Handlers = [.. _handlers];
        return _source;
    }

    SequenceTask ReadFile(string file)
    {
        var root = Element.Read(file, _workspace.Content.ReadText(file));
        string name = Path.GetFileNameWithoutExtension(file);
        if (root.Name != "behaviour" || root["name"] != name)
            throw new ContentException(root.Location, $"this file must begin with <behaviour name=\"{name}\">");
        root.AllowOnly(["name", "description", .. Declarations.Keys]);
        if (root.Children.Count == 0) throw new ContentException(root.Location, "this tree does nothing: put a task inside");
        if (_openFiles.Count == 0) _source.Description = root["description"] ?? "";
        foreach (var (attribute, given) in root.Attributes)
        {
            if (!Declarations.TryGetValue(attribute, out var type)) continue;
            foreach (string declaration in given.Text.Split(' ', StringSplitOptions.RemoveEmptyEntries))
                _workspace.Problems.Try(() => Declare(type, declaration, given.Location));
        }

        _openFiles.Push(file);
        var tasks = ReadTasks(root, isTop: true);
        _openFiles.Pop();
        _handlers.AddRange(tasks.OfType<OnTask>());
        return new SequenceTask { SourceLine = root.Location.ToString(), Children = [.. tasks.Where(task => task is not OnTask)] };
    }

    /// <summary>"name" or "name=value". An included tree shares a variable that is declared already, and leaves its value.</summary>
    void Declare(Type type, string declaration, SourceLocation location)
    {
        string[] parts = declaration.Split('=', 2);
        if (_source.FindVariable(parts[0]) is { } known)
        {
            if (known.GetType() != type) throw new ContentException(location, $"\"{parts[0]}\" is a {known.GetType().Name} already");
            return;
        }
        var variable = parts.Length == 1 ? (SharedVariable)StoredType.Of(type).Create() : Constant(type, parts[1], location);
        variable.Name = parts[0];
        _source.Variables.Add(variable);
    }

    BehaviourTask[] ReadTasks(Element parent, bool isTop) =>
        [.. parent.Children.Select(child => _workspace.Problems.Try(() => ReadTask(child, isTop))).OfType<BehaviourTask>()];

    BehaviourTask ReadTask(Element source, bool isTop)
    {
        if (source.Name == "Use") return Include(source);
        var type = FindTask(source.Name)
            ?? throw new ContentException(
                source.Location, $"there is no task <{source.Name}>.{Spelling.Suggest(source.Name, TaskNames())}");
        var task = (BehaviourTask)type.Create();
        if (task is OnTask && !isTop)
            throw new ContentException(source.Location, "<On> belongs at the top of the tree: inside a branch, write <Received>");

        var composite = task as CompositeTask;
        if (composite is not null && source.Children.Count == 0)
            throw new ContentException(source.Location, $"<{source.Name}> is empty: put a task inside");
        if (composite is null && source.Children.FirstOrDefault(child => type.Member(child.Name) is null) is { } stray)
            throw new ContentException(stray.Location, $"<{source.Name}> holds no tasks: put <{stray.Name}> after it");

        _constantType = source.Attributes.Values.Select(given => FindVariable(given.Text)?.GetType()).FirstOrDefault(t => t is not null);
        FillMembers(task, type, source.Attributes, composite is null ? source.Children : [], source.Location);
        task.SourceLine = source.Location.ToString();
        composite?.Children = ReadTasks(source, isTop: false);

        // A task with a reported error is left out, to avoid follow-up errors.
        bool isComplete = !type.Members.ToArray().Any(member => IsMissing(task, member));
        if (!isComplete) return new IdleTask();
        if (composite is null || composite.Children.Length == source.Children.Count)
            foreach (string fault in task.Validate()) _workspace.Problems.Add(source.Location, $"<{source.Name}>: {fault}");
        return task;
    }

    SequenceTask Include(Element source)
    {
        source.AllowOnly("Tree");
        string name = source["Tree"] ?? throw new ContentException(source.Location, "say which tree is used: Tree=\"…\"");
        var trees = _workspace.Assets.All.OfType<BehaviourAsset>().ToList();
        var used = trees.Find(tree => tree.Name == name)
            ?? throw new ContentException(
                source.Location, $"there is no tree \"{name}\".{Spelling.Suggest(name, trees.Select(t => t.Name))}");
        if (_openFiles.Contains(used.Location.File)) throw new ContentException(source.Location, $"\"{name}\" uses itself: break the loop");
        return ReadFile(used.Location.File);
    }

    static StoredType? FindTask(string name) => ((string[])[name + TaskSuffix, name])
        .Select(StoredType.Find)
        .FirstOrDefault(type => type is { CanCreate: true } && type.Type.IsAssignableTo(typeof(BehaviourTask)));

    static IEnumerable<string> TaskNames() =>
        from name in StoredType.Names
        where FindTask(name) is not null
        select name.EndsWith(TaskSuffix, StringComparison.Ordinal) ? name[..^TaskSuffix.Length] : name;

    static bool IsMissing(object target, StoredMember member) =>
        !member.Type.IsValueType && member.Get(target) is null && !MemberRules.MayBeEmpty(member);

    protected override void Missing(object target, StoredMember member, SourceLocation location)
    {
        if (IsMissing(target, member)) throw new ContentException(location, $"{member} is missing: write {member.Name}=\"…\"");
    }

    protected override object? ReadOwn(Type type, string text)
    {
        if (type == typeof(SharedVariable[]))
            return text.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(name => Variable(typeof(SharedVariable), name)).ToArray();
        if (!type.IsAssignableTo(typeof(SharedVariable))) return base.ReadOwn(type, text);
        if (text.StartsWith(VariableMark)) return Variable(type, text);
        return type.IsAbstract && _constantType is null
            ? Variable(type, text)
            : Constant(type.IsAbstract ? _constantType! : type, text, Location);
    }

    protected override object ReadReference(Type type, string text) => AssetRegistry.IsAsset(type)
        ? _workspace.Assets.Find(type, text, Location)
        : throw new ContentException(Location, $"a tree reaches objects only through variables: write \"{VariableMark}{text}\"");

    SharedVariable? FindVariable(string text) => text.StartsWith(VariableMark) ? _source.FindVariable(text[1..]) : null;

    SharedVariable Variable(Type type, string text)
    {
        string hint = Spelling.Suggest(text, _source.Variables.Select(variable => VariableMark + variable.Name));
        var found = FindVariable(text)
            ?? throw new ContentException(Location, $"\"{text}\" is no variable: declare it on <behaviour> and write it with \"$\".{hint}");
        return type.IsInstanceOfType(found)
            ? found
            : throw new ContentException(Location, $"\"{text}\" is a {found.GetType().Name}, and a {type.Name} is wanted here");
    }

    SharedVariable Constant(Type type, string text, SourceLocation location)
    {
        var stored = StoredType.Of(type);
        var value = stored.Member(nameof(SharedInt.Value))!;
        var constant = (SharedVariable)stored.Create();
        value.Set(constant, Read(value.Type, text, location));
        return constant;
    }
}
