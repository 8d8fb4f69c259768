/*
 * Compares the game's own message format with MessagePack for two messages, a login and a page of
 * chat. Each message is copied into a peer class with the same data; then packing and unpacking
 * are timed for both formats in alternating batches. This gives four pairs of medians, and the
 * benchmark passes only if our time is the smaller one in every pair. The peer classes at the end
 * exist for this comparison.
 */
using System.Buffers;
using System.Collections;
using System.Collections.Specialized;
using System.Diagnostics;
using MessagePack;
using NetMsg;
using NetMsg.App;
using NetMsg.Chat;
using NetMsg.Gate;
using NetMsg.Player;
using NetWorkMsg;

namespace Kelvarin.Bench;

/// <summary>Packing and unpacking the push after a log-in and a page of chat lines, beside MessagePack with the same data.</summary>
static class Wire
{
    const int Batch = 2000, Rounds = 60;

    [Benchmark("wire")]
    static Figure Run()
    {
        // Apps 1 to 12 have an empty name and no extra; 13 to 16 have both, so that the optional
        // parts are measured too.
        var apps = Enumerable.Range(1, 16)
            .Select(i => new AppInfo(i > 12 ? $"小火龙{i}" : "", i, i, 1 + i % 4, i > 12 ? new(i, 2) : null))
            .ToList();
        var login = new LoginInfoP(10_000_000_001, Sex.Female, 23, 15_300, 420, 77, 96, new BitArray(14, true), 1_790_000_000, 3600,
            new(3, new BitVector32(0x1FFFF), new BitVector32(0xFF), apps));
        var chat = new GetRoomChatInfoP([.. Enumerable.Range(0, 20).Select(i =>
            new RoomChatInfo(1200 + i, 10_000_000_001 + i % 5, "今天的龙蛋孵出来了，是一条雷龙，大家快来看！"[..(6 + i % 17)], 1_790_000_000 + i * 40))]);

        var results = new List<(string Name, double Ours, double Peer)>();
        Compare("login", login, PeerLogin.Of(login));
        Compare("chat", chat, PeerChat.Of(chat));
        return new(results.TrueForAll(r => r.Ours < r.Peer),
            string.Join(", ", results.Select(r => $"{r.Name} {r.Ours:0} ns")),
            string.Join(", ", results.Select(r => $"{r.Name} {r.Peer:0} ns")),
            "each faster than MessagePack-CSharp");

        // Both sides are packed once up front, because unpacking needs finished bytes and the
        // sizes are printed.
        void Compare<TOurs, TPeer>(string name, TOurs ours, TPeer peer) where TOurs : IIdUnPackable
        {
            byte[] frame = new byte[MessageConst.StreamBufferSize];
            int length = Frame.Write(ours, frame);
            var written = new ArrayBufferWriter<byte>((int)MessageConst.StreamBufferSize);
            MessagePackSerializer.Serialize(written, peer);
            byte[] peerBytes = written.WrittenSpan.ToArray();
            Console.WriteLine($"{name}: {length} bytes, MessagePack {peerBytes.Length}");

            // Both sides write into a buffer that already exists. Ours overwrites the frame with
            // the same bytes, which is why unpacking can read it afterwards.
            Add("pack", () => Frame.Write(ours, frame), () =>
            {
                // Sets the writer back to its start and keeps its memory. Without this, every call
                // would append and the buffer would grow during the timing.
                written.ResetWrittenCount();
                MessagePackSerializer.Serialize(written, peer);
            });
            // The message proper begins after the first two bytes of the frame, so the slice skips
            // them and is two shorter than the written length.
            Add("unpack", () => Router.Decode(frame.AsSpan(2, length - 2)), () => MessagePackSerializer.Deserialize<TPeer>(peerBytes));

            void Add(string what, Action one, Action other)
            {
                var (mine, theirs) = Nanoseconds(one, other);
                results.Add(($"{what} {name}", mine, theirs));
            }
        }
    }

