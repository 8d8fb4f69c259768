using System.Numerics;
using System.Text;
using Kelvarin.Tests;

namespace Kelvarin.Data.Tests;

public partial class Everything
{
    [Stored] public bool Yes;
    [Stored] public sbyte Small;
    [Stored] public char Letter;
    [Stored] public long Long;
    [Stored] public double Double;
    [Stored] public decimal Money;
    [Stored] public DateTime Day;
    [Stored] public TimeSpan Span;
    [Stored] public Guid Id;
    [Stored] public Vector3 Place;
    [Stored] public Quaternion Turn;
    [Stored] public Matrix4x4 Matrix;
    [Stored] public Rect Area;
    [Stored] public Mood Mood;
    [Stored] public int? Maybe, Never;
    [Stored] public Mood? MaybeMood;
    [Stored] public string? Text, NoText;
    [Stored] public byte[]? Bytes;
    [Stored] public Mood[]? Moods;
    [Stored] public int[][]? Jagged;
    [Stored] public List<string?>? Words;
    [Stored] public List<Key>? Keys;
    [Stored] public HashSet<string>? Names;
    [Stored] public Dictionary<int, bool>? Flags;
    [Stored] public Dictionary<string, List<Everything?>>? Tree;
    [Stored] public object? Anything;
    [Stored] public object?[]? Mixed;
    [Stored] public Everything? Self;
    [Stored] public IShape? Shape;

    public static Everything Full()
    {
        var value = new Everything
        {
            Yes = true,
            Small = -3,
            Letter = '龙',
            Long = long.MinValue,
            Double = Math.PI,
            Money = 12.34m,
            Day = new(2026, 12, 26, 5, 0, 0, DateTimeKind.Utc),
            Span = TimeSpan.FromSeconds(1.5),
            Id = new("00112233-4455-6677-8899-aabbccddeeff"),
            Place = new(1, 2, 3),
            Turn = Quaternion.Identity,
            Matrix = Matrix4x4.CreateScale(2),
            Area = new(1, 2, 3, 4),
            Mood = Mood.Wild,
            Maybe = 5,
            MaybeMood = Mood.Wild,
            Text = "你好 \"x\"",
            Bytes = [1, 2],
            Moods = [Mood.Wild, Mood.Calm],
            Jagged = [[1], [], null!],
            Words = ["a", null, ""],
            Keys = [new(1, 2)],
            Names = ["x"],
            Flags = new() { [7] = true },
            Tree = new() { ["leaf"] = [new() { Text = "inner" }, null] },
            Anything = 5L,
            Mixed = [1, "two", null, new Key(3, 4), 2.5f],
            Shape = new Circle { Radius = 2 },
        };
        value.Self = value;
        value.Tree["leaf"].Add(value.Tree["leaf"][0]);
        return value;
    }
}

public interface IShape;

public partial class Circle : IShape
{
    [Stored] public float Radius;
}

public partial class Before
{
    [Stored] public int Gone = 1;
    [Stored] public Circle? GoneToo;
    [Stored] public Circle? Kept;
    [Stored] public int Retyped = 3;
    [Stored] public string OldName = "kept";
    [Stored] public Key GoneKey = new(1, 2);
    [Stored] public List<Circle>? GoneList;
    [Stored] public int Last = 4;
    [Stored] public Circle? Replaced;
}

public partial class After_
{
    [Stored] public int Last;
    [Stored] public string Added = "default";
    [Stored] public float Retyped = 0.5f;
    [Stored, StoredName("NewName", Aliases = ["OldName"])] public string Name = "";
    [Stored] public Circle? Kept;
    [Stored] public Curve? Replaced = new();
}

/// <summary>A table whose rows are known only by the class derived from it.</summary>
public partial class Table<T>
{
    [Stored] protected T[]? Rows;
    public T[]? All { get => Rows; set => Rows = value; }
}

public class CircleTable : Table<Circle>;

public class KeyTable : Table<Key>;

