using System.Numerics;
using Kelvarin.Data;
using Kelvarin.Engine;

namespace Kelvarin.Content.Tests;

public sealed class ArtTests : IDisposable
{
    readonly string _folder = Directory.CreateTempSubdirectory("art").FullName;

    public void Dispose() => Directory.Delete(_folder, true);

    Workspace Open(string art)
    {
        Directory.CreateDirectory(Path.Combine(_folder, "art"));
        File.WriteAllText(Path.Combine(_folder, Palette.File), "Lamp #FFB454\nNight #12172E");
        File.WriteAllText(Path.Combine(_folder, "art", "all.xml"), $"<art>\n{art}\n</art>");
        return new Workspace(new ContentFolder(_folder));
    }

    static SpriteData Sprite(Workspace workspace, string name) =>
        Serializer.Read<SpriteData>(workspace.Assets.Find("spr." + name)!.Compile())!;

    [Fact]
    public void Pictures_are_cut_to_what_is_seen_and_keep_the_place_of_their_thing()
    {
        var workspace = Open("""
            <part name="box" w="10" fill="Lamp"><rect width="{w}" height="{w/2}" fill="{fill}"/><slot/></part>
            <pictures each="10|20"><picture name="box_{it}" size="40 40" density="2"><box w="{it}" at="5 0"/></picture></pictures>
            <texture name="dots" size="8 8" density="1"><circle r="2" fill="Lamp"/></texture>
            <picture name="over" size="20 20" border="4 0" density="2"><rect x="-6" width="26" height="20" fill="down Lamp Night"/></picture>
            """);
        Assert.Empty(workspace.Problems.All);

        var small = Sprite(workspace, "box_10");
        var picture = small.ToTexture("box");
        // A clear pixel stays around it, except at the edge of the room.
        Assert.Equal((22, 12), (picture.Width, picture.Height));
        Assert.Equal(new Vector4(-9, -69, -49, 1), small.Outset);
        Assert.Equal(Color.Parse("#FFB454").Rgba, BitConverter.ToUInt32(picture.Pixels, (5 * 22 + 10) * 4));
        Assert.Equal(42, Sprite(workspace, "box_20").ToTexture("box").Width);

        Assert.Equal(8, Serializer.Read<Texture2Data>(workspace.Assets.Find("tex2.dots")!.Compile()).ToTexture("dots").Width);
        var over = Sprite(workspace, "over");
        Assert.Equal((13, 1), (over.Outset.X, over.Outset.Z));
        Assert.Equal((21, 9), (over.Border.X, over.Border.Z));
    }

    [Fact]
    public void Only_what_looks_different_is_drawn_again()
    {
        const string pictures = """<picture name="one" size="9 9"><a/></picture><picture name="two" size="9 9"><b/></picture>""";
        string[] Stamps(string parts)
        {
            var assets = Open(parts + pictures).Assets;
            return [assets.Find("spr.one")!.CacheKey, assets.Find("spr.two")!.CacheKey, assets.Find("vid.show")!.CacheKey];
        }
        Directory.CreateDirectory(Path.Combine(_folder, "films"));
        File.WriteAllText(Path.Combine(_folder, "films", "show.xml"), """<film><shot><layer picture="two"/></shot></film>""");
        string[] before = Stamps("""<part name="a"><circle r="4"/></part><part name="b"><circle r="4"/></part>"""),
            after = Stamps("""<part name="b"><circle r="5"/></part><part name="a"><circle r="4"/></part>""");
        Assert.Equal(before[0], before[1]);
        Assert.Equal(before[0], after[0]);
        Assert.NotEqual(before[1], after[1]);
        Assert.NotEqual(before[2], after[2]);
    }

    [Theory]
    [InlineData("<picture name=\"a\" size=\"9 9\">\n<rekt/></picture>", "art/all.xml:3", "rect")]
    [InlineData("<picture name=\"a\" size=\"9 9\"><rect width=\"9\" height=\"9\" fill=\"Lump\"/></picture>", "art/all.xml:2", "Lamp")]
    [InlineData("<part name=\"a\"><a/></part><picture name=\"a\" size=\"9 9\"><a/></picture>", "art/all.xml:2", "contains itself")]
    [InlineData("<picture name=\"a\" size=\"9 9\">\n<path d=\"M0 zero\"/></picture>", "art/all.xml:3", "not a valid path")]
    [InlineData("<picture name=\"a\"><g/></picture>", "art/all.xml:2", "size")]
    [InlineData("<picture name=\"a\" size=\"9 9\"/>\n<picture name=\"a\" size=\"9 9\"/>", "art/all.xml:3", "rename")]
    public void Mistakes_are_told_with_their_line(string art, string place, string hint)
    {
        var workspace = Open(art);
        foreach (var asset in workspace.Assets.All) workspace.Problems.Try(() => asset.Compile());
        var problem = Assert.Single(workspace.Problems.All);
        Assert.Equal(place, problem.Location.ToString());
        Assert.Contains(hint, problem.Message);
    }
}
