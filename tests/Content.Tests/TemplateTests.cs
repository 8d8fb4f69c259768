/*
 * Compiles templates, parts, scenes and animators written as XML, reads them back as live objects
 * and checks values, bindings and messages. NameBox, Strict and Counting are components made for
 * these tests: they exercise binding by id, validation with clip calls, and checks on children and
 * sounds. Write adds a palette and a common set of parts to the given files and opens a Workspace;
 * ProblemsOf compiles every asset and returns the problems as text. Tests that read objects create
 * a World first and resolve links through a callback.
 */
using Kelvarin.Data;
using Kelvarin.Engine;
using Kelvarin.Rules;

namespace Kelvarin.Content.Tests;

partial class NameBox : Component
{
    /// <summary>
    /// A stored member is bound to the object whose id equals the field's name, underscore
    /// included. Being non-nullable, it is reported as unbound if no such object is found.
    /// </summary>
    [Stored] TextField _nameInput;
    [Stored] Button _confirmBtn;
    /// <summary>
    /// Nullable, so it may stay unbound without a problem.
    /// </summary>
    [Stored] Label? _hint;
    /// <summary>
    /// Takes every object with this id, in order, which is how the repeated objects of the choices
    /// part end up in one array.
    /// </summary>
    [Stored] Toggle[] _choices;
    [Stored] SceneObject _row;
    /// <summary>
    /// Keeps 0.3 unless a template writes another value.
    /// </summary>
    [Stored] public float Fade = 0.3f;

    public TextField NameInput => _nameInput;
    public Button Confirm => _confirmBtn;
    public Label? Hint => _hint;
    public Toggle[] Choices => _choices;
    public SceneObject Row => _row;
}

partial class Strict : Component, IContentValidator
{
    /// <summary>
    /// Each sentence returned here is reported as a problem of the template that holds the
    /// component.
    /// </summary>
    public IEnumerable<string> Validate()
    {
        if (Object.ChildCount < 2) yield return "needs two children";
    }

    /// <summary>
    /// Marks a method that a clip is expected to call. An Animator beside this component whose
    /// clips never call it is reported.
    /// </summary>
    [ClipCall] public void OnShown() { }
}

[Child<Label>(0, 0)]
partial class Counting : Component
{
    /// <summary>
    /// The number refers to a child of the bound object, not of this component's own: the object
    /// bound to _bar needs an Image on its child 1.
    /// </summary>
    [Stored, Child<Image>(1)] SceneObject? _bar;
    /// <summary>
    /// The names are checked against the existing sounds, so an unknown one is a mistake in the
    /// template.
    /// </summary>
    [Stored, Sound] string[] _sounds = [];
}

public sealed class TemplateTests : IDisposable
{
    readonly string _folder = Directory.CreateTempSubdirectory("templates").FullName;

    public void Dispose() => Directory.Delete(_folder, true);

    /// <summary>
    /// The palette and parts are written first, so a test could replace them by passing the same
    /// path. The workspace is opened last, when all files are there.
    /// </summary>
    Workspace Write(params ReadOnlySpan<(string File, string Text)> files)
    {
        Add(Palette.File, "Lamp #FFB454");
        // Several tests rest on these defaults: text is 30 high when plain and 60 when big, and
        // any other look matches no <set> and is refused. In choices, i counts from 0, so the
        // second toggle starts switched on.
        Add("parts/all.xml", """
            <parts>
              <part name="text" text="" look="plain">
                <set if="{look} = big" size="60"/><set if="{look} = plain" size="30"/>
                <object><Label Text="{text}" FontSize="{size}"/></object>
              </part>
              <part name="button" text="" color="white">
                <object size="300 100"><Image Color="{color}"/><Button/><UiInteractAudio/><text id="label" text="{text}"/><slot/></object>
              </part>
              <part name="input"><object size="300 100"><TextField TextComponent="written"/><text id="written"/></object></part>
              <part name="choices" of="">
                <object size="600 100"><HorizontalLayoutGroup/>
                  <object each="{of}" id="_choices" size="100"><Image/><Toggle IsOn="{i = 1}"/><UiInteractAudio/></object></object>
              </part>
            </parts>
            """);
        foreach (var (file, text) in files) Add(file, text);
        return new Workspace(new ContentFolder(_folder));

        void Add(string file, string text)
        {
            string path = Path.Combine(_folder, file);
            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            File.WriteAllText(path, text);
        }
    }

