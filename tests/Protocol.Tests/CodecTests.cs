using System.Collections;

namespace Kelvarin.Tests;

public class CodecTests
{
    [Fact]
    public void Numbers_take_the_bytes_that_they_should_and_come_back()
    {
        foreach (var (value, bytes) in new (uint, string)[]
                 { (0, "00"), (127, "7F"), (128, "80 01"), (300, "AC 02"), (uint.MaxValue, "FF FF FF FF 0F") })
        {
            Assert.Equal(bytes, Wire.Of((ref s) => s.Write(value)));
            Assert.Equal(bytes, Wire.Of((ref s) => s.Write((ulong)value)));
            Assert.Equal(value, Wire.Read(bytes, (ref s) => { s.Read(out uint v); return v; }));
        }
        foreach (var (value, bytes) in new (ulong, string)[]
                 {
                     (10_000_000_001, "81 C8 AF A0 25"),
                     (ulong.MaxValue, "FF FF FF FF FF FF FF FF FF 01"),
                     (1ul << 35, "80 80 80 80 80 01"),
                 })
        {
            Assert.Equal(bytes, Wire.Of((ref s) => s.Write(value)));
            Assert.Equal(value, Wire.Read(bytes, (ref s) => { s.Read(out ulong v); return v; }));
        }
        foreach (var (value, bytes) in new (int, string)[]
                 { (0, "00"), (-1, "01"), (1, "02"), (-2, "03"), (int.MaxValue, "FE FF FF FF 0F"), (int.MinValue, "FF FF FF FF 0F") })
        {
            Assert.Equal(bytes, Wire.Of((ref s) => s.Write(value)));
            Assert.Equal(value, Wire.Read(bytes, (ref s) => { s.Read(out int v); return v; }));
        }
        foreach (long value in new[] { 0, -1, long.MinValue, long.MaxValue, -10_000_000_001 })
            Assert.Equal(value, Wire.Read(Wire.Of((ref s) => s.Write(value)), (ref s) => { s.Read(out long v); return v; }));
        Assert.Equal("3F C0 00 00", Wire.Of((ref s) => s.Write(1.5f)));
        Assert.Equal(-1.5f, Wire.Read("BF C0 00 00", (ref s) => { s.Read(out float v); return v; }));
        Assert.False(Wire.Read("02", (ref s) => { s.Read(out bool v); return v; }));
    }

    /// <summary>Lengths around the points where the count grows by a byte, in letters of one to four bytes.</summary>
    [Fact]
    public void Texts_come_back_at_every_length()
    {
        Assert.Equal("00", Wire.Of((ref s) => s.Write("")));
        Assert.Equal("03 61 62 63", Wire.Of((ref s) => s.Write("abc")));
        foreach (string letter in new[] { "a", "é", "龙", "🐉" })
            foreach (int length in new[] { 1, 31, 32, 42, 43, 63, 64, 127, 128, 5461, 5462, 10_000 })
            {
                string text = string.Concat(Enumerable.Repeat(letter, length));
                string bytes = Wire.Of((ref s) => s.Write(text));
                Assert.Equal(text, Wire.Read(bytes, (ref s) => { s.Read(out string v); Assert.Equal(0, s.Left); return v; }));
                Assert.StartsWith(Wire.Of((ref s) => s.Write((uint)System.Text.Encoding.UTF8.GetByteCount(text))), bytes);
            }
    }

    [Fact]
    public void Bit_sets_travel_in_whole_words()
    {
        var five = Wire.Read("01 05", (ref s) => { s.Read(out BitArray v); return v; });
        Assert.Equal(32, five.Length);
        Assert.Equal([0, 2], Enumerable.Range(0, 32).Where(i => five[i]));
        var long33 = new BitArray(33) { [32] = true, [31] = true };
        Assert.Equal("02 80 80 80 80 08 01", Wire.Of((ref s) => s.Write(long33)));
    }

