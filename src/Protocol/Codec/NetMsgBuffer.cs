namespace NetWorkMsg;

/// <summary>A slice of an array that is sent as length-prefixed bytes. The creator owns the array.</summary>
public sealed class NetMsgBuffer
{
    public byte[] Data = [];
    public int Offset;
    public int Used;

    /// <summary>Clears the content and keeps the storage.</summary>
    public void Clear() => Offset = Used = 0;
}
