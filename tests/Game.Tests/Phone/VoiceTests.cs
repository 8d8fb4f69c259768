using System.Runtime.InteropServices;
using Kelvarin.Game;
using Kelvarin.Rules;

namespace Kelvarin.Tests;

public sealed class VoiceTests
{
    [Fact]
    public void Samples_survive_the_way_through_16_bits_and_loud_ones_are_clipped()
    {
        short[] shorts = new VoiceRecorder().ToShortArray([0, 1, -1, 2, -2, 0.5f]).ToArray();
        Assert.Equal([0, 32767, -32767, 32767, -32768, 16383], shorts);
        Assert.Equal(16383f / 32767, VoiceRecorder.ToFloatArray(shorts)[5]);
    }

    [Fact]
    public void A_message_is_complete_at_its_empty_piece_and_never_longer_than_allowed()
    {
        var receiver = new VoiceReceiver();
        Assert.Empty(receiver.Add([])!);
        byte[] bytes = MemoryMarshal.AsBytes<short>([short.MaxValue, 0, -short.MaxValue]).ToArray();
        Assert.Null(receiver.Add(bytes.AsSpan(0, 3)));
        Assert.Null(receiver.Add(bytes.AsSpan(3)));
        Assert.Equal([1, 0, -1], receiver.Add([])!);

        for (int i = 0; i < 20; i++) Assert.Null(receiver.Add(new byte[VoiceMessage.PieceSize]));
        Assert.Equal(VoiceMessage.MaxSeconds * VoiceMessage.Frequency, receiver.Add([])!.Length);
    }
}
