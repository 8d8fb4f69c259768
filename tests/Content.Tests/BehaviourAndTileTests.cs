using System.Numerics;
using Kelvarin.Data;
using Kelvarin.Engine;

namespace Kelvarin.Content.Tests;

/// <summary>A task as a game would add it.</summary>
sealed partial class Strike : BehaviourTask
{
    [Stored] public SharedObject Target;
    [Stored] public SharedFloat Damage = 1;
    [Stored] public int Layer;

    protected override BehaviourStatus OnUpdate()
    {
        Target.Value!.Name = $"hit for {Damage.Value} on {Layer}";
        return BehaviourStatus.Success;
    }
}

public sealed class BehaviourAndTileTests : IDisposable
{
    readonly string _folder = Directory.CreateTempSubdirectory("behaviours").FullName;

    public void Dispose() => Directory.Delete(_folder, true);

    Workspace Compile(params (string File, string Text)[] files)
    {
        foreach (var (file, text) in files.Append((Palette.File, "Lamp #FFB454")))
        {
            string path = Path.Combine(_folder, file);
            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            File.WriteAllText(path, text);
        }
        var workspace = new Workspace(new ContentFolder(_folder));
        foreach (var asset in workspace.Assets.All) workspace.Problems.Try(() => asset.Compile());
        return workspace;
    }

    static void AssertReports(Workspace workspace, string location, string message)
    {
        string[] problems = [.. workspace.Problems.All.Select(problem => problem.ToString())];
        Assert.True(problems.Any(problem => problem.StartsWith(location + ": ") && problem.Contains(message)),
            $"wanted {location}: {message}, got: {string.Join('\n', problems)}");
    }

    [Fact]
    public void A_compiled_tree_shares_its_variables_with_included_trees_and_takes_values_from_its_template()
    {
        var workspace = Compile(
            ("behaviours/hurt.xml", """
                <behaviour name="hurt" objects="other" floats="Power=5"><Strike Target="$other" Damage="$Power" Layer="Player"/></behaviour>
                """),
            ("behaviours/bullet.xml", """
                <behaviour name="bullet" strings="tag" vector2s="push=1,2" objects="other">
                  <On Event="Hit" Into="$tag $push $other"><Equal Variable="$tag" To="Monster"/><Use Tree="hurt"/></On>
                </behaviour>
                """),
            ("templates/Shot.xml", """
                <template name="Shot" world="yes">
                  <BehaviourTree ExternalBehavior="bullet"><Variables><SharedFloat Name="Power" Value="7"/></Variables></BehaviourTree>
                </template>
                """));
        Assert.Empty(workspace.Problems.All);

        using var world = new World(new ManualTime());
        var source = StoredObjects.Read<BehaviourSource>(workspace.Assets.Find("bhv.bullet")!.Compile());
        var tree = ObjectMapReader.Read(workspace.Assets.Find("pfb.shot")!.Compile(), null, (_, _) => source).Get<BehaviourTree>()!;
        var (wall, monster) = (new SceneObject("wall"), new SceneObject("monster"));
        Assert.Equal(new Vector2(1, 2), tree.GetVariable<Vector2>("push"));
        tree.SendEvent("Hit", "Wall", Vector2.UnitX, wall);
        tree.SendEvent("Hit", "Monster", Vector2.UnitX, monster);
        Assert.Equal(("wall", $"hit for 7 on {Layers.Mask("Player")}"), (wall.Name, monster.Name));
    }

    [Theory]
    [InlineData("<Wiat/>", "there is no task <Wiat>. Did you mean \"Wait\"?")]
    [InlineData("<Wait/>", "Seconds is missing")]
    [InlineData("<Wait Seconds=\"1\" Upto=\"2\"/>", "Did you mean \"UpTo\"?")]
    [InlineData("<Wait Seconds=\"long\"/>", "expected a number")]
    [InlineData("<Wait Seconds=\"$pause\"/>", "Did you mean \"$Pause\"?")]
    [InlineData("<Wait Seconds=\"$Prey\"/>", "is a SharedObject, and a SharedFloat is wanted")]
    [InlineData("<Wait Seconds=\"1\"><Idle/></Wait>", "<Wait> holds no tasks")]
    [InlineData("<WalkTo Target=\"Prey\"/>", "write \"$Prey\"")]
    [InlineData("<WalkTo/>", "either a Target or a Point")]
    [InlineData("<Set Variable=\"$Pause\" To=\"$Prey\"/>", "use one type")]
    [InlineData("<Repeat/>", "<Repeat> is empty")]
    [InlineData("<While><Idle/></While>", "must begin with a condition")]
    [InlineData("<RandomChoice Weights=\"1 2\"><Idle/></RandomChoice>", "one weight for each")]
    [InlineData("<Try><On Event=\"Hit\"><Idle/></On></Try>", "<On> belongs at the top")]
    [InlineData("<Received/>", "name the event")]
    [InlineData("<Use Tree=\"bad\"/>", "uses itself")]
    [InlineData("<Use Tree=\"other\"/>", "there is no tree \"other\"")]
    public void A_mistake_in_a_tree_is_reported_with_its_line(string task, string message)
    {
        var workspace =
            Compile(("behaviours/bad.xml", $"<behaviour name=\"bad\" objects=\"Prey\" floats=\"Pause\">\n<Idle/>\n{task}\n</behaviour>"));
        AssertReports(workspace, "behaviours/bad.xml:3", message);
    }

