namespace Script.AssetManagers;

/// <summary>The metadata row of one asset.</summary>
public partial class ResourceMeta
{
    /// <summary>Unix seconds.</summary>
    [Stored] public long UpdateTime;
    [Stored] public bool IsCompress;
    /// <summary>The uncompressed size in bytes.</summary>
    [Stored] public int Size;
}

/// <summary>The bytes of one asset. Disposing it does nothing.</summary>
public sealed class ResourceItem(string name, byte[] content) : IDisposable
{
    public string Name => name;
    public byte[] Content => content;
    public void Dispose() { }
}
