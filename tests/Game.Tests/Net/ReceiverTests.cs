using Kelvarin.Game;
using NetMsg.Chat;
using NetMsg.Gate;

namespace Kelvarin.Tests;

public class ReceiverTests
{
    /// <summary>Three messages and an unknown one in pieces of every size, and a frame that fills the buffer to the last byte.</summary>
    [Fact]
    public void Messages_are_put_together_wherever_they_were_cut()
    {
        var longest = new NoticeRoomMsgP(1, new(2, 3, "", 4));
        longest.Info.Content = new('a', 65534 - 8);
        byte[] bytes = [.. Frames.Of(new HeartP(7)), 0, 2, 0xFF, 0x7F, .. Frames.Of(new NoticeNewTrendP()),
            .. Frames.Of(new HeartP(300)), .. Frames.Of(longest)];
        int small = bytes.Length - 65536;
        for (int piece = 1; piece <= small + 1; piece++)
        {
            var received = new List<string>();
            var receiver = new Receiver(m => received.Add($"{m.Msg.GetType().Name} {(m.Msg as HeartP)?.TimeStamp}"));
            for (int at = 0; at < bytes.Length;)
            {
                int count = Math.Min(at < small ? piece : 65536, Math.Min(bytes.Length - at, receiver.Room.Length));
                bytes.AsSpan(at, count).CopyTo(receiver.Room.Span);
                receiver.Take(count);
                at += count;
            }
            Assert.Equal(["HeartP 7", "NoticeNewTrendP ", "HeartP 300", "NoticeRoomMsgP "], received);
        }
    }
}
