using Kelvarin.Data;

namespace Kelvarin.Engine.Tests;

/// <summary>Content sets members in its own order, before anything is awake, and leaves most references empty.</summary>
public sealed class StoredControlTests : UiWorld
{
    public static IEnumerable<TheoryDataRow<string>> Controls()
    {
        _ = StoredType.Of(typeof(Button));
        return StoredType.Names.Select(StoredType.Find)
            .Where(type => type is { CanCreate: true } && type.Type.Assembly == typeof(Button).Assembly
                && (type.Type.IsAssignableTo(typeof(UiComponent)) || type.Type == typeof(ToggleGroup)))
            .Select(type => new TheoryDataRow<string>(type!.Name));
    }

    [Theory]
    [MemberData(nameof(Controls))]
    public void A_control_takes_any_member_asleep_and_works_in_copies(string name)
    {
        var errors = new List<string>();
        int thread = Environment.CurrentManagedThreadId;
        void Hear(LogEntry entry)
        {
            if (entry.Type is LogType.Exception or LogType.Error && Environment.CurrentManagedThreadId == thread)
                errors.Add(entry.StackTrace);
        }
        Log.MessageLogged += Hear;
        try
        {
            var type = StoredType.Find(name)!;
            // The compiler reads defaults from a component that stands alone.
            var alone = type.Create();
            foreach (var member in type.Members) member.Set(alone, member.Get(alone));

            var asleep = new SceneObject("asleep", Root, active: false);
            var control = asleep.Add((Component)type.Create());
            asleep.Add<RectTransform>();
            foreach (var member in type.Members)
                if (member.Name != nameof(Component.IsEnabled)) member.Set(control, Other(member.Get(control)));
            var copy = asleep.Copy(Root);
            (asleep.IsActive, copy.IsActive) = (true, true);
            Frames(2);
            Draw();
            Tap(copy.Rect!.WorldBounds.Center);
            copy.IsActive = false;
            Frames();
            asleep.Destroy();
            Frames();
        }
        finally
        {
            Log.MessageLogged -= Hear;
        }
        Assert.Empty(errors);
    }

    static object? Other(object? value) => value switch
    {
        bool on => !on,
        int number => number - 3,
        float number => number - 2.5f,
        string text => text + "<b>字",
        Enum choice => Enum.ToObject(choice.GetType(), 1),
        _ => value,
    };
}
