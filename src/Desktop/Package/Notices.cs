using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using System.Text;
using System.Xml.Linq;
using Microsoft.Build.Framework;
using Microsoft.Build.Utilities;

/// <summary>
/// An MSBuild task, compiled by Package.targets: writes the licences of all NuGet packages that some files come from, with the notices
/// that the packages bring along.
/// </summary>
public class WriteNotices : Task
{
    /// <summary>Packages that only link to their licence, and its name.</summary>
    static readonly Dictionary<string, string> _linked = new Dictionary<string, string> { ["K4os.Compression.LZ4"] = "MIT" };

    [Required] public ITaskItem[] Files { get; set; }

    /// <summary>Holds the text of each licence that packages only name, as "MIT.txt".</summary>
    [Required] public string Licenses { get; set; }

    [Required] public string Target { get; set; }

    public override bool Execute()
    {
        var text = new StringBuilder("Kelvarin uses the libraries below. Their licences apply to them, not to the game.\n");
        var named = new SortedSet<string>(StringComparer.Ordinal);
        var printed = new HashSet<string>();
        var folders = Files.Select(file => PackageOf(file.GetMetadata("FullPath"))).Where(folder => folder != null);
        foreach (string folder in folders.Distinct().OrderBy(folder => folder, StringComparer.Ordinal))
        {
            var package = XDocument.Load(Directory.GetFiles(folder, "*.nuspec")[0]).Root.Elements().First().Elements()
                .GroupBy(element => element.Name.LocalName).ToDictionary(group => group.Key, group => group.First());
            string Read(string name) => package.TryGetValue(name, out var element) ? element.Value.Trim() : "";

            Title(text, $"{Read("id")} {Read("version")}");
            foreach (string line in new[] { "authors", "copyright", "projectUrl" }.Select(Read).Where(line => line != ""))
                text.Append($"{line}\n");
            package.TryGetValue("license", out var license);
            string expression = (string)license?.Attribute("type") == "expression" ? license.Value : null;
            if (expression != null || _linked.TryGetValue(Read("id"), out expression))
            {
                text.Append($"Licence: {expression}\n");
                named.Add(expression);
            }

            var notices = Directory.GetFiles(folder).Where(IsNotice).OrderBy(file => file, StringComparer.Ordinal).ToList();
            if (expression == null && notices.Count == 0)
                Log.LogError($"{Read("id")} brings no licence. Add the name of the one at {Read("licenseUrl")} to {nameof(_linked)}");
            foreach (string file in notices)
            {
                string notice = File.ReadAllText(file).Replace("\r", "").Trim();
                text.Append(printed.Add(notice) ? $"\n{notice}\n" : $"{Path.GetFileName(file)}: the same text as above\n");
            }
        }
        foreach (string license in named)
        {
            string file = Path.Combine(Licenses, license + ".txt");
            if (!File.Exists(file)) Log.LogError($"A library has the licence {license}, whose text is missing: {file}");
            else
            {
                Title(text, license);
                text.Append(File.ReadAllText(file));
            }
        }
        File.WriteAllText(Target, text.ToString());
        return !Log.HasLoggedErrors;
    }

    static bool IsNotice(string file)
    {
        string name = Path.GetFileName(file).ToLowerInvariant();
        return name.Contains("license") || name.Contains("notice");
    }

    static void Title(StringBuilder text, string title) => text.Append($"\n{new string('=', 78)}\n{title}\n\n");

    /// <summary>Returns the folder of the file's package, or null for a file of the game itself.</summary>
    static string PackageOf(string file)
    {
        string folder = Path.GetDirectoryName(file);
        while (folder != null && Directory.GetFiles(folder, "*.nuspec").Length == 0) folder = Path.GetDirectoryName(folder);
        return folder;
    }
}
