/*
 * Compiles one small character and then plays it as the game would. Compile writes Source and its
 * palette into a temporary folder and collects the mistakes of its assets. Load demands that there
 * are none and builds a CharacterModel from the compiled bytes through CompiledFiles. The tests
 * then move time on with Run and compare the rig's values, opacities and shapes with numbers that
 * follow from Source.
 */
using Kelvarin.Data;
using Kelvarin.Engine;
using Kelvarin.Game;

namespace Kelvarin.Content.Tests;

public sealed class CharacterTests : IDisposable
{
    /// <summary>
    /// The tests depend on its layout. An_error_is_reported_at_its_line counts the lines from 1 at
    /// the character element, and the order of the layers gives their indexes: head is 0, calm 1
    /// and open 2.
    /// </summary>
    const string Source = """
        <character canvas="-100 -100 200 200" density="1">
          <parameter name="Sway"/><parameter name="Hop" value="0.5"/>
          <layer name="head"><bind to="Hop" move="0 -20"/><rect x="-40" y="-30" width="80" height="60" fill="Lamp"/></layer>
          <layer name="calm" parent="head" opacity="0.5"><circle r="5" fill="Lamp"/></layer>
          <layer name="open" parent="head" texture="face"><circle r="9" fill="Lamp"/></layer>
          <spring input="LookX" output="Sway" frequency="8" damping="1"/>
          <pose layers="calm open"/>
          <expression name="glad" seconds="1" show="open" Hop="1"/><expression name="shy" seconds="1"/>
          <tap layer="head"><react expression="glad"/><react expression="shy"/></tap>
        </character>
        """;

    readonly string _folder = Directory.CreateTempSubdirectory("characters").FullName;

    public void Dispose() => Directory.Delete(_folder, true);

    Workspace Compile(string source)
    {
        Directory.CreateDirectory(Path.Combine(_folder, "characters"));
        File.WriteAllText(Path.Combine(_folder, "characters/Girl.xml"), source);
        File.WriteAllText(Path.Combine(_folder, Palette.File), "Lamp #FFB454");
        var workspace = new Workspace(new ContentFolder(_folder));
        // Try records a failure as a problem and goes on, so one broken asset doesn't hide the
        // state of the others and the caller can inspect them all.
        foreach (var asset in workspace.Assets.All) workspace.Problems.Try(() => asset.Compile());
        return workspace;
    }

    CharacterModel Load()
    {
        var workspace = Compile(Source);
        Assert.Empty(workspace.Problems.All);
        return CharacterLoader.Load(new CompiledFiles(workspace), "Girl", new RandomSource());
    }

    static void Run(CharacterModel model, float seconds)
    {
        // Steps at 60 frames a second, so half a second is 30 updates. A part of a frame counts as
        // a whole one.
        for (int frame = 0; frame < seconds * 60; frame++) model.Update(1 / 60f);
    }

    [Fact]
    public void A_source_becomes_files_under_the_keys_of_its_name()
    {
        // The list is sorted like the result. Only the layer open names a texture, face, so body
        // comes from the layers that name none.
        string[] keys =
        [
            "bin.chr.girl.girl.physics", "bin.chr.girl.girl.pose", "bin.chr.girl.girl.rig", "bin.chr.girl.glad.expression",
            "bin.chr.girl.shy.expression", "tex2.chr.girl.body", "tex2.chr.girl.face", "txt.chr.girl.girl.model",
        ];
        Assert.Equal(keys, Compile(Source).Assets.All.Select(asset => asset.Key).Where(key => key.Contains(".chr.")).Order());
    }

    [Theory]
    [InlineData("200 200", "0 200", 1, "more than 0")]
    [InlineData("name=\"Sway\"", "name=\"Blink\"", 2, "exists already")]
    [InlineData("to=\"Hop\"", "to=\"Hopp\"", 3, "no parameter \"Hopp\"")]
    [InlineData("<circle r=\"5\"", "<cirle r=\"5\"", 4, "cirle")]
    [InlineData("name=\"calm\" parent=\"head\"", "name=\"calm\" parent=\"calm\"", 4, "no layer \"calm\" above")]
    [InlineData("frequency=\"8\"", "frequency=\"50\"", 6, "frequency up to")]
    [InlineData("show=\"open\"", "show=\"head\"", 8, "always shown")]
    [InlineData("name=\"shy\" seconds=\"1\"", "name=\"shy\"", 8, "no length")]
    [InlineData("expression=\"shy\"", "motion=\"shy\"", 9, "no motion")]
    public void An_error_is_reported_at_its_line(string right, string wrong, int line, string message) => Assert.Contains(
        Compile(Source.Replace(right, wrong)).Problems.All,
        problem => problem.Location == new SourceLocation("characters/Girl.xml", line) && problem.Message.Contains(message));

