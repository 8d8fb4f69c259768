/*
 * Builds meshes, bones and paint from models written as XML and checks volumes, vertex data, cache
 * keys, templates that use a model, and error messages. Write puts the files into the test's
 * temporary folder and opens a new Workspace on it. MeshOf then compiles and reads a single mesh,
 * while ProblemsOf compiles every asset and returns the collected problems as text. Lengths in the
 * XML are hundredths of a world unit, which explains most expected numbers.
 */
using System.Numerics;
using Kelvarin.Data;
using Kelvarin.Engine;

namespace Kelvarin.Content.Tests;

public sealed class ModelTests : IDisposable
{
    /// <summary>
    /// The wing part defaults to long="80" but the model asks for 120, so its points lie at x -30,
    /// -84 and -120. The wing is mirrored and bare, which gives the tests a twin chain and a region
    /// without paint.
    /// </summary>
    const string Bird = """
        <models>
          <part name="wing" long="80"><limb chain="wing" through="-30 0 0 12, {-long*0.7} 0 0 10, {-long} 0 0 8"/></part>
          <model name="bird" origin="0 40 0">
            <skin bone="body" fill="#FF0000" blend="6">
              <ball r="40"/>
              <wing mirror="yes" long="120" fill="#0000FF" bare="yes"/>
              <paint><circle r="9" fill="black"/><circle if="{mood} = happy" r="20" fill="white"/></paint>
            </skin>
          </model>
        </models>
        """;

    readonly string _folder = Directory.CreateTempSubdirectory("models").FullName;

    public void Dispose() => Directory.Delete(_folder, true);

    /// <summary>
    /// A second call in the same test writes into the same folder: equal paths are overwritten and
    /// other files stay.
    /// </summary>
    Workspace Write(params ReadOnlySpan<(string File, string Text)> files)
    {
        foreach (var (file, text) in files)
        {
            string path = Path.Combine(_folder, file);
            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            File.WriteAllText(path, text);
        }
        return new Workspace(new ContentFolder(_folder));
    }

    static MeshData MeshOf(Workspace workspace, string name) => Serializer.Read<MeshData>(workspace.Assets.Find($"msh.{name}")!.Compile());

    /// <summary>
    /// Try records a failed Compile and lets the loop go on, so the result holds the problems of
    /// all assets, together with those found when the workspace opened.
    /// </summary>
    static string[] ProblemsOf(Workspace workspace)
    {
        foreach (var asset in workspace.Assets.All) workspace.Problems.Try(() => asset.Compile());
        return [.. workspace.Problems.All.Select(problem => problem.ToString())];
    }

    /// <summary>
    /// The volumes follow from geometry at 100 to the unit. The ball of radius 0.5 has 4/3·π·0.125
    /// = 0.5236, and cutting its lower half leaves 0.2618. The limb is a cylinder of 0.1257 plus
    /// two half balls of 0.0335, together 0.1592. The block with taper 1 is a pyramid, 1·0.9·1/3 =
    /// 0.3, and its mirrored twin doubles that.
    /// </summary>
    [Theory]
    [InlineData("<skin tolerance='0.3'><ball r='50'/></skin>", 0.5236)]
    [InlineData("<skin tolerance='0.3'><ball r='50'/><box at='0 -50 0' size='200 100 200' round='1' cut='yes'/></skin>", 0.2618)]
    [InlineData("<skin tolerance='0.3'><box size='100 50 80' round='2' turn='10 20 30'/></skin>", 0.4)]
    [InlineData("<skin tolerance='0.3'><limb through='0 0 0 20, 100 0 0 20'/></skin>", 0.1592)]
    [InlineData("<skin tolerance='0.3'><slab d='M0 0 H100 L0 100Z' thick='40' round='1'/></skin>", 0.2)]
    [InlineData("<skin tolerance='0.3'><lathe d='M-40 0 H40 V60 H-40Z' scale='-1 1 1'/></skin>", 0.3016)]
    [InlineData("<block size='100 90 100' taper='1'/>", 0.3)]
    [InlineData("<block mirror='yes' at='80 0 0' size='100 90 100' taper='1'/>", 0.6)]
    public void Shapes_have_their_volume_and_face_outwards(string contents, double volume)
    {
        var mesh = MeshOf(Write(("models/a.xml", $"<models><model name='a'>{contents}</model></models>")), "a");
        double measured = 0;
        foreach (int[] corners in mesh.Triangles.Chunk(3))
        {
            var (a, b, c) = (mesh.Vertices[corners[0]], mesh.Vertices[corners[1]], mesh.Vertices[corners[2]]);
            // Each triangle forms a tetrahedron with the origin, and its signed volume is added.
            // Over a closed surface the parts outside cancel out. Triangles wound the wrong way
            // would make the sum negative, so this also checks the facing, notably for the shapes
            // with a negative scale or a mirror.
            measured += Vector3.Dot(a, Vector3.Cross(b, c)) / 6;
        }
        // Flat triangles cut off part of a round shape and rounded edges remove a little more, so
        // more room is left below the volume than above it.
        Assert.InRange(measured, volume * 0.93, volume * 1.02);
    }

