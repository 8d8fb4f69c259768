using System.Buffers.Binary;
using System.Collections;
using System.Reflection;
using NetMsg;
using NetMsg.Player;

namespace Kelvarin.Tests;

public class FrameTests
{
    [Fact]
    public void Frames_are_taken_off_one_by_one_once_they_are_whole()
    {
        byte[] received = Wire.Bytes("00 01 03  00 02 99 01  00 05 AA 01");
        ReadOnlySpan<byte> rest = received;
        Assert.True(Frame.TryTake(ref rest, out var body));
        Assert.Equal("03", Wire.Hex(body));
        Assert.True(Frame.TryTake(ref rest, out body));
        Assert.Equal("99 01", Wire.Hex(body));
        Assert.False(Frame.TryTake(ref rest, out _));
        Assert.Equal(4, rest.Length);

        rest = Wire.Bytes("00 00");
        Assert.False(Frame.TryTake(ref rest, out _));
        Assert.Throws<InvalidDataException>(() =>
        {
            ReadOnlySpan<byte> endless = Wire.Bytes("FF FF 00");
            return Frame.TryTake(ref endless, out _);
        });
    }

    [Fact]
    public void The_longest_message_fits_and_one_byte_more_does_not()
    {
        byte[] buffer = new byte[100_000];
        int overhead = "92 01".Split(' ').Length + 3;
        Assert.Equal(65536, Frame.Write(new ChangeNameQ(new('a', 65534 - overhead)), buffer));
        Assert.Equal("FF FE 92 01", Wire.Hex(buffer.AsSpan(0, 4)));
        Assert.Throws<InvalidOperationException>(() => Frame.Write(new ChangeNameQ(new('a', 65535 - overhead)), buffer));
    }

    /// <summary>
    /// Frames with changed bytes, cut ends and false lengths, of every message there is: each is read or refused, quickly, without
    /// making room for what a false count promises. While its length is true, the frame behind it is read as if nothing had happened.
    /// </summary>
    [Fact]
    [Trait("soak", "frames")]
    public void Mutated_frames_are_read_or_refused()
    {
        var random = new Random(Soak.Seed);
        var routes = Enumerable.Range(0, 166).Select(i => (Router.GetRouteInfo((uint)i), false))
            .Concat(Enumerable.Range(0, 228).Select(i => (Router.GetRequestInfo((uint)i), true)))
            .Where(r => r.Item1 is not null).ToArray();
        byte[] frame = new byte[MessageConst.StreamBufferSize];
        byte[] behind = Wire.Bytes("00 01 03");
        int read = 0, refused = 0, count = Soak.Count(20_000, 1_000_000);
        for (int i = 0; i < count; i++)
        {
            var (route, request) = routes[i % routes.Length];
            var message = (IPackable)Filled(route!.Factory().GetType(), random);
            int length = Frame.Write(message, frame);
            var body = frame.AsSpan(2, length - 2);
            string whole = i % 16 == 0 ? Wire.Hex(body) : "";
            if (whole != "") Assert.Equal(whole, Wire.Of((IPackable)Decode(body, request)!.Msg));

            for (int changes = random.Next(1, 4); changes > 0; changes--)
                body[random.Next(body.Length)] = random.Next(3) == 0 ? (byte)0xFF : (byte)random.Next(256);
            if (random.Next(3) == 0) body = body[..random.Next(body.Length + 1)];
            bool isLengthTrue = random.Next(8) > 0;
            BinaryPrimitives.WriteUInt16BigEndian(frame, (ushort)(isLengthTrue ? body.Length : random.Next(1 << random.Next(17))));
            behind.CopyTo(frame, 2 + body.Length);
            ReadOnlySpan<byte> received = frame.AsSpan(0, 2 + body.Length + behind.Length);

            long before = GC.GetAllocatedBytesForCurrentThread();
            try
            {
                while (Frame.TryTake(ref received, out var taken))
                {
                    Decode(taken, request);
                    if (isLengthTrue) break;
                }
                if (isLengthTrue) Assert.True(received.SequenceEqual(behind));
                read++;
            }
            catch (InvalidDataException)
            {
                refused++;
            }
            long allocated = GC.GetAllocatedBytesForCurrentThread() - before;
            if (allocated > 20_000 + body.Length * 40)
                Assert.Fail($"{message} of {body.Length} bytes allocated {allocated}: {Wire.Hex(body)}");
        }
        Assert.True(read > count / 10 && refused > count / 10, $"{read} read, {refused} refused");
    }

    static ServerMsgInfo? Decode(ReadOnlySpan<byte> body, bool request) => request ? Router.DecodeRequest(body) : Router.Decode(body);

    /// <summary>An object with something in every field.</summary>
    static object Filled(Type type, Random random)
    {
        if (type == typeof(int)) return random.Next(4) == 0 ? random.Next(int.MinValue, int.MaxValue) : random.Next(200);
        if (type == typeof(long)) return random.NextInt64(20_000_000_000);
        if (type == typeof(bool)) return random.Next(2) == 1;
        if (type == typeof(float)) return random.NextSingle();
        if (type == typeof(string)) return new string('龙', random.Next(20));
        if (type == typeof(byte[])) return new byte[random.Next(20)];
        if (type == typeof(BitArray)) return new BitArray(random.Next(3) * 32, true);
        if (type.IsEnum) return Enum.ToObject(type, random.Next(5));
        if (Nullable.GetUnderlyingType(type) is { } value) return Filled(value, random);
        if (type.IsGenericType)
        {
            var list = (IList)Activator.CreateInstance(type)!;
            for (int i = random.Next(4); i > 0; i--) list.Add(Filled(type.GenericTypeArguments[0], random));
            return list;
        }
        if (type.Namespace!.StartsWith("NetMsg") && type.GetMethod("New") is not null)
        {
            var family = type.Assembly.GetTypes().Where(t => t.IsAssignableTo(type) && t.Namespace == type.Namespace).ToArray();
            type = family[random.Next(family.Length)];
        }
        object made = Activator.CreateInstance(type)!;
        foreach (var field in type.GetFields(BindingFlags.Public | BindingFlags.Instance))
            if (field.DeclaringType!.Namespace!.StartsWith("NetMsg")) field.SetValue(made, Filled(field.FieldType, random));
        return made;
    }
}
