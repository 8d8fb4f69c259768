/*
 * Checks whole builds from the outside. Each test writes sources into its own temporary folder
 * with Write, builds them with Run and compares the update time that Installed reads before and
 * after. An unchanged time means that the installed archive was left alone, a greater one that
 * something new was shipped. Some tests also unpack the archive as a player would and read
 * resources from it, for which DataFolder.Root has to point into the test's folder until Dispose
 * puts it back.
 */
using Kelvarin.Data;
using Script.AssetManagers;

namespace Kelvarin.Content.Tests;

partial class Careless : Engine.Component, Engine.IContentValidator
{
    /// <summary>
    /// Throws instead of returning mistakes, so a template that uses this component shows that a
    /// crashing validator makes Run return false and doesn't bring down the build.
    /// </summary>
    public IEnumerable<string> Validate() => throw new InvalidOperationException("nobody thought of this");
}

/// <summary>Builds share the process's data folder, so these stand in one class.</summary>
public sealed class BuildTests : IDisposable
{
    /// <summary>
    /// The old root is taken when the instance is created, before a test can change it. xUnit
    /// creates an instance per test, so no folder is shared.
    /// </summary>
    readonly string _folder = Directory.CreateTempSubdirectory("build").FullName, _before = DataFolder.Root;

    public void Dispose()
    {
        // The root is static. Left as it was, it would point later tests to a folder that the next
        // line deletes.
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

        // Building again without an edit must keep the time, or players would be told of an update
        // that holds nothing.
        Assert.True(Run());
        Assert.Equal(first, Installed());

        // A good edit goes in together with a bad template. The refused build must ship neither,
        // and the good edit must not be forgotten: "drei" is expected after the next successful
        // build.
        Write("texts/b.txt", "drei");
        Write("templates/Bad.xml", "<template name=\"Bad\"><nothing/></template>");
        Assert.False(Run());
        Assert.Equal(first, Installed());

        File.Delete(Path.Combine(_folder, "content", "templates", "Bad.xml"));
        File.Delete(Path.Combine(_folder, "content", "texts", "a.txt"));
        Assert.True(Run());
        long second = Installed();
        Assert.True(second > first);

        // The archive is a plain zip called assets. Unpacked under player/Assets, it is what the
        // database opens once the root points to player.
        System.IO.Compression.ZipFile.ExtractToDirectory(Path.Combine(_folder, "out", "assets"), Path.Combine(_folder, "player", "Assets"));
        DataFolder.Root = Path.Combine(_folder, "player");
        AssetManager.InitDatabase();
        Assert.Equal("drei"u8, AssetManager.LoadResource("txt.b").Content);
        // The deleted text has the time 0, while the edited one carries the time of the whole
        // archive. This ties the times of single resources to the one that Installed compares.
        Assert.Equal((0, second), (AssetManager.GetResourceUpdateTime("txt.a"), AssetManager.GetResourceUpdateTime("txt.b")));
        AssetManager.CloseDatabase();
        // The test wrote no LoginConfig.json, so this is the level that a player gets without one.
        Assert.Equal(Kelvarin.Data.LogType.Log, LoginConfig.Load().LogLevel);
    }

    [Fact]
    public void Plain_files_count_as_changes_and_files_that_nothing_reads_as_mistakes()
    {
        Write("original/terms.html", "eins");
        // An editor's swap file starts with a dot and is no valid XML, yet the build has to
        // succeed with it lying among the templates.
        Write("templates/.Door.xml.swp", "");
        Assert.True(Run());
        long first = Installed();
        Write("original/terms.html", "zwei");
        Assert.True(Run());
        Assert.True(Installed() > first);

        // One file lies in a folder with a misspelt name, the other has a misspelt key. Each is
        // deleted after its turn, so that the second build can't fail because of the first file.
        foreach (var (file, text) in new[]
        {
            ("template/Door.xml", "<template name=\"Door\"/>"),
            ("original/LoginConfig.json", "{\"LogLevl\": 3}"),
        })
        {
            Write(file, text);
            Assert.False(Run());
            File.Delete(Path.Combine(_folder, "content", file));
        }
    }

