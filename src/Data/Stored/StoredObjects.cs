namespace Kelvarin.Data;

/// <summary>
/// Live objects stored together, such as the components of a template, after a value that describes how they belong together. The
/// reader first tells the types, so that all objects can be made, and then fills them one after the other: references then find their
/// objects, and the caller may pause between two.
/// </summary>
public sealed class StoredObjects
{
    readonly StoredReader _reader;
    readonly StoredFileType[] _types;
    int _next;

    public StoredObjects(ReadOnlyMemory<byte> data, StoredResolver? resolve = null)
    {
        _reader = new StoredReader(data, StoredReader.ObjectsForm, resolve);
        Head = _reader.Object<object>();
        _types = _reader.ObjectTypes();
    }

    /// <summary>The value that was stored with the objects.</summary>
    public object? Head { get; }

    public int Count => _types.Length;

    public StoredType TypeOf(int index) => _types[index].Known;

    /// <summary>
    /// Sets the stored members of the next object, in the order of <see cref="TypeOf"/>; the target must be of that type.
    /// </summary>
    public void FillNext(object target)
    {
        var type = _types[_next++];
        if (target.GetType() != type.Known.Type)
            throw new ArgumentException($"object {_next} is a {type.Name}, not a {target.GetType().Name}");
        _reader.Members(type, (IStored)target);
    }

    /// <summary>One object that others point to, such as an animator controller, by itself.</summary>
    public static byte[] Write(IStoredReference single, StoredLinker link) => Write(null, [single], link);

    public static T Read<T>(ReadOnlyMemory<byte> data, StoredResolver? resolve = null) where T : IStoredReference
    {
        var stored = new StoredObjects(data, resolve);
        if (stored.Count != 1 || stored.TypeOf(0).Type != typeof(T)) throw new StoredException($"this is no single {typeof(T).Name}");
        var single = (T)stored.TypeOf(0).Create();
        stored.FillNext(single);
        return single;
    }

    public static byte[] Write(object? head, IReadOnlyCollection<IStoredReference> objects, StoredLinker link)
    {
        var writer = new StoredWriter(link);
        writer.Object(head);
        writer.Count(objects.Count + 1);
        foreach (var target in objects)
        {
            var type = StoredType.Of(target);
            writer.TypeTag(type.Name, type.Layout);
        }
        foreach (var target in objects) ((IStored)target).Write(writer);
        return writer.ToArray(StoredReader.ObjectsForm);
    }
}