    /// <summary>
    /// Compiling goes on after a failure, so a mistake that also disturbs other assets shows up as
    /// extra entries.
    /// </summary>
    static string[] ProblemsOf(Workspace workspace)
    {
        foreach (var asset in workspace.Assets.All) workspace.Problems.Try(() => asset.Compile());
        return [.. workspace.Problems.All.Select(problem => problem.ToString())];
    }

    [Fact]
    public void Particle_values_have_short_forms()
    {
        var workspace = Write(("templates/Effect.xml", """
            <template name="Effect" world="yes">
              <ParticleSystem StartSpeed="-3..-1" StartSize="0:0 1:2 .. 0:1 1:4" StartColor="#FF0000|#0000FF"
                              SizeOverLifetime="1..3 * 0:1 1:0" ColorOverLifetime="0:white 1:white/0%">
                <Emission Bursts="0 24|0.3 8..12 3"/>
              </ParticleSystem>
            </template>
            """));
        Assert.Empty(ProblemsOf(workspace));

        using var world = new World(new ManualTime());
        var system = ObjectMapReader.Read(workspace.Assets.Find("pfb.effect")!.Compile(), null, (_, _) => null).Get<ParticleSystem>()!;
        // The second argument picks a point between the two ends of a range. Speed is halfway from
        // -3 to -1, so -2. The size curves reach 2 and 4 at time 1, and halfway is 3. For the size
        // over lifetime, the upper end 3 is multiplied by the curve's 0.5 at half time, giving
        // 1.5.
        Assert.Equal(
            (-2, 3, 1.5f), (system.StartSpeed.At(0, 0.5f), system.StartSize.At(1, 0.5f), system.SizeOverLifetime!.Size.At(0.5f, 1)));
        // A bar between colours means one or the other: below one half it is pure red, above it
        // pure blue, never a mixture.
        Assert.Equal((new Color(1, 0, 0), new Color(0, 0, 1)), (system.StartColor.At(0, 0.49f), system.StartColor.At(0, 0.51f)));
        // Alpha falls from 1 to 0 over the lifetime, so at 0.75 a quarter is left.
        Assert.Equal(0.25f, system.ColorOverLifetime!.Color.At(0.75f, 0).A);
        // A burst is written as time, count and cycles. Cycles default to 1, and the count 8..12
        // is a range whose upper end is 12.
        Assert.Equal([(0f, 24f, 1), (0.3f, 12f, 3)],
            system.Emission!.Bursts.Select(burst => (burst.Time, burst.Count.Max, burst.CycleCount)));
    }

    [Fact]
    public void Values_with_members_are_elements()
    {
        var workspace = Write(("templates/Comet.xml", """
            <template name="Comet" world="yes">
              <SkinnedMeshRenderer><LocalBounds Center="0 1 0" Extents="1 2 3"/></SkinnedMeshRenderer>
              <TrailRenderer>
                <WidthCurve Keys="0 0 1 1|1 1 1 1" After="BackAndForth"/>
                <ColorGradient Colors="0 #FF0000|0.5 #0000FF" IsStepped="yes"/>
              </TrailRenderer>
            </template>
            """));
        Assert.Empty(ProblemsOf(workspace));

        using var world = new World(new ManualTime());
        var comet = ObjectMapReader.Read(workspace.Assets.Find("pfb.comet")!.Compile(), null, (_, _) => null);
        // The upper corner is centre plus extents: (0+1, 1+2, 0+3).
        Assert.Equal(new(1, 3, 3), comet.Get<SkinnedMeshRenderer>()!.Bounds.Max);
        var trail = comet.Get<TrailRenderer>()!;
        // The curve rises straight from 0 to 1 and then runs back and forth, so 1.25 reads like
        // 0.75. The stepped gradient stays red until its next key at 0.5.
        Assert.Equal((0.75f, new Color(1, 0, 0)), (trail.WidthCurve!.At(1.25f), trail.ColorGradient!.At(0.4f)));
    }

    [Theory]
    [InlineData("""<ParticleSystem Emission="1e9"/>""", "write at most 100000")]
    [InlineData("""<ParticleSystem StartSpeed="NaN"/>""", "is not finite")]
    [InlineData("""<ParticleSystem StartSize="1..2..3"/>""", "a range has two ends")]
    [InlineData("""<PostProcessVolume Profile="nothing"/>""", "there is no post-processing profile")]
    public void Mistakes_in_effects_are_reported(string component, string message)
    {
        var workspace = Write(("templates/Effect.xml", $"""<template name="Effect" world="yes">{component}</template>"""));
        Assert.Contains(ProblemsOf(workspace), problem => problem.Contains(message));
    }