    [Fact]
    public void Vertices_take_colour_bones_and_paint_from_the_nearest_shapes()
    {
        var mesh = MeshOf(Write(("models/bird.xml", Bird)), "bird");
        // Gives the index of the vertex farthest along a direction, which finds a known spot
        // without relying on the order of the vertices.
        int Extreme(Vector3 direction) => mesh.Vertices.Index().MaxBy(vertex => Vector3.Dot(vertex.Item, direction)).Index;
        int front = Extreme(Vector3.UnitZ), tip = Extreme(Vector3.UnitX), twinTip = Extreme(-Vector3.UnitX);

        // Root, body, two links and their twins. The drawing's left is the model's right, and it stands on its origin.
        Assert.Equal(6, mesh.Bindposes.Length);
        // Bones count in the order root 0, body 1, wing links 2 and 3, twin links 4 and 5, so both
        // tips belong to the outer link of their chain.
        Assert.Equal((1, 3, 5), (mesh.BoneWeights[front].Bone0, mesh.BoneWeights[tip].Bone0, mesh.BoneWeights[twinTip].Bone0));
        // The ball's radius 40 and the origin 40 below its centre put the lowest vertex at height
        // 0.
        Assert.Equal(0, mesh.Vertices[Extreme(-Vector3.UnitY)].Y, 0.02f);
        // The wing's own blue replaces the red it would take from the skin. Rounding absorbs small
        // traces of blending.
        Assert.Equal((1, 1), (MathF.Round(mesh.Colors[front].R, 2), MathF.Round(mesh.Colors[tip].B, 2)));
        // The body takes paint in full and the wing none, because it is bare.
        Assert.Equal((1, 0), (MathF.Round(mesh.Surfaces[front].Paint, 2), MathF.Round(mesh.Surfaces[tip].Paint, 2)));
        Assert.Equal(1 / 6f, mesh.Surfaces[front].MoodStep, 0.001f);
        // Weights must add up to 1 at every vertex, or skinning would shrink or stretch the mesh
        // there.
        Assert.All(mesh.BoneWeights, weight => Assert.Equal(1, Vector4.Sum(weight.Weights), 0.001f));
    }

    /// <summary>
    /// The ball shapes the mesh and also carries the paint, so it changes both keys. The bare wing
    /// changes only the mesh, a painted circle only the texture, and an XML comment neither. The
    /// space in "&lt;model " keeps the replacement from matching &lt;models&gt;.
    /// </summary>
    [Theory]
    [InlineData("r=\"40\"", "r=\"41\"", true, true)]
    [InlineData("long=\"120\"", "long=\"110\"", true, false)]
    [InlineData("r=\"9\"", "r=\"8\"", false, true)]
    [InlineData("<model ", "<!-- A bird. --><model ", false, false)]
    public void Only_what_a_change_affects_is_built_again(string before, string after, bool isMeshNew, bool isPaintNew)
    {
        // Only cache keys are compared, so neither asset has to be compiled.
        static (string Mesh, string Paint) Keys(Workspace workspace) =>
            (workspace.Assets.Find("msh.bird")!.CacheKey, workspace.Assets.Find("tex2.bird_paint")!.CacheKey);
        var old = Keys(Write(("models/bird.xml", Bird)));
        // The old keys were taken before this call, which overwrites the same file.
        var changed = Keys(Write(("models/bird.xml", Bird.Replace(before, after))));
        Assert.Equal((isMeshNew, isPaintNew), (old.Mesh != changed.Mesh, old.Paint != changed.Paint));
    }