public class SerializerTests
{
    [Fact]
    public void Every_kind_of_member_comes_back_as_it_was()
    {
        var value = Everything.Full();
        byte[] data = Serializer.Write(value);
        var read = Serializer.Read<Everything>(data);

        Assert.Equal(data, Serializer.Write(read));
        Assert.Same(read, read.Self);
        Assert.Same(read.Tree!["leaf"][0], read.Tree["leaf"][2]);
        Assert.Equal((value.Letter, value.Money, value.Day, value.Text, value.MaybeMood),
            (read.Letter, read.Money, read.Day, read.Text, read.MaybeMood));
        Assert.Equal([1, "two", null, new Key(3, 4), 2.5f], read.Mixed!);
        Assert.Equal(2, ((Circle)read.Shape!).Radius);

        var copy = new Everything();
        StoredType.Copy(value, copy, new NothingOutside());
        Assert.Equal(data, Serializer.Write(copy));
        Assert.NotSame(value.Words, copy.Words);

        Assert.Equal(3, Serializer.Read<CircleTable>(Serializer.Write(new CircleTable { All = [new() { Radius = 3 }] })).All![0].Radius);
        Assert.Equal([new(1, 2)], Serializer.Read<KeyTable>(Serializer.Write(new KeyTable { All = [new(1, 2)] })).All!);
        Assert.Equal(7L, Serializer.Read<long>(Serializer.Write(7L)));
        Assert.Equal(Mood.Wild, Serializer.Read<Mood>(Serializer.Write(Mood.Wild)));
        Assert.Throws<StoredException>(() => Serializer.Read<int>(Serializer.Write("text")));
    }

    sealed class NothingOutside : StoredCopy
    {
        protected override IStoredReference Resolve(IStoredReference original) => throw new InvalidOperationException();
    }

    [Fact]
    public void Data_of_an_older_class_keeps_what_still_fits()
    {
        Circle shared = new() { Radius = 3 }, listed = new() { Radius = 4 };
        // The first mention of both circles stands in members that are gone.
        var before = new Before { GoneToo = shared, GoneList = [listed, shared], Kept = shared, Replaced = listed };
        byte[] data = Serializer.Write(before);
        data.AsSpan(data.AsSpan().IndexOf("Before"u8), 6).Clear();
        "After_"u8.CopyTo(data.AsSpan(data.AsSpan().IndexOf(new byte[6])));

        var after = Serializer.Read<After_>(data);
        Assert.Equal((4, "default", 0.5f, "kept", 3f), (after.Last, after.Added, after.Retyped, after.Name, after.Kept!.Radius));
        Assert.Empty(after.Replaced!.Keys);
    }

    [Fact]
    public void Live_objects_are_typed_first_and_then_filled_with_their_references()
    {
        Lamp one = new() { Brightness = 2 }, two = new QuietLamp { Others = null!, Steps = null! };
        (one.Next, two.Next) = (two, one);
        one.Others = [two, null!];
        Lamp[] lamps = [one, two];
        byte[] data = StoredObjects.Write("head", lamps, target => new StoredLink(Array.IndexOf(lamps, target)));

        Lamp[] made = new Lamp[2];
        var stored = new StoredObjects(data, (link, _) => made[link.Id]);
        Assert.Equal("head", stored.Head);
        for (int i = 0; i < stored.Count; i++) made[i] = (Lamp)stored.TypeOf(i).Create();
        foreach (var lamp in made) stored.FillNext(lamp);
        Assert.Equal([made[1], null!], made[0].Others);
        Assert.Same(made[0], Assert.IsType<QuietLamp>(made[1]).Next);
        Assert.Equal(2, made[0].Brightness);
        // An absent list of objects leaves a live object's own; an absent list of plain values is taken over.
        Assert.Empty(made[1].Others);
        Assert.Null(made[1].Steps);
    }