    [Fact]
    public void Taps_hit_a_layer_where_it_is_now_and_play_its_reactions_in_turn()
    {
        // Calm and open share a pose, so one of them shows at a time. At first it is calm, the one
        // listed first, at its own opacity of 0.5.
        var model = Load();
        (float Calm, float Open) Mouths() => (model.Rig.OpacityOf(1), model.Rig.OpacityOf(2));
        Assert.Equal((0.5f, 0), Mouths());

        // The initial value of Hop has lifted the head by 10.
        model.Release(new(0, 25));
        Assert.Null(model.Expression);
        // The head's rectangle reaches from -30 to 30 at rest and from -40 to 20 when lifted by
        // 10. So 25 missed it above although it would hit at rest, and -38 hits only because of
        // the lift.
        model.Release(new(0, -38));
        Run(model, 0.5f);
        Assert.Equal(("glad", (0f, 1f)), (model.Expression, Mouths()));
        // This needs a lift of at least 28, more than the 20 of Hop at 1. It fits an expression
        // that adds its 1 to the initial 0.5: 1.5 times 20 is 30, which puts the upper edge at
        // -60.
        Assert.True(model.Rig.Contains(0, new(0, -58)));

        // Glad is only half over, but the second tap starts the next reaction at once. After 1.2
        // seconds shy, which lasts one second, has ended and calm is back.
        model.Release(new(0, -20));
        Assert.Equal("shy", model.Expression);
        Run(model, 1.2f);
        Assert.Equal((null, (0.5f, 0f)), (model.Expression, Mouths()));
    }

    [Fact]
    public void It_follows_a_drag_whose_end_is_not_a_tap_and_survives_long_frames()
    {
        var model = Load();
        int sway = model.Rig.IndexOfParameter("Sway");
        // The point is far outside the canvas, yet LookX must settle at 1.
        model.Drag(new(5000, 0));
        Run(model, 0.05f);
        Assert.True(model.Rig.Values[sway] < 0, "the spring trails behind");
        // Thirty updates of a whole minute each. A spring integrated in one step of that size
        // would overshoot further every time, but here Sway must come to rest at 0, since it shows
        // how far the spring is behind and not where it is.
        for (int frame = 0; frame < 30; frame++) model.Update(60);
        Assert.Equal(1, model.Rig[CharacterParameter.LookX], 0.01);
        Assert.Equal(0, model.Rig.Values[sway], 0.01);

        // This point lies on the head, so as a tap it would start an expression. It ends a drag,
        // so it only lets LookX return to 0.
        model.Release(new(0, 0));
        Assert.Null(model.Expression);
        Run(model, 1);
        Assert.Equal(0, model.Rig[CharacterParameter.LookX], 0.01);
    }

    [Fact]
    public void It_breathes_and_blinks_by_itself()
    {
        // Nothing touches the model for 600 frames, or ten seconds. Breath must cover nearly its
        // whole range, and the eyes must be closed in at least one frame but for no more than a
        // second in total.
        var model = Load();
        var frames = new List<(float Breath, float Blink)>();
        while (frames.Count < 600)
        {
            model.Update(1 / 60f);
            frames.Add((model.Rig[CharacterParameter.Breath], model.Rig[CharacterParameter.Blink]));
        }
        Assert.True(frames.Max(frame => frame.Breath) - frames.Min(frame => frame.Breath) > 0.9f);
        Assert.InRange(frames.Count(frame => frame.Blink > 0.8f), 1, 60);
    }

    /// <summary>
    /// Hands the loader what the compiler made, straight from the workspace, so writer and reader
    /// of each format are checked against each other without a build or an archive.
    /// </summary>
    sealed class CompiledFiles(Workspace workspace) : ICharacterFiles
    {
        public byte[] LoadBytes(string model, string file) => Read("bin", model, file);
        public string LoadString(string model, string file) => System.Text.Encoding.UTF8.GetString(Read("txt", model, file));
        public CharacterRig LoadModel(string model, string file) => new(Serializer.Read<CharacterRigData>(LoadBytes(model, file)));
        /// <summary>
        /// Made from the name alone. The pictures are not decoded, as the tests look only at the
        /// rig.
        /// </summary>
        public Texture LoadTexture(string model, string file) => new(file, 1, 1);
        public void Log(string text) { }

        /// <summary>
        /// Compiles the asset anew on each call. The key is formed from the same parts as the
        /// game's file name, so a difference in naming between compiler and loader fails the test
        /// here.
        /// </summary>
        byte[] Read(string prefix, string model, string file) =>
            workspace.Assets.Find(Asset.KeyOf(prefix, file.ToCharacterModelName(model)))!.Compile();
    }
}
