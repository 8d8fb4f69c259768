namespace Kelvarin.Data;

/// <summary>A stored reference: the id of an object in the same data, or the name of an external one.</summary>
public readonly record struct StoredLink(int Id, string? Name = null)
{
    public StoredLink(string name) : this(0, name) { }
}

/// <summary>Resolves a stored link. The result must have the wanted type; null clears the member.</summary>
public delegate object? StoredResolver(StoredLink link, Type wanted);

/// <summary>Returns the link under which a reference is stored.</summary>
public delegate StoredLink StoredLinker(IStoredReference target);
