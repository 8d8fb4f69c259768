/*
 * Compares reading a screen's template in our stored format with MemoryPack reading the same data.
 * Make builds one record with live references and their numbers, and Read writes it once in each
 * format, outside the timing. ReadOurs and ReadPeers then rebuild the parts from the bytes, and
 * both return part 9, which Read checks before it measures.
 */
using System.Numerics;
using Kelvarin.Data;
using MemoryPack;

namespace Kelvarin.Bench;

static class Maps
{
    const int Objects = 1000, Parts = 3000;

    [Benchmark("maps")]
    public static Figure Read()
    {
        var map = Make();
        // A link is the target's index in Parts, which ReadOurs uses to look the part up again.
        // The search through the array is slow, but writing isn't timed.
        byte[] ours = StoredObjects.Write(map, map.Parts, target => new StoredLink(Array.IndexOf(map.Parts, target)));
        byte[] peers = MemoryPackSerializer.Serialize(map);
        // Part 9 is a button whose target is part 6, a place. So the check fails if ours didn't
        // resolve the link or the peer lost the number.
        if (ReadOurs(ours) is not MapButton { Target: MapPlace } || ReadPeers(peers) is not MapButton { TargetNumber: > 0 })
            throw new InvalidOperationException("read wrongly");

        // In turns, so that a busy machine is unfair to both.
        double our = double.MaxValue, peer = double.MaxValue;
        for (int i = 0; i < 5; i++)
        {
            // The median of 200 readings evens out single slow ones, and the least of five medians
            // drops whole rounds that were disturbed.
            our = Math.Min(our, Measure.Median(200, () => ReadOurs(ours)));
            peer = Math.Min(peer, Measure.Median(200, () => ReadPeers(peers)));
        }
        return new Figure(our <= 2 * peer, $"{our * 1000:0.00} ms for {Objects} objects with {Parts} components, {ours.Length / 1024} KB",
            $"{peer * 1000:0.00} ms, {peers.Length / 1024} KB", "at most twice the peer");
    }

    static MapPart ReadOurs(byte[] data)
    {
        MapPart[] parts = [];
        // The function looks at the variable, not at the empty array it holds now, so it finds the
        // real parts as long as no link is resolved before the array is replaced.
        var stored = new StoredObjects(data, (link, _) => parts[link.Id]);
        parts = new MapPart[stored.Count];
        // All parts are created before any is filled, so a link finds its target whether that
        // comes earlier or later in the array.
        for (int i = 0; i < parts.Length; i++) parts[i] = (MapPart)stored.TypeOf(i).Create();
        foreach (var part in parts) stored.FillNext(part);
        return parts[9];
    }

    static MapPart ReadPeers(byte[] data) => MemoryPackSerializer.Deserialize<MapRecord>(data)!.Parts[9];

    static MapRecord Make()
    {
        // A fixed seed gives the same words and colours in each run, so results can be compared.
        var random = new Random(1);
        string[] words = ["确定", "取消", "背包", "好友", "Title", "Content", "icon.arrow", "panel.background"];
        string Word() => words[random.Next(words.Length)];
        Vector4 Four() => new(random.NextSingle(), random.NextSingle(), random.NextSingle(), 1);
        var parts = new MapPart[Parts];
        // The kinds repeat every 12 parts: two places, two buttons, three images, two texts, two
        // panels and a list. For example, 8 gives 2 + 2 = 4, a panel, and 11 gives 2 + 3 = 5, a
        // list. Buttons stand at odd multiples of 3, so i - 3 is never negative and is always a
        // place.
        for (int i = 0; i < Parts; i++)
            parts[i] = i % 3 == 0
                ? i % 2 == 1
                    ? new MapButton
                    {
                        TargetNumber = i - 3,
                        Normal = Four(),
                        Pressed = Four(),
                        Disabled = Four(),
                        Fade = 0.1f,
                        IsActive = true,
                    }
                    : new MapPlace
                    {
                        Position = new(i, 2, 0),
                        Rotation = Quaternion.Identity,
                        Scale = Vector3.One,
                        Size = new(100, 50),
                        Pivot = new(0.5f),
                    }
                : (i % 3 + i / 3 % 4) switch
                {
                    1 or 2 => new MapImage { Tint = Four(), Sprite = Word(), Fill = 1, TakesTouch = true },
                    3 => new MapText { Text = Word() + i, Font = "Default", Size = 36, Tint = Four(), LineSpacing = 1, MaxSize = 40 },
                    4 => new MapPanel
                    {
                        TitleNumber = 1,
                        BodyNumber = 2,
                        ConfirmNumber = 3,
                        CancelNumber = 4,
                        BackgroundNumber = 5,
                        Duration = 0.3f,
                        Sound = Word(),
                    },
                    _ => new MapList { ItemNumbers = [.. Enumerable.Range(0, 5)], Padding = Four(), Spacing = 8, Names = [Word(), Word()] },
                };
        // References are set in a second pass, when the whole array is filled. They are taken from
        // the numbers, so both serializers describe the same links.
        foreach (var part in parts)
            if (part is MapButton button) button.Target = parts[button.TargetNumber];
            else if (part is MapList list) list.Items = [.. list.ItemNumbers.Select(n => parts[n])];
            else if (part is MapPanel panel)
            {
                (panel.Title, panel.Body, panel.Confirm, panel.Cancel, panel.Background) =
                    (parts[1], parts[2], parts[3], parts[4], parts[5]);
            }

        // The objects form a tree with four children each: object 0 has 1 to 4, object 1 has 5 to
        // 8. Object 248 is the last with children, 993 to 996, since the next group would reach
        // 1,000.
        var objects = Enumerable.Range(0, Objects).Select(i => new MapObject
        {
            Name = Word() + i,
            Tag = "Untagged",
            Layer = 5,
            Active = true,
            Children = i * 4 + 4 < Objects ? [(short)(i * 4 + 1), (short)(i * 4 + 2), (short)(i * 4 + 3), (short)(i * 4 + 4)] : [],
            Parts = [(short)(i * 3 + 1), (short)(i * 3 + 2), (short)(i * 3 + 3)],
        });
        // The query runs only here, and only once. Running it again would draw new random words
        // and give other names.
        return new MapRecord { Objects = [.. objects], Parts = parts };
    }
}