    /// <summary>Medians of one call each. The two take turns, so that a busy moment of the machine meets both.</summary>
    static (double, double) Nanoseconds(Action one, Action other)
    {
        double[] first = new double[Rounds], second = new double[Rounds];
        // Starts at -15: fifteen rounds warm up both sides and are thrown away, then sixty are
        // kept.
        for (int i = -Rounds / 4; i < Rounds; i++)
        {
            double a = Time(one), b = Time(other);
            if (i >= 0) (first[i], second[i]) = (a, b);
        }
        Array.Sort(first);
        Array.Sort(second);
        // With sixty sorted values, index 30 is the upper of the two in the middle.
        return (first[Rounds / 2], second[Rounds / 2]);

        // A single call is too short for the clock, so 2,000 are timed together and divided. The
        // cost of calling the delegate is in both sides' figures.
        static double Time(Action action)
        {
            long start = Stopwatch.GetTimestamp();
            for (int i = 0; i < Batch; i++) action();
            return Stopwatch.GetElapsedTime(start).TotalNanoseconds / Batch;
        }
    }
}

/// <summary>
/// Integer keys make MessagePack write an array without field names, which keeps the peer compact.
/// A key is the position in that array, so a gap would cost a nil.
/// </summary>
[MessagePackObject]
public sealed class PeerLogin
{
    [Key(0)] public long PlayerId;
    [Key(1)] public Sex Sex;
    [Key(2)] public int Age;
    [Key(3)] public int Gold;
    [Key(4)] public int Diamond;
    [Key(5)] public int DataExp;
    [Key(6)] public int Stamina;
    [Key(7)] public int[] Guides = [];
    [Key(8)] public int RecoveryStaminaStartTime;
    [Key(9)] public int TodayOnlineTime;
    [Key(10)] public PeerApps Apps = new();

    public static PeerLogin Of(LoginInfoP p)
    {
        // One int holds up to 32 guide bits. The 14 set bits used here become 0x3FFF; more than 32
        // would make CopyTo throw.
        int[] guides = new int[1];
        p.Guides.CopyTo(guides, 0);
        return new()
        {
            PlayerId = p.PlayerId,
            Sex = p.Sex,
            Age = p.Age,
            Gold = p.Gold,
            Diamond = p.Diamond,
            DataExp = p.DataExp,
            Stamina = p.Stamina,
            Guides = guides,
            RecoveryStaminaStartTime = p.RecoveryStaminaStartTime,
            TodayOnlineTime = p.TodayOnlineTime,
            Apps = new()
            {
                SystemLevel = p.Apps.SystemLevel,
                UnLocks = p.Apps.UnLocks.Data,
                Guides = p.Apps.Guides.Data,
                Apps = [.. p.Apps.Apps.Select(a => new PeerApp
                {
                    Name = a.Name,
                    AppId = a.AppId,
                    CfgId = a.CfgId,
                    Level = a.Level,
                    Extra = a.Extra is { } e ? new() { Id = e.Id, CfgId = e.CfgId } : null,
                })],
            },
        };
    }
}

[MessagePackObject]
public sealed class PeerApps
{
    [Key(0)] public int SystemLevel;
    /// <summary>
    /// The bits of a BitVector32 travel as its plain int, so that MessagePack needs no formatter
    /// for that type.
    /// </summary>
    [Key(1)] public int UnLocks;
    [Key(2)] public int Guides;
    [Key(3)] public List<PeerApp> Apps = [];
}

[MessagePackObject]
public sealed class PeerApp
{
    [Key(0)] public string Name = "";
    [Key(1)] public int AppId;
    [Key(2)] public int CfgId;
    [Key(3)] public int Level;
    /// <summary>
    /// Null for an app without an extra, and then packed as a single nil.
    /// </summary>
    [Key(4)] public PeerExtra? Extra;
}

[MessagePackObject]
public sealed class PeerExtra
{
    [Key(0)] public int Id;
    [Key(1)] public int CfgId;
}

[MessagePackObject]
public sealed class PeerChat
{
    [Key(0)] public List<PeerLine> Infos = [];

    /// <summary>
    /// Copies the lines in their order, before any timing starts, so the conversion isn't part of
    /// the peer's figures.
    /// </summary>
    public static PeerChat Of(GetRoomChatInfoP p) => new()
    {
        Infos = [.. p.Infos.Select(i => new PeerLine { Number = i.Number, PlayerId = i.PlayerId, Content = i.Content, Time = i.Time })],
    };
}

[MessagePackObject]
public sealed class PeerLine
{
    [Key(0)] public int Number;
    [Key(1)] public long PlayerId;
    [Key(2)] public string Content = "";
    [Key(3)] public int Time;
}