    /// <summary>
    /// Covers both directions of a part: values passed in by the caller, and the caller's own
    /// elements. &lt;Button PressedScale="0.9"/&gt; sets the Button the part already has,
    /// label.FontSize reaches the object with the id label inside it, and the &lt;text&gt; goes
    /// into the slot.
    /// </summary>
    [Fact]
    public void Members_find_their_objects_and_parts_take_what_the_caller_says()
    {
        var workspace = Write(
            ("templates/Row.xml", """<template name="Row" size="300 100"/>"""),
            ("templates/Box.xml", """
                <template name="Box" active="no">
                  <input id="_nameInput" at="top left" margin="10 20"/>
                  <button id="_confirmBtn" text="好" label.FontSize="50" at="right" color="Lamp"><Button PressedScale="0.9"/>
                    <text text="{0}枚" look="big"/></button>
                  <choices of="一|二|三"/>
                  <NameBox _row="@Row"/>
                </template>
                """));
        Assert.Empty(ProblemsOf(workspace));

        using var world = new World(new ManualTime());
        // Stands for the linked template, so the test can tell by identity that _row received what
        // the callback returned for pfb.row.
        var row = new SceneObject("pfb.row");
        var root = ObjectMapReader.Read(workspace.Assets.Find("pfb.box")!.Compile(), null, (key, _) => key == "pfb.row" ? row : null);
        var box = root.Get<NameBox>()!;
        // Fade isn't written in the template and must come back with the value from its field
        // initializer.
        Assert.Equal((false, 0.3f, row), (root.IsActive, box.Fade, box.Row));
        Assert.Same(root.Find("_nameInput")!.Get<TextField>(), box.NameInput);
        Assert.Null(box.Hint);
        Assert.Equal([false, true, false], box.Choices.Select(choice => choice.IsOn));
        Assert.Equal((0.9f, Color.Parse("#FFB454")), (box.Confirm.PressedScale, box.Confirm.Get<Image>()!.Color));
        // The part's own label takes 50 in place of the plain 30, and the text in the slot has 60
        // from look="big".
        Assert.Equal([50f, 60f], box.Confirm.Object.GetAllInChildren<Label>().Select(label => label.FontSize));
        // A number in braces is left in the text for later formatting, while an unknown name such
        // as {who} is an error. The slot leaves no object of its own, so its content is child 1
        // after the label.
        Assert.Equal("{0}枚", box.Confirm.Object.Child(1).Get<Label>()!.Text);

        var (rect, parent) = (box.NameInput.RectTransform, new SceneObject("screen").Add<RectTransform>());
        parent.Size = new(1000, 500);
        root.SetParent(parent.Object);
        // Positions count from the middle of the 1000 by 500 parent. Adding 500 and 250 moves the
        // zero to its lower left corner, where the left edge must lie at 10 and the top edge at
        // 500 - 20 = 480.
        Assert.Equal(new System.Numerics.Vector2(10, 500 - 20),
            new(rect.Rect.X + rect.Position.X + 500, rect.Rect.YMax + rect.Position.Y + 250));
    }

    /// <summary>
    /// Both boxes find their required members at the top of the page. The hint stands beside the
    /// object around the first box, but in another branch for the second, whose Hint stays null
    /// without a problem.
    /// </summary>
    [Fact]
    public void A_nullable_member_finds_its_object_beside_it_but_not_in_another_part_of_the_page()
    {
        var workspace = Write(("templates/Page.xml", """
            <template name="Page">
              <input id="_nameInput"/><button id="_confirmBtn"/><choices of="一|二"/><object id="_row"/>
              <object><text id="_hint" text="旁边"/><object><NameBox/></object></object>
              <object><object><NameBox/></object></object>
            </template>
            """));
        Assert.Empty(ProblemsOf(workspace));

        using var world = new World(new ManualTime());
        var page = ObjectMapReader.Read(workspace.Assets.Find("pfb.page")!.Compile(), null, (_, _) => null);
        Assert.Equal(["旁边", null], page.GetAllInChildren<NameBox>().Select(box => box.Hint?.Text));
    }

