using System.Numerics;

namespace Kelvarin.Data;

/// <summary>
/// A member's type as written in the header: one letter for a primitive; "[x" an array, list or set of x; "{xy" a map; "?x" a nullable
/// value; "o&lt;Name&gt;" an object of that type or a derived one; "v&lt;Name&gt;" a struct; "r" a reference.
/// </summary>
sealed record StoredKind(char Code, StoredKind? First = null, StoredKind? Second = null, string TypeName = "")
{
    public const char Object = 'o', Structure = 'v', Reference = 'r', Text = 's', Sequence = '[', Map = '{', Optional = '?';

    static readonly (Type Type, char Code, int Size)[] Plain =
    [
        (typeof(bool), 't', 1), (typeof(sbyte), 'b', 1), (typeof(byte), 'B', 1), (typeof(short), 'h', 2), (typeof(ushort), 'H', 2),
        (typeof(char), 'c', 2), (typeof(int), 'i', 4), (typeof(uint), 'I', 4), (typeof(long), 'l', 8), (typeof(ulong), 'L', 8),
        (typeof(float), 'f', 4), (typeof(double), 'd', 8), (typeof(decimal), 'm', 16),
        (typeof(DateTime), 'T', 8), (typeof(TimeSpan), 'D', 8),
        (typeof(Guid), 'G', 16), (typeof(Vector2), '2', 8), (typeof(Vector3), '3', 12), (typeof(Vector4), '4', 16),
        (typeof(Quaternion), 'q', 16), (typeof(Matrix4x4), 'M', 64), (typeof(Color), 'C', 16), (typeof(Rect), 'R', 16),
    ];

    /// <summary>The size of a primitive in bytes; 0 for variable-length kinds.</summary>
    public int Size { get; } = Array.Find(Plain, p => p.Code == Code).Size;

    /// <summary>Whether the letter alone is enough to read the kind.</summary>
    public static bool IsSimple(char code) => code is Text or Reference || Array.Exists(Plain, p => p.Code == code);

    public static char CodeOf(Type type) =>
        type == typeof(string) ? Text : Array.Find(Plain, p => p.Type == (type.IsEnum ? Enum.GetUnderlyingType(type) : type)).Code;

    /// <summary>For members whose type is a type parameter.</summary>
    public static string Of<T>()
    {
        if (CodeOf(typeof(T)) is not '\0' and var code) return code.ToString();
        if (typeof(IStoredReference).IsAssignableFrom(typeof(T))) return "r";
        return StoredType.TryOf(typeof(T), out var type) ? $"o<{type.Name}>" : "o";
    }

    public static (string Name, StoredKind Kind)[] ParseLayout(string layout)
    {
        var members = new List<(string, StoredKind)>();
        for (int at = 0; at < layout.Length; at++)
        {
            int colon = layout.IndexOf(':', at);
            if (colon < 0) throw new StoredException("damaged data: a member without a kind");
            string name = layout[at..colon];
            at = colon + 1;
            members.Add((name, Parse(layout, ref at, 0)));
            if (at >= layout.Length || layout[at] != ',') throw new StoredException($"damaged data: the kind of \"{name}\" can't be read");
        }
        return [.. members];
    }

    static StoredKind Parse(string text, ref int at, int depth)
    {
        if (at >= text.Length || depth > 16) throw new StoredException("damaged data: a member's kind can't be read");
        char code = text[at++];
        switch (code)
        {
            case Sequence or Optional:
                return new StoredKind(code, Parse(text, ref at, depth + 1));
            case Map:
                var key = Parse(text, ref at, depth + 1);
                return new StoredKind(code, key, Parse(text, ref at, depth + 1));
            case Object or Structure when at < text.Length && text[at] == '<' && text.IndexOf('>', at) is > 0 and var end:
                string name = text[(at + 1)..end];
                at = end + 1;
                return new StoredKind(code, TypeName: name);
            case Object or Reference or Text:
                return new StoredKind(code);
            default:
                var plain = new StoredKind(code);
                return plain.Size > 0 ? plain : throw new StoredException($"damaged data: unknown kind '{code}'");
        }
    }

    /// <summary>
    /// Whether data of this kind can be read into a member of that kind: equal kinds, or objects of a renamed or derived type.
    /// </summary>
    public bool Fits(StoredKind member)
    {
        if (Code != member.Code) return false;
        if (Code is Object or Structure && TypeName != member.TypeName && member.TypeName != "")
            return StoredType.Find(TypeName) is { } mine && StoredType.Find(member.TypeName) is { } wanted
                && mine.Type.IsAssignableTo(wanted.Type);
        return (First is null || First.Fits(member.First!)) && (Second is null || Second.Fits(member.Second!));
    }
}
