using System.Numerics;

namespace Kelvarin.Data.Tests;

public enum Mood { Calm, Wild = 7 }

/// <summary>A live object as a scene has it: referenced, never contained.</summary>
[Stored]
public abstract partial class Part : IStoredReference
{
    [Stored] public bool Enabled = true;
}

public partial class Lamp : Part
{
    [Stored] float _brightness = 1;
    [Stored] public Color Tint { get; set; } = Color.White;
    [Stored] Lamp _next;
    [Stored] Lamp[] _others = [];
    [Stored] Slope _fade = new();
    [Stored] Slope _sameFade;
    [Stored, StoredName("mood", Aliases = ["feeling"])] public Mood Mood;
    [Stored] public List<int> Steps = [1, 2];
    public int Frames;

    public Lamp Next { get => _next; set => _next = value; }
    public Lamp[] Others { get => _others; set => _others = value; }
    public Slope Fade { get => _fade; set => _fade = value; }
    public Slope SameFade { get => _sameFade; set => _sameFade = value; }
    public float Brightness { get => _brightness; set => _brightness = value; }
}

/// <summary>Stores nothing of its own and is known all the same.</summary>
public class QuietLamp : Lamp;

public partial class Slope
{
    [Stored] public Key[] Keys = [];
}

[Stored]
public readonly partial record struct Key(float Time, float Value);

public partial class Outer
{
    /// <summary>The shapes of declaration that the generator must cope with.</summary>
    internal partial class Odd<T>
    {
        readonly string _unusedElsewhere;
        [Stored] protected readonly T[] Items;
        [Stored] public required string Title { get; init; }
        [Stored] public Dictionary<string, List<Key?>> @default;
        [Stored] HashSet<Mood> _moods;

        Odd(string unused) => _unusedElsewhere = unused;
        protected Odd() : this("") { }
        public T[] All => Items;
        public HashSet<Mood> Moods => _moods;
    }

    internal sealed partial class OddNumbers : Odd<long>
    {
        [Stored] public object Anything;
        public int Changes;
        [field: Stored] public string Counted { get; set { field = value; Changes++; } }
    }

    [Stored]
    internal partial record Row(int Id, string Name, Vector2? Place);
}

public partial class StoredTests
{
    [Fact]
    public void A_type_is_described_found_and_created_by_name()
    {
        var type = StoredType.Find("QuietLamp")!;
        Assert.IsType<QuietLamp>(type.Create());
        Assert.Same(type, StoredType.Of(new QuietLamp()));
        Assert.Equal(["Enabled", "_brightness", "Tint", "_next", "_others", "_fade", "_sameFade", "mood", "Steps"],
            type.Members.ToArray().Select(m => m.Name));
        Assert.Equal(typeof(Lamp), type.Member("_others")!.ElementType);
        Assert.Equal("mood", type.Member("feeling")!.Name);
        Assert.Null(StoredType.Find("System.String"));
        Assert.False(StoredType.Find("Part")!.CanCreate);
    }

    [Fact]
    public void Members_are_set_by_name_from_values_of_their_type()
    {
        var lamp = new QuietLamp();
        var type = StoredType.Of(lamp);
        type.Member("_brightness")!.Set(lamp, 0.5f);
        type.Member("Tint")!.Set(lamp, Color.Black);
        type.Member("mood")!.Set(lamp, (object)Mood.Wild);
        type.Member("_next")!.Set(lamp, lamp);
        Assert.Equal((0.5f, Color.Black, Mood.Wild, lamp), (lamp.Brightness, lamp.Tint, lamp.Mood, lamp.Next));
        Assert.Equal(0.5f, type.Member("_brightness")!.Get<float>(lamp));
        Assert.Equal(Color.Black, type.Member("Tint")!.Get(lamp));
        Assert.Throws<ArgumentException>(() => type.Member("_brightness")!.Set(lamp, 1));
        Assert.Throws<ArgumentException>(() => type.Member("_next")!.Set(lamp, "text"));
    }

    [Fact]
    public void What_lies_behind_a_property_is_read_past_its_setter()
    {
        var odd = (Outer.OddNumbers)StoredType.Find("OddNumbers")!.Create();
        odd.Counted = "x";
        odd = Serializer.Read<Outer.OddNumbers>(Serializer.Write(odd));
        Assert.Equal(("x", 0), (odd.Counted, odd.Changes));
        Assert.NotNull(StoredType.Of(odd).Member("Counted"));
    }

    sealed class TreeCopy(Dictionary<IStoredReference, IStoredReference> copies) : StoredCopy
    {
        protected override IStoredReference Resolve(IStoredReference original) => copies.GetValueOrDefault(original, original);
    }

    [Fact]
    public void A_copied_tree_points_into_itself_and_shares_no_values()
    {
        Lamp outside = new(), one = new(), two = new() { Frames = 9, Steps = [5], Enabled = false };
        one.Next = two;
        two.Next = one;
        two.Others = [one, outside, null!];
        two.SameFade = two.Fade = new Slope { Keys = [new(0, 1), new(1, 0)] };
        Lamp oneCopy = new(), twoCopy = new();
        var copy = new TreeCopy(new() { [one] = oneCopy, [two] = twoCopy });
        StoredType.Copy(one, oneCopy, copy);
        StoredType.Copy(two, twoCopy, copy);

        Assert.Same(twoCopy, oneCopy.Next);
        Assert.Equal([oneCopy, outside, null!], twoCopy.Others);
        Assert.NotSame(two.Fade, twoCopy.Fade);
        Assert.Same(twoCopy.Fade, twoCopy.SameFade);
        Assert.Equal(two.Fade.Keys, twoCopy.Fade.Keys);
        Assert.NotSame(two.Steps, twoCopy.Steps);
        Assert.Equal([5], twoCopy.Steps);
        Assert.Equal((false, 0), (twoCopy.Enabled, twoCopy.Frames));
    }
}
