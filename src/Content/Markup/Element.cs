using System.Xml;
using System.Xml.Linq;

namespace Kelvarin.Content;

/// <summary>A source text with its location.</summary>
readonly record struct SourceValue(string Text, SourceLocation Location);

/// <summary>An element as it stands in a source file, or with all its {parameters} filled in.</summary>
sealed record Element(
    string Name,
    SourceLocation Location,
    IReadOnlyDictionary<string, SourceValue> Attributes,
    IReadOnlyList<Element> Children,
    string Text)
{
    /// <summary>The name of the children that <see cref="ReadWithLines"/> makes from lines of text.</summary>
    public const string TextLine = "#line";

    public string? this[string attribute] => Attributes.TryGetValue(attribute, out var given) ? given.Text : null;

    /// <summary>Components and members begin with a capital or "_", objects and parts with a small letter.</summary>
    public static bool IsCode(string name) => name[0] == '_' || char.IsAsciiLetterUpper(name[0]);

    public bool IsComponent => IsCode(Name);

    /// <summary>All values in it and below it.</summary>
    public IEnumerable<string> Texts() => Attributes.Values.Select(given => given.Text).Concat(Children.SelectMany(child => child.Texts()));

    /// <exception cref="ContentException">It has another attribute than these.</exception>
    public void AllowOnly(params string[] attributes)
    {
        foreach (var (attribute, given) in Attributes)
            if (!attributes.Contains(attribute))
                throw new ContentException(given.Location, $"<{Name}> has no \"{attribute}\": it takes {string.Join(", ", attributes)}");
    }

    /// <exception cref="ContentException">The file is no XML; the message says where.</exception>
    public static Element Read(string file, string text) => Read(Parse(file, text), file);

    /// <summary>Like <see cref="Read(string, string)"/>, but each line of text directly inside the root becomes a child too.</summary>
    public static Element ReadWithLines(string file, string text)
    {
        var root = Parse(file, text);
        var children = root.Nodes().SelectMany(node => node switch
        {
            XElement element => [Read(element, file)],
            XText lines => ReadLines(lines, file),
            _ => [],
        });
        return Read(root, file) with { Children = [.. children], Text = "" };
    }

    static IEnumerable<Element> ReadLines(XText text, string file) =>
        from line in text.Value.Split('\n', StringSplitOptions.TrimEntries).Index()
        where line.Item != ""
        let place = new SourceLocation(file, ((IXmlLineInfo)text).LineNumber + line.Index)
        select new Element(TextLine, place, new Dictionary<string, SourceValue>(), [], line.Item);

    static XElement Parse(string file, string text)
    {
        try
        {
            return XDocument.Parse(text, LoadOptions.SetLineInfo).Root!;
        }
        catch (XmlException e)
        {
            throw new ContentException(new(file, e.LineNumber), $"invalid XML: {e.Message}");
        }
    }

    /// <summary>An element that the compiler writes itself; mistakes in it are reported at the given location.</summary>
    public static Element Create(
        string name, SourceLocation location, IReadOnlyList<Element> children, params (string Name, FormattableString Value)[] attributes)
    {
        var values = attributes.ToDictionary(
            given => given.Name, given => new SourceValue(FormattableString.Invariant(given.Value), location));
        return new(name, location, values, children, "");
    }

    static Element Read(XElement from, string file)
    {
        var attributes = new Dictionary<string, SourceValue>();
        foreach (var attribute in from.Attributes())
            attributes[attribute.Name.LocalName] = new(attribute.Value, new(file, ((IXmlLineInfo)attribute).LineNumber));
        string text = string.Concat(from.Nodes().OfType<XText>().Select(t => t.Value)).Trim();
        return new(from.Name.LocalName, new(file, ((IXmlLineInfo)from).LineNumber), attributes,
            [.. from.Elements().Select(e => Read(e, file))], text);
    }
}