    [Fact]
    public void After_a_mistake_another_configuration_gets_the_last_good_archive()
    {
        // The first build goes to "other", so "out" has no archive when the second one fails. By
        // then the source says "zwei", so the "eins" expected below can only come from what the
        // good build left behind.
        Write("texts/a.txt", "eins");
        Assert.True(Run("other"));
        Write("texts/a.txt", "zwei");
        Write("templates/Bad.xml", "<template name=\"Bad\"><Careless/></template>");
        Assert.False(Run());

        System.IO.Compression.ZipFile.ExtractToDirectory(Path.Combine(_folder, "out", "assets"), Path.Combine(_folder, "player", "Assets"));
        DataFolder.Root = Path.Combine(_folder, "player");
        AssetManager.InitDatabase();
        byte[] shipped = AssetManager.LoadResource("txt.a").Content;
        AssetManager.CloseDatabase();
        Assert.Equal("eins"u8, shipped);
    }

    /// <summary>
    /// The chain runs from a.xml through ring in b.xml to dot in c.xml, and only c.xml is edited.
    /// In the second case the part's name is put in from a list, and in the third the picture
    /// itself stands in the innermost part, so neither the text of the first file nor the place of
    /// the picture is enough to find what it depends on.
    /// </summary>
    [Theory]
    [InlineData("""<picture name="coin" size="8 8"><ring/></picture>""", "<circle r=\"SIZE\"/>")]
    [InlineData("""<picture name="coin" size="8 8"><draw each="ring" part="{it}"/></picture>""", "<circle r=\"SIZE\"/>")]
    [InlineData("<ring/>", """<picture name="coin" size="8 8"><circle r="SIZE"/></picture>""")]
    public void A_picture_follows_the_parts_of_its_parts_into_other_files(string outer, string inner)
    {
        Write("art/a.xml", $"<art>{outer}</art>");
        Write("art/b.xml", """<art><part name="ring"><dot/></part></art>""");
        Write("art/c.xml", $"""<art><part name="dot">{inner.Replace("SIZE", "2")}</part></art>""");
        Assert.True(Run());
        long first = Installed();
        Write("art/c.xml", $"""<art><part name="dot">{inner.Replace("SIZE", "3")}</part></art>""");
        Assert.True(Run());
        Assert.True(Installed() > first);
        // Now ring uses a part that is gone. Neither a.xml nor b.xml has changed, so the build
        // fails only if they are looked at again.
        Write("art/c.xml", "<art/>");
        Assert.False(Run());
    }

    [Fact]
    public void A_material_is_looked_at_again_when_its_texture_goes()
    {
        Write("art/dots.xml", """<art><texture name="dots" size="8 8"><circle r="2"/></texture></art>""");
        Write("materials/all.xml", """<materials><material name="wall" shader="lit"><texture _Picture="dots"/></material></materials>""");
        Assert.True(Run());
        // The texture's own file is still valid. The mistake is in the untouched material, which
        // now names a missing texture.
        Write("art/dots.xml", "<art/>");
        Assert.False(Run());
    }

    /// <summary>
    /// The template names the animator either directly or through the part hinge. Neither file
    /// changes between the builds, only the animator does.
    /// </summary>
    [Theory]
    [InlineData("""<Animator Controller="swing"/>""")]
    [InlineData("<hinge/>")]
    public void A_template_is_looked_at_again_when_its_animator_changes(string inside)
    {
        const string swing = """<animator><clip name="swing"><move path="" Transform.Scale="0:1 1:2"/></clip></animator>""";
        Write("templates/Door.xml", $"""<template name="Door">{inside}</template>""");
        if (inside == "<hinge/>") Write("parts/hinge.xml", """<part name="hinge"><object><Animator Controller="swing"/></object></part>""");
        Write("animators/swing.xml", swing);
        Assert.True(Run());
        // The empty path meant the object with the Animator itself. The template has no object
        // called wing, so the same clip no longer fits.
        Write("animators/swing.xml", swing.Replace("path=\"\"", "path=\"wing\""));
        Assert.False(Run());
    }

    void Write(string file, string text)
    {
        string path = Path.Combine(_folder, "content", file);
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        File.WriteAllText(path, text);
    }

    /// <summary>
    /// Each run has a new Workspace and Build over the same content and work folders. Only the
    /// target differs between configurations.
    /// </summary>
    bool Run(string target = "out") => new Build(new Workspace(new ContentFolder(Path.Combine(_folder, "content"))),
        Path.Combine(_folder, "work"), Path.Combine(_folder, target)).Run();

    /// <summary>
    /// Reads from "out" whatever target was built last, so a build into another target doesn't show
    /// here. The path is static and is set anew on each call.
    /// </summary>
    long Installed()
    {
        AssetsDescription.BuiltInPath = Path.Combine(_folder, "out");
        return AssetsDescription.LoadFromResource().LastUpdateTime;
    }
}
