namespace Kelvarin.Data;

/// <summary>How a reference is stored: the number of an object beside the value, or the name of something kept elsewhere.</summary>
public readonly record struct StoredLink(int Id, string? Name = null)
{
    public StoredLink(string name) : this(0, name) { }
}

/// <summary>The object that a stored link means. It must be of the wanted type; null clears the member.</summary>
public delegate object? StoredResolver(StoredLink link, Type wanted);

/// <summary>The link under which a reference is stored.</summary>
public delegate StoredLink StoredLinker(IStoredReference target);
