/*
 * Compiles materials, textures, lightmaps and render textures written as XML and compares the
 * engine objects read back with the written values, or looks for the expected problem. A test
 * first calls Write, which fills a temporary folder and sets _workspace; Load and the assertions
 * then work on that workspace. xUnit builds a new instance for each test case, so cases share no
 * folder, world or workspace, and Dispose clears up after each.
 */
using System.Numerics;
using Kelvarin.Data;
using Kelvarin.Engine;

namespace Kelvarin.Content.Tests;

public sealed class MaterialTests : IDisposable
{
    const string Art = """
        <art>
          <texture name="wood" size="8 8" wrap="Mirror" filter="Sharp"><rect width="8" height="8" fill="Lamp"/></texture>
          <lightmap name="hall_floor" size="8 8"><rect width="8" height="8" fill="Lamp"/></lightmap>
          <picture name="tile" size="64 32" unit="32"><rect width="64" height="32" fill="Lamp" shadow="4 4 50%"/></picture>
        </art>
        """;

    readonly string _folder = Directory.CreateTempSubdirectory("materials").FullName;
    readonly World _world = new(new ManualTime());
    Workspace _workspace = null!;

    public void Dispose()
    {
        _world.Dispose();
        Directory.Delete(_folder, true);
    }

    /// <summary>
    /// Must run before Load or any use of _workspace, which is null until the last line here. The
    /// workspace is opened only once all files are on disk.
    /// </summary>
    void Write(string materials, string scene)
    {
        (string, string)[] files =
        [
            (Palette.File, "Lamp #FFB454"), ("art/all.xml", Art), ("materials/all.xml", $"<materials>{materials}</materials>"),
            ("scenes/hall.xml", $"<scene name=\"hall\">{scene}</scene>"),
        ];
        foreach (var (file, text) in files)
        {
            string path = Path.Combine(_folder, file);
            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            File.WriteAllText(path, text);
        }
        _workspace = new Workspace(new ContentFolder(_folder));
    }

    /// <summary>
    /// Links are resolved by calling Load again, so a material arrives with its real texture.
    /// Nothing is kept here between calls: loading the same key twice compiles it twice.
    /// </summary>
    object Load(string key) => AssetKind.OfKey(key)!.Read(key, _workspace.Assets.Find(key)!.Compile(), (link, _) => Load(link.Name!));

    [Fact]
    public void A_scene_keeps_its_light_materials_and_render_textures()
    {
        Write("""
            <material name="floor" shader="lit"><texture _Picture="wood" offset="0.5 0" scale="4 2"/></material>
            <rendertexture name="mirror" size="64 32" depth="0"/>
            """, """
            <AmbientData Color="Lamp"/><LightMap name="hall_floor"/>
            <node><MeshRenderer Mesh="unit_cube" Materials="floor none floor" LightmapIndex="0"/></node>
            <node><Camera TargetTexture="mirror"/><SpriteRenderer Sprite="tile"/></node>
            """);
        // The reader works in steps, so Next is called until it returns false before Scene and
        // Roots are examined.
        using var reader = new ObjectMapReader(_workspace.Assets.Find("skn.hall")!.Compile(), null, (key, _) => Load(key));
        while (reader.Next()) { }
        Assert.Empty(_workspace.Problems.All);

        Assert.Equal(Color.Parse("#FFB454"), reader.Scene!.AmbientData!.Color);
        // The scene's entry holds only the end of the lightmap's key, so the key is completed with
        // the scene's prefix before loading.
        Assert.IsType<Texture>(Load($"lmt.hall{Assert.Single(reader.Scene.LightMaps)}"));
        var materials = reader.Roots[0].Copy().Get<MeshRenderer>()!.Materials;
        // "none" keeps its place in the list as a null, so later materials stay with their own
        // submesh. Reading them from a copy also checks that Copy carries the list over.
        Assert.Equal([true, false, true], materials.Select(material => material is not null));
        // Offset and scale share one vector: x and y hold the offset 0.5 0, z and w the scale 4 2.
        Assert.Equal(new Vector4(0.5f, 0, 4, 2), materials[2]!.GetVector(Material.PictureArea));
        Assert.True(materials[0]!.GetTexture(Material.Picture) is { WrapX: TextureWrap.Mirror, Filter: TextureFilter.Sharp });
        Assert.True(reader.Roots[1].Get<Camera>()!.TargetTexture is { Width: 64, Height: 32, Depth: 0 });
        // 64 by 32 pixels at 32 to the unit give 2 by 1; the drawing's shadow adds nothing to the
        // size.
        Assert.Equal(new Vector2(2, 1), reader.Roots[1].Get<SpriteRenderer>()!.Sprite!.WorldSize);
    }

    /// <summary>
    /// A mistake may be found while the workspace opens or only in Compile, so the test compiles
    /// the two assets concerned and then searches all problems. Other problems may stand beside the
    /// expected one.
    /// </summary>
    [Theory]
    [InlineData("""<material name="a" shader="tune"/>""", "", "no shader \"tune\"")]
    [InlineData("""<material name="a" shader="toon"><number _Disolve="1"/></material>""", "", "has no _Disolve")]
    [InlineData("""<rendertexture name="a" size="0 4"/>""", "", "needs a size")]
    [InlineData("", """<node><Camera TargetTexture="wood"/></node>""", "RenderTexture")]
    [InlineData("", """<LightMap name="wood"/>""", "must be a <lightmap>")]
    [InlineData("", """<node><SortingGroup SortingLayer="Actors"/></node>""", "sorting layer \"Actors\"")]
    public void Mistakes_are_reported(string materials, string scene, string expected)
    {
        Write(materials, scene);
        foreach (var asset in _workspace.Assets.All.Where(asset => asset.Key is "mat.a" or "skn.hall"))
            _workspace.Problems.Try(asset.Location, () => asset.Compile());
        Assert.Contains(_workspace.Problems.All, problem => problem.Message.Contains(expected));
    }
}