    [Fact]
    public void Long_texts_are_packed_and_short_ones_are_not()
    {
        Assert.Equal("00 02 68 69", Wire.Of((ref s) => s.WriteCompressible("hi")));
        string text = string.Concat(Enumerable.Repeat("同一句话。", 300));
        string packed = Wire.Of((ref s) => s.WriteCompressible(text));
        Assert.StartsWith("01 ", packed);
        Assert.InRange(packed.Length / 3, 10, 200);
        Assert.Equal(text, Wire.Read(packed, (ref s) => { s.ReadCompressible(out string v); return v; }));
    }

    /// <summary>A voice goes out as the used part of a buffer and comes back as one of exactly that size.</summary>
    [Fact]
    public void Buffers_send_their_used_part()
    {
        var buffer = new NetMsgBuffer { Data = [9, 1, 2, 3, 9], Offset = 1, Used = 3 };
        string bytes = Wire.Of((ref s) => s.Write(buffer));
        Assert.Equal("03 01 02 03", bytes);
        var read = Wire.Read(bytes, (ref s) => { s.Read(out NetMsgBuffer v); return v; });
        Assert.Equal([1, 2, 3], read.Data);
        Assert.Equal((0, 3), (read.Offset, read.Used));
    }

    [Theory]
    [InlineData("80")] // inside a number
    [InlineData("FF FF FF FF FF FF FF FF FF FF 01")] // a number without an end
    [InlineData("05 61 62")] // a text longer than the rest
    [InlineData("FF FF FF FF 0F 61")] // a count that is negative as an int
    public void Malformed_bytes_are_refused(string bytes)
    {
        Assert.Throws<InvalidDataException>(() => Wire.Read(bytes, (ref s) => { s.Read(out string v); return v; }));
        Assert.Throws<InvalidDataException>(() => Wire.Read(bytes, (ref s) => { s.Read(out List<string> v); return v; }));
        Assert.Throws<InvalidDataException>(() => Wire.Read("01 " + bytes, (ref s) => { s.ReadCompressible(out string v); return v; }));
    }

    [Fact]
    public void A_packed_text_that_was_cut_short_is_refused()
    {
        byte[] whole = Wire.Bytes(Wire.Of((ref s) => s.WriteCompressible(string.Concat(Enumerable.Repeat("同一句话。", 300)))))[2..];
        for (int length = 0; length < whole.Length; length++)
        {
            string cut = "01 " + Wire.Of((ref s) => s.Write(whole[..length]));
            Assert.Throws<InvalidDataException>(() => Wire.Read(cut, (ref s) => { s.ReadCompressible(out string v); return v; }));
        }
    }

    /// <summary>60 KB of gzip can stand for 60 MB, in one field or in many.</summary>
    [Fact]
    public void Packed_fields_may_not_unfold_without_end()
    {
        string bomb = Wire.Of((ref s) => s.WriteCompressible(new byte[20_000_000]));
        Assert.Throws<InvalidDataException>(() => Wire.Read(bomb, (ref s) => { s.ReadCompressible(out byte[] v); return v; }));
        var mail = new NetMsg.Mail.MailInfo { Content = new('a', 900_000) };
        byte[] mails = Wire.Bytes(Wire.Of(new NetMsg.Mail.GetMailP([.. Enumerable.Repeat(mail, 10)])));
        Assert.Throws<InvalidDataException>(() => NetMsg.Router.Decode(mails));
    }

    [Fact]
    public void Scalars_allocate_nothing()
    {
        byte[] buffer = new byte[64];
        Assert.Equal(0, Allocated.By(() =>
        {
            var to = new PackStream(buffer);
            to.Write(300u);
            to.Write(10_000_000_001ul);
            to.Write(-5);
            to.Write(-5L);
            to.Write(true);
            to.Write(1.5f);
            var from = new UnPackStream(to.Written);
            from.Read(out uint _);
            from.Read(out ulong _);
            from.Read(out int _);
            from.Read(out long _);
            from.Read(out bool _);
            from.Read(out float f);
            Assert.True(f == 1.5f);
        }));
    }
}