    /// <summary>
    /// Each source is put into a template of its own and must lead to the given words. The long
    /// text has 8 wide characters at size 30: a width of 60 fits two of them, so four rows are
    /// needed and a height of 40 is too small.
    /// </summary>
    [Fact]
    public void Every_mistake_is_told_with_its_line_and_its_mend()
    {
        (string Source, string Told)[] mistakes =
        [
            ("<buton/>", "there is no part <buton>. Did you mean \"button\"?"),
            ("<button txt=\"a\"/>", "<button> has no \"txt\". Did you mean \"text\"?"),
            ("<button color=\"Lmap\"/>", "there is no colour \"Lmap\""),
            ("<button Interactible=\"no\"/>", "nothing on <button> has a member \"Interactible\". Did you mean \"Interactable\"?"),
            ("<text text=\"a\" look=\"bgi\"/>", "look=\"bgi\" is not a valid value for <text>: write plain, big"),
            ("<text text=\"{who}\"/>", "there is no parameter {who}"),
            ("<Lable/>", "there is no component Lable. Did you mean \"Label\"?"),
            ("<Slider Value=\"much\"/>", "expected a number, found \"much\""),
            ("<Slider FillRect=\"fill\"/>", "nothing here has the id \"fill\""),
            ("<NameBox _confirmBtn=\"none\" _choices=\"none\" _row=\"none\"/>",
                "NameBox._nameInput is unbound: give a TextField the id \"_nameInput\""),
            ("<object><ListView><Templates><ListTemplate Template=\"@Other\"/></Templates></ListView></object>",
                "there is no template \"Other\""),
            ("<object><ListView><Templates><ListTemplate Template=\"@Bad\"/></Templates></ListView></object>", "Bad refers to itself"),
            ("<text text=\"很长很长的一句话\" size=\"60 40\"/>", "needs a height of"),
            ("<object size=\"20\"><Button/></object>", "too small for a finger"),
            ("<object><Button/></object>", "a press on this Button makes no sound"),
            ("<Strict/>", "needs two children"),
            ("<object><Animator Controller=\"show\"/><Strict/></object>", "Strict waits for a call of OnShown"),
            ("<Counting/><object><object name=\"plain\"/></object>", "Counting finds its Label as child 0 of object, but found plain"),
            ("<Counting/><button id=\"_bar\"/>", "Counting finds its Image through child 1 of _bar, which has only 1"),
            ("<Counting _sounds=\"ding\"/>", "there is no sound \"ding\""),
            ("<text>你好</text>", "text between <text> and </text>"),
            ("<button><text slot=\"foot\"/></button>", "<button> has no slot \"foot\""),
            ("<object size=\" \"/>", "write width and height"),
            ("<object tag=\"Plaier\"/>", "there is no tag"),
            ("<node><SpriteRenderer SortingLayer=\"Actr\"/></node>", "there is no sorting layer"),
            ("<object><Image/><Label/></object>", "already has the component Image"),
            ("<object><Button Colors=\"none\"/></object>", "can't be null"),
            ("<object><VerticalLayoutGroup/><text at=\"left\"/></object>", "lays out its children"),
            ("<text text=\"很长很长的一句话\" size=\"60 40\" overflows=\"no\"/>", "needs a height of"),
            ("<button", "invalid XML"),
        ];
        foreach (var (source, told) in mistakes)
        {
            // Every round overwrites Bad.xml and opens a new workspace, so no mistake carries over
            // to the next. The clip in show.xml calls nothing, which is what leaves Strict waiting
            // for OnShown.
            var workspace = Write(("templates/Bad.xml", $"<template name=\"Bad\">\n{source}\n</template>"),
                ("animators/show.xml", """<animator><clip name="in" length="1"/></animator>"""));
            // Only the file is checked, not the line, because unclosed XML may be noticed farther
            // down. Further problems are allowed here; that a mistake is told just once is tested
            // separately.
            Assert.Contains(ProblemsOf(workspace),
                problem => problem.StartsWith("templates/Bad.xml:", StringComparison.Ordinal) && problem.Contains(told));
        }
    }

