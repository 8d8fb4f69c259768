using System.Xml;
using System.Xml.Linq;
using Kelvarin.Content;

namespace Kelvarin.Docs.Tests;

/// <summary>Runs a page's XML samples through the content compiler, in a temporary copy of the game's content.</summary>
public sealed class XmlSamples : IDisposable
{
    readonly string _copy = Directory.CreateTempSubdirectory("samples").FullName;

    /// <summary>For each root element, the folder of such files. Only kinds that the game's content may lack are listed.</summary>
    readonly Dictionary<string, string> _folders = new() { ["materials"] = "materials" };

    public XmlSamples()
    {
        string content = Path.Combine(Page.Root, "content");
        foreach (string path in Directory.EnumerateFiles(content, "*", SearchOption.AllDirectories))
        {
            string file = Path.GetRelativePath(content, path).Replace('\\', '/');
            Directory.CreateDirectory(Path.GetDirectoryName(Path.Combine(_copy, file))!);
            File.Copy(path, Path.Combine(_copy, file));
            if (Path.GetExtension(file) != ".xml") continue;
            using var reader = XmlReader.Create(path);
            reader.MoveToContent();
            _folders.TryAdd(reader.Name, file.Split('/')[0]);
        }
    }

    public void Dispose() => Directory.Delete(_copy, true);

    /// <summary>Returns the problems that the content compiler finds.</summary>
    internal IEnumerable<string> Compile(Page page)
    {
        var files = page.Samples("xml").SelectMany(ToFiles).ToList();
        if (files.Count == 0) return [];
        foreach (var (file, root, _) in files) root.Save(Path.Combine(_copy, file));
        try
        {
            var workspace = new Workspace(new ContentFolder(_copy));
            foreach (var asset in workspace.Assets.All.Where(asset => files.Any(sample => sample.File == asset.Location.File)))
            {
                // Encoding a film takes seconds; computing its cache key already reads it and resolves its pictures.
                if (asset.Location.File.StartsWith("films/", StringComparison.Ordinal))
                    workspace.Problems.Try(asset.Location, () => _ = asset.CacheKey);
                else workspace.Problems.Try(asset.Location, () => asset.Compile());
            }
            return [.. workspace.Problems.All.Select(problem => $"{Describe(problem.Location)}: {problem.Message}")];
        }
        finally
        {
            foreach (var sample in files) File.Delete(Path.Combine(_copy, sample.File));
        }

        string Describe(SourceLocation location) =>
            files.Find(sample => sample.File == location.File) is { Line: > 0 } sample ? $"{page.File}({sample.Line})" : $"{location}";
    }

    /// <summary>
    /// Each complete file of a sample goes to its folder; parts are wrapped in a parts file, anything else in a template.
    /// </summary>
    IEnumerable<(string File, XElement Root, int Line)> ToFiles(Sample sample)
    {
        var elements = XElement.Parse($"<sample>{sample.Code}</sample>").Elements().ToLookup(element => element.Name.LocalName switch
        {
            var name when _folders.ContainsKey(name) => "",
            "part" => "parts",
            _ => "template",
        });
        var roots = elements[""].Concat(elements.Where(group => group.Key != "").Select(group => new XElement(group.Key, group)));
        foreach (var (i, root) in roots.Index())
        {
            string name = (string?)root.Attribute("name") ?? $"sample{sample.Line}_{i}";
            if (root.Name == "template") root.SetAttributeValue("name", name);
            string folder = $"{_folders[root.Name.LocalName]}/samples";
            Directory.CreateDirectory(Path.Combine(_copy, folder));
            yield return ($"{folder}/{name}.xml", root, sample.Line);
        }
    }
}
