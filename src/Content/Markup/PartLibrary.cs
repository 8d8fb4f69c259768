/*
 * Loads the part files and keeps each part under its name for PartExpander. Files are read and
 * parsed in parallel, then registered one after another in file order, so the first of two parts
 * with the same name is kept and the second reported.
 */
using Kelvarin.Data;

namespace Kelvarin.Content;

/// <summary>A reusable piece with parameters, from "content/parts".</summary>
sealed class Part : PartDefinition
{
    public Part(Element source) : base(source)
    {
        // Contents has no <set> elements, so those may stand beside the one object.
        Body = Contents is [{ IsComponent: false } body]
            ? body
            : throw new ContentException(source.Location, $"<{Name}> must hold one object; put its contents into <object>");
        Slots = [.. SlotsIn(Body)];
    }

    public Element Body { get; }

    /// <summary>The slot names; null is the unnamed slot.</summary>
    public HashSet<string?> Slots { get; }

    /// <summary>
    /// Searches the whole body, including contents passed to other parts and the children of slots.
    /// </summary>
    static IEnumerable<string?> SlotsIn(Element at) => at.Children.SelectMany(SlotsIn).Concat(at.Name == "slot" ? [at["name"]] : []);
}

/// <summary>All parts by name.</summary>
sealed class PartLibrary
{
    readonly Dictionary<string, Part> _parts = [];

    public PartLibrary(ContentFolder content, Problems problems)
    {
        // Nothing is read until the loop below enumerates this. Problems is then used from several
        // threads.
        var roots = content.Files("parts", "*.xml")
            .AsParallel()
            .AsOrdered()
            .Select(file => problems.Try(() => Element.Read(file, content.ReadText(file))))
            .OfType<Element>();
        foreach (var root in roots)
        {
            // An invalid part ends the reading of its own file, but the other files still load.
            problems.Try(() =>
            {
                foreach (var source in root.Name == "parts" ? root.Children : [root])
                {
                    var part = new Part(source);
                    if (!_parts.TryAdd(part.Name, part))
                        problems.Add(part.Location, $"<{part.Name}> is also in {_parts[part.Name].Location}: rename one of them");
                }
            });
        }
    }

    public Part Find(string name, SourceLocation place) => _parts.TryGetValue(name, out var part)
        ? part
        : throw new ContentException(
            place, $"there is no part <{name}>.{Spelling.Suggest(name, _parts.Keys.Append("object").Append("node"))}");
}
