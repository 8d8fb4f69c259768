namespace Script.AssetManagers;

/// <summary>The row of one asset.</summary>
public partial class ResourceMeta
{
    /// <summary>Unix seconds.</summary>
    [Stored] public long UpdateTime;
    [Stored] public bool IsCompress;
    /// <summary>Bytes when unpacked.</summary>
    [Stored] public int Size;
}

/// <summary>One asset as it was read. Disposing it frees nothing.</summary>
public sealed class ResourceItem(string name, byte[] content) : IDisposable
{
    public string Name => name;
    public byte[] Content => content;
    public void Dispose() { }
}