    [Fact]
    public void Damaged_and_hostile_data_is_refused()
    {
        byte[] circle = Serializer.Write(new Circle());
        byte[] Renamed(string name)
        {
            byte[] data = [.. circle];
            Encoding.UTF8.GetBytes(name).CopyTo(data, data.AsSpan().IndexOf("Circle"u8));
            return data;
        }
        var deep = new Everything();
        var at = deep;
        for (int i = 0; i < 900; i++) at = at.Self = new Everything();
        Serializer.Read<Everything>(Serializer.Write(deep));
        for (int i = 0; i < 900; i++) at = at.Self = new Everything();

        (Action Act, string Says)[] cases =
        [
            (() => Serializer.Read<Circle>(default), "too early"),
            (() => Serializer.Read<Circle>(circle.AsMemory(0, circle.Length - 1)), "too early"),
            (() => Serializer.Read<Circle>("<html>"u8.ToArray()), "unknown data format"),
            (() => Serializer.Read<object>(Renamed("Cyclop")), "\"Cyclop\", which doesn't exist"),
            (() => Serializer.Read<object>(Renamed("@Lamp\0")), "doesn't exist"),
            (() =>
                Serializer.Read<string>(new byte[] { (byte)'v', 1, 3, (byte)'#', (byte)'s', 1, 2, 255, 255, 255, 255, 7 }), "in 0 bytes"),
            (() => Serializer.Read<Circle>(new byte[] { (byte)'v', 255, 255, 255, 255, 7 }), "in 0 bytes"),
            (() => Serializer.Read<Key>(circle), "not a Key"),
            (() => Serializer.Write(deep), "too deeply"),
            (() => Serializer.Write(new object()), "no stored members"),
        ];
        foreach (var (act, says) in cases) Assert.Contains(says, Assert.Throws<StoredException>(act).Message);
    }

    [Fact, Trait("soak", "stored")]
    public void Changed_bytes_give_a_value_or_an_error_and_no_large_allocation()
    {
        var random = new Random(Soak.Seed);
        byte[][] seeds =
        [
            Serializer.Write(Everything.Full()),
            Serializer.Write(new Before { GoneList = [new()], Kept = new() }),
            Serializer.Write(new Curve { Keys = [new(1, 2)] }),
        ];
        int read = 0;
        for (int i = 0; i < Soak.Count(20_000, 5_000_000); i++)
        {
            byte[] data = [.. seeds[random.Next(seeds.Length)]];
            for (int changes = random.Next(1, 5); changes > 0; changes--)
                data[random.Next(data.Length)] = random.Next(3) switch { 0 => (byte)random.Next(256), 1 => 255, _ => (byte)random.Next(4) };
            var part = data.AsMemory(0, random.Next(4) == 0 ? random.Next(data.Length) : data.Length);
            long before = GC.GetAllocatedBytesForCurrentThread();
            try
            {
                Serializer.Read<object>(part);
                read++;
            }
            catch (StoredException) { }
            catch (Exception e)
            {
                Assert.Fail($"seed {Soak.Seed}, round {i}: {e}\n{Convert.ToHexString(part.Span)}");
            }
            long allocated = GC.GetAllocatedBytesForCurrentThread() - before;
            Assert.True(allocated < 1 << 20, $"seed {Soak.Seed}, round {i}: {allocated} bytes\n{Convert.ToHexString(part.Span)}");
            try
            {
                Serializer.Print(part);
            }
            catch (StoredException) { }
        }
        Assert.True(read > 0);
    }

    [Fact]
    public void Stored_data_prints_as_text()
    {
        string text = Serializer.Print(Serializer.Write(Everything.Full()));
        Assert.DoesNotContain('\0', text);
        foreach (string line in (string[])
        [
            "Everything #0",
            "  Mood: Wild",
            "  Moods: [Wild, Calm]",
            "  Self: the same as #0",
            "  Text: \"你好 \\\"x\\\"\"",
            "  Flags: 1\n    7 = True",
        ])
            Assert.Contains(line, text);
    }

    [Fact]
    public void Members_that_no_class_reads_any_more_are_found()
    {
        byte[] data = Serializer.Write(Everything.Full());
        Assert.Empty(Serializer.FindLost(data));
        int at = data.AsSpan().IndexOf("MaybeMood"u8);
        "MaybeFood"u8.CopyTo(data.AsSpan(at));
        Assert.Equal(["Everything.MaybeFood"], Serializer.FindLost(data));
    }
}
