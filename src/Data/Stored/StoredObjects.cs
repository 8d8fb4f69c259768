namespace Kelvarin.Data;

/// <summary>
/// A group of objects that refer to each other, such as a template's components, stored after a head value that describes their structure.
/// The reader first reports the types, so that all objects can be created, and then fills them one at a time; the caller may pause in
/// between.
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

    /// <summary>Serializes a single reference object, such as an animator controller.</summary>
    public static byte[] Write(IStoredReference single, StoredLinker link) => Write(null, [single], link);

    public static T Read<T>(ReadOnlyMemory<byte> data, StoredResolver? resolve = null) where T : IStoredReference
    {
        var stored = new StoredObjects(data, resolve);
        if (stored.Count != 1 || stored.TypeOf(0).Type != typeof(T))
            throw new StoredException($"the data is not a single {typeof(T).Name}");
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