    [Fact]
    public void A_template_gets_the_bones_as_objects_and_can_attach_things_to_them()
    {
        var workspace = Write(("models/bird.xml", Bird), ("templates/Bird.xml", """
            <template name="Bird" world="yes"><model source="bird"><node id="ring" slot="wing_2"/></model></template>
            """));
        byte[] map = workspace.Assets.Find("pfb.bird")!.Compile();
        using var world = new World(new ManualTime());
        // Each link is answered with the asset's Placeholder instead of its compiled content, as
        // the test needs only objects and bones.
        var root = ObjectMapReader.Read(map, null, (key, _) => workspace.Assets.Find(key)!.Placeholder);

        var ring = root.GetAllInChildren<Transform>().Single(found => found.Object.Name == "ring").Object;
        Assert.EndsWith("body/wing/wing_2/ring", ring.Path);
        // The second link starts at 0.7 of the wing's 120, that is 84, on the model's right: x
        // 0.84. The origin 40 below the body's centre gives y 0.4.
        Assert.Equal(0, Vector3.Distance(new(0.84f, 0.4f, 0), ring.Transform.Position), 0.001f);
        var bones = root.GetInChildren<SkinnedMeshRenderer>()!.Bones.Select(bone => bone!.Get<Bone>()!);
        // Links count from 0 within their chain. Root and body also have link 0, and the twin
        // chain repeats 0 and 1 with the mirrored flag set.
        Assert.Equal([(false, 0), (false, 0), (false, 0), (false, 1), (true, 0), (true, 1)],
            bones.Select(bone => (bone.IsMirrored, bone.Link)));
    }

    /// <summary>
    /// The case with &lt;endless/&gt; closes model a itself and opens model b, whose end tag comes
    /// from the surrounding text, so the XML stays well formed.
    /// </summary>
    [Theory]
    [InlineData("<skin/>", "this skin is empty")]
    [InlineData("<skin><ball r='9' cut='yes'/></skin>", "this skin is empty")]
    [InlineData("<skin><ball r='9'/><ball r='30' cut='yes'/></skin>", "this skin has no surface")]
    [InlineData("<skin><ball r='9000'/></skin>", "too large for cells")]
    [InlineData("<ball r='9'/>", "must stand in a <skin>")]
    [InlineData("<skin><bal r='9'/></skin>", "no part or shape <bal>")]
    [InlineData("<skin><ball/></skin>", "<ball> needs r")]
    [InlineData("<skin><ball r='9' scale='0'/></skin>", "must not be 0")]
    [InlineData("<skin><limb through='0 0 0 5, 9 9 9'/></skin>", "x y z radius")]
    [InlineData("<skin><puff d='round'/></skin>", "must be an SVG path")]
    [InlineData("<skin><ball r='9' times='70' bone='b'/></skin>", "at most 64 bones")]
    [InlineData("<skin><ball r='9'/><paint><circel/></paint></skin>", "no part or shape <circel>")]
    [InlineData("<endless/></model><part name='endless'><endless/></part><model name='b'><block size='9'/>", "contains itself")]
    public void A_mistake_in_a_model_is_reported_once_with_its_line(string contents, string message)
    {
        string problem = Assert.Single(ProblemsOf(Write(("models/a.xml", $"<models><model name='a'>\n{contents}</model></models>"))));
        Assert.StartsWith("models/a.xml:2: ", problem);
        Assert.Contains(message, problem);
    }

    /// <summary>
    /// In the last case the animator is valid by itself: only together with this model does the
    /// bone turn out to be missing, so the template's line is told. The clip also sways "ear",
    /// which the bird lacks too, but that one is optional and must stay silent.
    /// </summary>
    [Theory]
    [InlineData("<model source='brid'/>", "there is no model \"brid\"")]
    [InlineData("<model source='bird'><node slot='beak'/></model>", "has no bone \"beak\"")]
    [InlineData("<Animator Controller='wag'/><model source='bird'/>", "has no bone \"tail\"")]
    public void A_missing_model_or_bone_is_reported_in_the_template(string contents, string message)
    {
        string problem = Assert.Single(ProblemsOf(Write(
            ("models/bird.xml", Bird),
            ("animators/wag.xml", """
                <animator><clip name="wag" length="1"><sway bone="tail" turn="9"/><sway bone="ear" turn="9" optional="yes"/></clip></animator>
                """),
            ("templates/Bird.xml", $"<template name='Bird' world='yes'>\n{contents}</template>"))));
        Assert.StartsWith("templates/Bird.xml:2: ", problem);
        Assert.Contains(message, problem);
    }
}