    /// <summary>
    /// These mistakes could easily cause follow-up messages. The misspelt &lt;buton&gt; carries the
    /// id that NameBox needs, yet no unbound member may be reported besides it. Likewise, a broken
    /// parts file must not make its users complain about a part they can't find.
    /// </summary>
    [Theory]
    [InlineData("scenes/bad.xml", "<scene name='bad'><object><Canvas/>\n<text text='很长很长的一句话' size='60 40'/></object></scene>",
        "needs a height of")]
    [InlineData("templates/Bad.xml",
        "<template name='Bad'><NameBox _nameInput='none' _choices='none' _row='none'/>\n<buton id='_confirmBtn'/></template>",
        "no part <buton>")]
    [InlineData("parts/more.xml", "<parts><part name='frame'><object/></part>\n</prats>", "invalid XML")]
    [InlineData("animators/bad.xml", "<animator>\n<clip name='a' loop='yes'/></animator>", "has no \"loop\"")]
    [InlineData("animators/bad.xml", "<animator><clip name='a'>\n<move Label.Text='0:1'/></clip></animator>", "can't move Label.Text")]
    [InlineData("materials/bad.xml", "<materials>\n<material name='a' shader='lid'/></materials>", "there is no shader")]
    public void One_mistake_gives_one_sentence(string file, string text, string told)
    {
        // Only the case with the broken parts file has a template using its part; for the others
        // the extra template is empty and must stay free of problems.
        string user = file.StartsWith("parts", StringComparison.Ordinal) ? "<frame/>" : "";
        string problem = Assert.Single(ProblemsOf(Write((file, text), ("templates/User.xml", $"<template name='User'>{user}</template>"))));
        // Each case has a line break just before its mistake, so the line is 2 throughout.
        Assert.StartsWith($"{file}:2: ", problem);
        Assert.Contains(told, problem);
    }

    [Fact]
    public void Animators_are_read_as_written()
    {
        var workspace = Write(("animators/flip.xml", """
            <animator triggers="go">
              <clip name="turn"><move path="card" Transform.Scale="0:1 0.2:0,1,1:OutQuad" Active="0:yes"/>
                <call at="0.3" method="OnEnd" number="2"/></clip>
              <state name="idle"><to to="turn" when="go"/></state>
              <state clip="turn"><to to="idle" after="1" fade="0.1"/></state>
            </animator>
            """));
        Assert.Empty(ProblemsOf(workspace));
        var flip = StoredObjects.Read<AnimatorController>(workspace.Assets.Find("aor.flip")!.Compile());
        var clip = flip.States[1].Clip!;
        // The second state has no name and takes that of its clip, which is also how the
        // transition to "turn" finds it. The clip has no length either: its last key is at 0.2,
        // but the call at 0.3 comes later and sets the length.
        Assert.Equal(("turn", 0.3f, "OnEnd"), (flip.States[1].Name, clip.Length, clip.Events[0].Method));
        // A key is written as time:value:easing. The three numbers fill x, y and z, and w stays 0.
        Assert.Equal(new ClipKey(0.2f, new System.Numerics.Vector4(0, 1, 1, 0), Ease.OutQuad), clip.Tracks[0].Keys[1]);
        Assert.Equal(("turn", "go"), (flip.States[0].Transitions[0].To, flip.States[0].Transitions[0].Conditions[0].Parameter));
    }

    /// <summary>
    /// Without any &lt;state&gt;, each clip still gets a state, in the order written. OnShown has
    /// no receiver in the template, but LateReceiver names Strict as one that comes later; Nobody
    /// is accepted because the call is optional.
    /// </summary>
    [Fact]
    public void Animator_files_have_parts_and_their_calls_may_be_optional_or_received_later()
    {
        var workspace = Write(("animators/spin.xml", """
            <animator>
              <part name="spin" by="90"><move Transform.Rotation="0:0 1:{by}"/><slot/></part>
              <clip each="left|right" name="{it}">
                <spin by="{90+i*90}"><call method="OnShown"/><call method="Nobody" optional="yes"/></spin>
              </clip>
            </animator>
            """), ("templates/Late.xml", "<template name='Late'><Animator Controller='spin' LateReceiver='Strict'/></template>"));
        Assert.Empty(ProblemsOf(workspace));
        var right = StoredObjects.Read<AnimatorController>(workspace.Assets.Find("aor.spin")!.Compile()).States[1].Clip!;
        // For "right" i is 1, so by is 90 + 1·90 = 180, and a single number for a rotation goes to
        // z. The two events come through the part's slot; the optional one is kept as well.
        Assert.Equal(("right", new System.Numerics.Vector4(0, 0, 180, 0), 2),
            (right.Name, right.Tracks[0].Keys[1].Value, right.Events.Length));
    }
}
