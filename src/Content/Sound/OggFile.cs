using OggVorbisEncoder;

namespace Kelvarin.Content;

static class OggFile
{
    /// <summary>Some 60 kilobits a second for quiet music.</summary>
    const float Quality = 0.05f;

    const int Piece = 1024;

    /// <summary>Decoders drop this many frames at the start: half of the longest block.</summary>
    const int Lost = 1024;

    /// <summary>Ogg Vorbis with a channel for each side. The same samples give the same bytes.</summary>
    public static byte[] Write(float[][] sides, bool isLoop)
    {
        sides = [.. sides.Select(side => (float[])[.. isLoop && side.Length > Lost ? side.AsSpan(^Lost..) : new float[Lost], .. side])];
        var info = VorbisInfo.InitVariableBitRate(sides.Length, ScoreRenderer.Rate, Quality);
        var stream = new OggStream(1);
        using var file = new MemoryStream();
        stream.PacketIn(HeaderPacketBuilder.BuildInfoPacket(info));
        stream.PacketIn(HeaderPacketBuilder.BuildCommentsPacket(new Comments()));
        stream.PacketIn(HeaderPacketBuilder.BuildBooksPacket(info));
        Flush(force: true);

        var state = ProcessingState.Create(info);
        for (int at = 0; at < sides[0].Length; at += Piece)
        {
            state.WriteData(sides, Math.Min(Piece, sides[0].Length - at), at);
            Encode();
        }
        state.WriteEndOfStream();
        Encode();
        Flush(force: true);
        return file.ToArray();

        void Encode()
        {
            while (!stream.Finished && state.PacketOut(out var packet))
            {
                stream.PacketIn(packet);
                Flush(force: false);
            }
        }

        void Flush(bool force)
        {
            while (stream.PageOut(out var page, force))
            {
                file.Write(page.Header);
                file.Write(page.Body);
            }
        }
    }
}
