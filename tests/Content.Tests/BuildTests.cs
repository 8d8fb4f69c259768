using Kelvarin.Data;
using Script.AssetManagers;

namespace Kelvarin.Content.Tests;

/// <summary>Builds share the process's data folder, so these stand in one class.</summary>
public sealed class BuildTests : IDisposable
{
    readonly string _folder = Directory.CreateTempSubdirectory("build").FullName, _before = DataFolder.Root;

    public void Dispose()
    {
        DataFolder.Root = _before;
        Directory.Delete(_folder, true);
    }

    [Fact]
    public void Only_good_content_replaces_the_archive_and_only_what_changed_is_new()
    {
        Write("texts/a.txt", "eins");
        Write("texts/b.txt", "zwei");
        Assert.True(Run());
        long first = Installed();

        Assert.True(Run());
        Assert.Equal(first, Installed());

        Write("texts/b.txt", "drei");
        Write("templates/Bad.xml", "<template name=\"Bad\"><nothing/></template>");
        Assert.False(Run());
        Assert.Equal(first, Installed());

        File.Delete(Path.Combine(_folder, "content", "templates", "Bad.xml"));
        File.Delete(Path.Combine(_folder, "content", "texts", "a.txt"));
        Assert.True(Run());
        long second = Installed();
        Assert.True(second > first);

        System.IO.Compression.ZipFile.ExtractToDirectory(Path.Combine(_folder, "out", "assets"), Path.Combine(_folder, "player", "Assets"));
        DataFolder.Root = Path.Combine(_folder, "player");
        AssetManager.InitDatabase();
        Assert.Equal("drei"u8, AssetManager.LoadResource("txt.b").Content);
        Assert.Equal((0, second), (AssetManager.GetResourceUpdateTime("txt.a"), AssetManager.GetResourceUpdateTime("txt.b")));
        AssetManager.CloseDatabase();
        Assert.Equal(Kelvarin.Engine.LogType.Log, LoginConfig.Load().LogLevel);
    }

    [Fact]
    public void A_template_is_looked_at_again_when_its_animator_changes()
    {
        const string swing = """<animator><clip name="swing"><move path="" Transform.Scale="0:1 1:2"/></clip></animator>""";
        Write("templates/Door.xml", """<template name="Door"><Animator Controller="swing"/></template>""");
        Write("animators/swing.xml", swing);
        Assert.True(Run());
        Write("animators/swing.xml", swing.Replace("path=\"\"", "path=\"wing\""));
        Assert.False(Run());
    }

    void Write(string file, string text)
    {
        string path = Path.Combine(_folder, "content", file);
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        File.WriteAllText(path, text);
    }

    bool Run() => new Build(new Workspace(new ContentFolder(Path.Combine(_folder, "content"))), Path.Combine(_folder, "work"), Path.Combine(_folder, "out")).Run();

    long Installed()
    {
        AssetsDescription.BuiltInPath = Path.Combine(_folder, "out");
        return AssetsDescription.LoadFromResource().LastUpdateTime;
    }
}
