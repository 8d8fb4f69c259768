using NetWorkMsg;

namespace Kelvarin.Tests;

static class Frames
{
    public static byte[] Of(IPackable message)
    {
        byte[] buffer = new byte[MessageConst.StreamBufferSize];
        return buffer[..Frame.Write(message, buffer)];
    }
}
