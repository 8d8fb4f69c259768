using System.Security.Cryptography;
using System.Text;
using Kelvarin.Data;
using Kelvarin.Game;

namespace Kelvarin.Content;

/// <summary>One node of a source file, with its speaker's attributes filled in.</summary>
/// <param name="Name">Its <c>id</c> attribute: a name, a number or <c>null</c>.</param>
/// <param name="Voice">Who speaks it; <c>null</c> when it has no voice clip.</param>
sealed record NodeSource(StoredType Type, Element Element, string? Name, string? Voice)
{
    public int Id { get; set; }
    public string Text => Element.Text;
    public SourceLocation Location => Element.Location;

    /// <summary>Whether the author fixed its id, so that tables and other graphs can point at it.</summary>
    public bool IsNumbered => Name is [not NodeIds.InsertedMark, ..] && int.TryParse(Name, out _);

    /// <summary>Names the voice clip by speaker and text, so that equal lines in all graphs share one clip.</summary>
    public string ClipName =>
        SpokenLine.Prefix + Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes($"{Voice}|{Text}")), 0, 6);
}

/// <summary>A parsed dialogue file: its family and its nodes with their ids. docs/dialogues.md describes the format.</summary>
sealed class DialogueSource
{
    const string Speaker = "speaker", Voice = "voice", Id = "id", SpeakerMark = ": ";

    readonly Dictionary<string, Element> _speakers = [];
    readonly string? _voice;

    /// <exception cref="ContentException">The file can't be parsed.</exception>
    public DialogueSource(string file, string text)
    {
        var root = Element.ReadWithLines(file, text);
        Family = DialogueFamilies.Of(root);
        root.AllowOnly(Voice);
        _voice = root[Voice];
        foreach (var element in root.Children)
        {
            if (element.Name == Speaker) AddSpeaker(element);
            else if (element.Name == Element.TextLine) AddLine(element);
            else AddNode(element);
        }
        if (Nodes.Count == 0) throw new ContentException(root.Location, "this graph is empty: put its lines and nodes inside");
        NodeIds.Assign(Nodes);
    }

    public DialogueFamily Family { get; }
    public List<NodeSource> Nodes { get; } = [];

    void AddSpeaker(Element speaker)
    {
        string name = speaker["name"] ?? throw new ContentException(speaker.Location, "a speaker needs a name");
        if (!_speakers.TryAdd(name, speaker))
            throw new ContentException(speaker.Location, $"there are two speakers \"{name}\": rename one");
    }

    void AddLine(Element line)
    {
        var first = line with { Name = Family.LineNodes[0].Name };
        if (line.Text.Split(SpeakerMark, 2) is [var speaker, var words])
            first = first with
            {
                Text = words.Trim(),
                Attributes = new Dictionary<string, SourceValue> { [Speaker] = new(speaker, line.Location) },
            };
        AddNode(first);
        foreach (var type in Family.LineNodes.Skip(1)) AddNode(line with { Name = type.Name, Text = "" });
    }

    void AddNode(Element element)
    {
        var type = DialogueFamilies.NodeType(Family, element);
        var attributes = element.Attributes.ToDictionary();
        if (attributes.Remove(Speaker, out var speaker))
            foreach (var (name, given) in SpeakerAttributes(speaker)) attributes.TryAdd(name, given);
        attributes.Remove(Id);
        string? voice = attributes.Remove(Voice, out var own) ? own.Text : _voice;

        bool isSpoken = element.Text != ""
            && Family.IsSpoken(type.Type, attributes.ToDictionary(pair => pair.Key, pair => pair.Value.Text));
        if (isSpoken && voice is null)
            throw new ContentException(
                element.Location, $"this line is spoken: say by whom, with voice=\"…\" here or on <{Family.Element}>");
        Nodes.Add(new(type, element with { Attributes = attributes }, element[Id], isSpoken ? voice : null));
    }

    IEnumerable<KeyValuePair<string, SourceValue>> SpeakerAttributes(SourceValue name)
    {
        if (_speakers.TryGetValue(name.Text, out var speaker)) return speaker.Attributes.Where(pair => pair.Key != "name");
        string hint = Spelling.Suggest(name.Text, _speakers.Keys);
        throw new ContentException(name.Location, $"there is no speaker \"{name.Text}\": declare it above with <speaker>.{hint}");
    }
}
