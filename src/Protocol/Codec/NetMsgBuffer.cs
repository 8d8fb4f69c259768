namespace NetWorkMsg;

/// <summary>The part of an array that is sent as counted bytes; the array belongs to whoever made the buffer.</summary>
public sealed class NetMsgBuffer
{
    public byte[] Data = [];
    public int Offset;
    public int Used;

    /// <summary>Forgets the content and keeps the storage.</summary>
    public void Clear() => Offset = Used = 0;
}