    [Fact]
    public void A_template_is_checked_against_its_tree_and_its_rows_against_their_legend()
    {
        var workspace = Compile(
            ("behaviours/chase.xml", """<behaviour name="chase" objects="Prey"><WalkTo Target="$Prey"/></behaviour>"""),
            ("templates/Bad.xml", """
                <template name="Bad" world="yes">
                  <BehaviourTree ExternalBehavior="chase"><Variables><SharedInt Name="Pray"/></Variables></BehaviourTree>
                  <Tilemap>
                    <Legend>
                      <Tile Letter="#"/>
                      <Tile Letter="#"/>
                    </Legend>
                    <Rows>
                      ###
                      #x#
                      ##
                    </Rows>
                  </Tilemap>
                </template>
                """));
        AssertReports(workspace, "templates/Bad.xml:2", "has no variable \"Pray\". Did you mean \"Prey\"?");
        AssertReports(workspace, "templates/Bad.xml:2", "neither a PathSteer nor a PathLerp, which behaviours/chase.xml:1 needs");
        AssertReports(workspace, "templates/Bad.xml:6", "the legend has \"#\" twice");
        AssertReports(workspace, "templates/Bad.xml:10", "the legend has no \"x\"");
        AssertReports(workspace, "templates/Bad.xml:11", "this row has 2 cells and the first has 3");
    }

    [Fact]
    public void Every_collider_can_be_written_in_a_template()
    {
        var workspace = Compile(
            ("templates/Things.xml", """
                <template name="Things" world="yes">
                  <node name="ring"><PolygonCollider2D Points="-3 -3|3 -3|3 3|-3 3; -1 -1|1 -1|1 1|-1 1"/></node>
                  <node name="merged" position="10 0 0">
                    <Body2D Type="Static" Constraints="PositionX RotationZ"><Material Friction="0.4"/></Body2D>
                    <CompositeCollider2D GeometryType="Polygons" EdgeRadius="0.5"/>
                    <node><BoxCollider2D Size="2 1" UsedByComposite="yes"/></node>
                    <node><CircleCollider2D Offset="1 0" Radius="1" UsedByComposite="yes"/></node>
                  </node>
                  <node name="tiles" position="20 0 0">
                    <Tilemap><Legend><Tile Letter="#" ColliderType="Grid"/></Legend><Rows>#</Rows></Tilemap>
                    <TilemapCollider2D ExtrusionFactor="0.25"/>
                  </node>
                  <node name="box"><BoxCollider Center="0 2 0" Size="1 2 1"><Material Bounciness="0.5"/></BoxCollider></node>
                  <node name="ball"><Body3D IsKinematic="yes"/><SphereCollider Center="0 -4 0" Radius="2" IsTrigger="yes"/></node>
                  <node name="capsule"><CapsuleCollider Center="0 0 9" Height="6" Direction="X"/></node>
                </template>
                """),
            ("templates/Line.xml", """<template name="Line" world="yes"><PolygonCollider2D Points="0 0|1 1"/></template>"""));
        AssertReports(workspace, "templates/Line.xml:1", "three corners");
        Assert.Single(workspace.Problems.All);

        using var world = new World(new ManualTime());
        var things = ObjectMapReader.Read(workspace.Assets.Find("pfb.things")!.Compile(), null, (_, _) => null);
        (string Name, Vector3 Inside, Vector3 Outside)[] probes =
        [
            ("ring", new(2, 0, 0), default),
            ("merged", new(12.3f, 0, 0), new(12.7f, 0, 0)),
            ("tiles", new(20.7f, 0, 0), new(20.8f, 0, 0)),
            ("box", new(0, 2.9f, 0), default),
            ("ball", new(0, -2.1f, 0), default),
            ("capsule", new(2.9f, 0, 9), new(0, 1, 9)),
        ];
        foreach (var (name, inside, outside) in probes)
        {
            var collider = things.Find(name)!.Get<Collider>()!;
            Assert.True(collider.Overlaps(inside) && !collider.Overlaps(outside), name);
        }
        Assert.Equal(0.5f, things.Find("box")!.Get<BoxCollider>()!.Material!.Bounciness);
    }
}
