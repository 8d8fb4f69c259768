/*
 * Turns the element tree of one model into flat lists of skins, blocks and bones. The constructor
 * does all the reading: ReadChildren and Read call each other down the tree, and Scatter repeats a
 * subtree for each of its sites. A Context is passed by value from parent to child, so an element
 * affects its descendants but not its siblings, while the lists and the text of GeometryKey grow
 * along the way. They are complete only when the constructor returns.
 */
using System.Globalization;
using System.Numerics;
using System.Text;
using Kelvarin.Data;
using Kelvarin.Engine;

namespace Kelvarin.Content;

/// <param name="Name">Unique in its model; the id of its object.</param>
/// <param name="Group">What clips call it.</param>
/// <param name="Parent">An index; -1 for the root.</param>
/// <param name="Position">In the engine's units, from the model's origin.</param>
sealed record ModelBone(string Name, string Group, int Parent, Vector3 Position, bool IsMirrored, int Link);

/// <summary>The skins, blocks and bones of one &lt;model&gt;, read but not yet meshed. The format is described in docs/models.md.</summary>
sealed class ModelSource
{
    /// <summary>
    /// Compared with the area of the outer circle in grid cells, whatever "from" and "arc" leave
    /// out: with spacing 1, a "to" of 35 gives about 3848 and passes, 36 gives about 4071 and
    /// fails.
    /// </summary>
    const int MaxSites = 4000;

    static readonly string[] CommonAttributes = ["at", "turn", "scale", "mirror", "bone", "pivot", "fill", "blend", "bare"];

    /// <summary>What an element inherits from those around it.</summary>
    readonly record struct Context(Matrix4x4 ToModel, int Bone, Skin? Skin, Color Fill, float Blend, bool IsBare);

    readonly PartOpener _parts;
    readonly Palette _palette;
    readonly StringBuilder _text = new();

    /// <exception cref="ContentException">At the first mistake.</exception>
    public ModelSource(OpenedElement model, PartOpener parts, Palette palette)
    {
        (_parts, _palette) = (parts, palette);
        var source = model.Element;
        source.AllowOnly("name", "origin", "density", "shader", "texture");
        Density = source.Positive("density", 1.5f);
        Record(source);
        ReadChildren(model, new(Matrix4x4.CreateTranslation(-source.Vector("origin")), 0, null, Color.White, 0, false));
        if (Skins.Find(skin => !skin.Solids.Any()) is { } empty)
            throw new ContentException(empty.Location, "this skin is empty: put a shape into it that isn't cut");
        if (Skins.Count + Blocks.Count == 0) throw new ContentException(source.Location, "this model is empty: put a <skin> into it");
    }

    public List<Skin> Skins { get; } = [];
    public List<Block> Blocks { get; } = [];

    /// <summary>Parents come before their children.</summary>
    public List<ModelBone> Bones { get; } = [new("root", "root", -1, default, false, 0)];

    /// <summary>It has bones besides the root.</summary>
    public bool IsSkinned => Bones.Count > 1;

    /// <summary>Pixels of paint for one unit.</summary>
    public float Density { get; }

    /// <summary>Everything but the paint that was read, with parts resolved: equal for models with equal meshes.</summary>
    public string GeometryKey => _text.ToString();

    /// <summary>
    /// The "&lt;" here and the "&gt;" of ReadChildren keep the nesting in the key, so a child and a
    /// sibling give different texts.
    /// </summary>
    void Record(Element element)
    {
        _text.Append('<').Append(element.Name);
        foreach (var (name, value) in element.Attributes) _text.Append(' ').Append(name).Append('=').Append(value.Text);
    }

    void ReadChildren(OpenedElement parent, Context context)
    {
        foreach (var child in _parts.Children(parent))
        {
            Read(child, context);
            // The flip applies after the child's own placement, so a child at x 5 appears again at
            // x -5 of its parent. The second reading adds its own shapes and bones: a bone "arm"
            // gains a twin "arm_2".
            if (child.Element.Flag("mirror")) Read(child, context with { ToModel = Matrix4x4.CreateScale(-1, 1, 1) * context.ToModel });
        }
        _text.Append('>');
    }

    void Read(OpenedElement opened, Context context)
    {
        var element = opened.Element;
        // Comes first because OwnAttributes throws on an unknown element, so the steps below meet
        // only known names.
        element.AllowOnly([.. OwnAttributes(element), .. CommonAttributes]);
        Record(element);
        if (element.Name == "skin")
        {
            // Place and bone carry on into a skin, but fill, blend and bare start anew. Inherit
            // runs afterwards, so the skin's own attributes still count.
            context = new(context.ToModel, context.Bone, new Skin(element), Color.White, 0, false);
            Skins.Add(context.Skin!);
        }
        context = Inherit(element, context);
        if (element.Name == "paint") AddPaint(opened, context);
        else if (element.Name == "scatter") Scatter(opened, context);
        else
        {
            if (element.Name == "block") Blocks.Add(new(element, context.ToModel, context.Fill, context.Bone));
            else if (Shape.Attributes.ContainsKey(element.Name)) context = context with { Bone = AddShape(element, context) };
            ReadChildren(opened, context);
        }
    }

    string[] OwnAttributes(Element element) => element.Name switch
    {
        PartOpener.Group => [],
        "skin" => Skin.Attributes,
        "paint" => ["through"],
        "block" => Block.Attributes,
        "scatter" => ["spacing", "from", "to", "arc", "seed", "pick"],
        _ when Shape.Attributes.TryGetValue(element.Name, out string[]? own) => [.. own, "cut"],
        _ => throw new ContentException(element.Location, $"there is no part or shape <{element.Name}>."
            + Spelling.Suggest(element.Name, _parts.PartNames.Concat(Shape.Attributes.Keys).Concat(["skin", "paint", "block", "scatter"]))),
    };

    Context Inherit(Element element, Context outer)
    {
        var scale = element.Vector("scale", 1);
        // A zero would flatten the space, and AddPaint relies on a matrix that can be inverted.
        // Negative factors pass and mirror.
        if (scale.X * scale.Y * scale.Z == 0) throw element.Mistake("scale", "must not be 0");
        var rotation = Matrix4x4.CreateFromQuaternion(Angles.ToRotation(element.Angles("turn")));
        // The leftmost matrix applies first: with scale 2, no turn and "at" 10, x 1 goes to 2,
        // then to 12, then into the outer space.
        var toModel = Matrix4x4.CreateScale(scale) * rotation * Matrix4x4.CreateTranslation(element.Vector("at")) * outer.ToModel;
        var fill = element.Attributes.TryGetValue("fill", out var color)
            ? ColorExpression.Read(color.Text, _palette, color.Location)
            : outer.Fill;
        var context = new Context(toModel, outer.Bone, outer.Skin, fill, element.Number("blend", outer.Blend),
            element.Flag("bare", outer.IsBare));
        if (context.Blend < 0) throw element.Mistake("blend", "must be 0 or more");
        return element["bone"] is null ? context : context with { Bone = AddBone(element, "bone", context, element.Vector("pivot"), 0) };
    }

    int AddBone(Element element, string attribute, Context context, Vector3 pivot, int link)
    {
        string group = element[attribute]!;
        // All is true for an empty text, hence the check of the length. A space would break the
        // list of names that ModelInstance writes.
        if (group.Length == 0 || !group.All(letter => char.IsAsciiLetterOrDigit(letter) || letter == '_'))
            throw element.Mistake(attribute, "must be a name of letters, digits and \"_\"");
        if (Bones.Count == MeshSkin.MaxBones)
            throw new ContentException(element.Location, $"a model can have at most {MeshSkin.MaxBones} bones");
        string name = group;
        // The group stays as written, while the third "arm" is named "arm_3".
        for (int number = 2; Bones.Exists(bone => bone.Name == name); number++) name = $"{group}_{number}";
        var position = ModelConventions.ToEngine(Vector3.Transform(pivot, context.ToModel));
        // The parent is in the list already, which keeps parents before children. The determinant
        // is negative after an odd number of flips, so two mirrors cancel out.
        Bones.Add(new(name, group, context.Bone, position, context.ToModel.GetDeterminant() < 0, link));
        return Bones.Count - 1;
    }

    /// <summary>Returns the bone that the shape's children ride on: the last link of a chain.</summary>
    int AddShape(Element element, Context context)
    {
        var shape = Shape.Read(element);
        List<int> bones = [];
        if (shape is LimbShape limb && element["chain"] is not null)
        {
            // The last joint gets no bone: four joints give three bones with links 0, 1 and 2,
            // each the child of the one before.
            foreach (var joint in limb.Joints[..^1])
            {
                context = context with { Bone = AddBone(element, "chain", context, joint.AsVector3(), bones.Count) };
                bones.Add(context.Bone);
            }
        }
        else bones.Add(context.Bone);
        // A cut is read from the shape itself, while fill, blend and bare may come from an
        // ancestor.
        SkinAround(element, context).Shapes.Add(new(shape, context.ToModel)
        {
            Color = context.Fill,
            Blend = context.Blend,
            IsCut = element.Flag("cut"),
            IsBare = context.IsBare,
            Bones = [.. bones],
        });
        return context.Bone;
    }

    void AddPaint(OpenedElement paint, Context context)
    {
        var skin = SkinAround(paint.Element, context);
        if (skin.Paint is not null) throw new ContentException(paint.Element.Location, "this skin has a <paint> already: join the two");
        // PaintAtlas works in the paint's own space and uses this inverse to take points of the
        // model there.
        Matrix4x4.Invert(context.ToModel, out var fromModel);
        skin.Paint = new(paint, fromModel, paint.Element.Flag("through"));
    }

    static Skin SkinAround(Element element, Context context) =>
        context.Skin ?? throw new ContentException(element.Location, $"<{element.Name}> must stand in a <skin>");

    /// <summary>
    /// Repeats the children on the points of a grid that lie in a ring. The nearest come first and so hide the others early.
    /// </summary>
    void Scatter(OpenedElement scatter, Context context)
    {
        var element = scatter.Element;
        float spacing = element.Positive("spacing"), inner = element.Number("from"), outer = element.Positive("to");
        if (MathF.PI * MathF.Pow(outer / spacing, 2) > MaxSites) throw element.Mistake("spacing", $"must give at most {MaxSites} copies");
        // With "to" 10 and spacing 4 the steps run from -2 to 2. Of the 25 grid points the four
        // corners, 11.3 away, fall outside the ring.
        var steps = Enumerable.Range(-(int)(outer / spacing), 2 * (int)(outer / spacing) + 1);
        float halfArc = element.Positive("arc", 360) / 2;
        var sites = steps.SelectMany(x => steps.Select(z => new Vector3(x, 0, z) * spacing))
            .Where(site => site.Length() >= inner && site.Length() <= outer && Angles.Between(site, Vector3.UnitZ) <= halfArc);
        // All sites share one seeded generator and OrderBy keeps ties in grid order, so the same
        // source gives the same copies. Another number or order of draws would change the copies
        // that follow.
        var random = new Random((int)element.Number("seed"));
        string[] choices = (element["pick"] ?? "").Split('|', StringSplitOptions.TrimEntries);
        foreach (var site in sites.OrderBy(site => site.Length()))
        {
            // "far" runs from 0 in the middle to 1 at the rim. Without "pick", Split still gives
            // one entry, so Next has something to choose from.
            var scope = scatter.Scope.With("it", choices[random.Next(choices.Length)]).With("far", Text(site.Length() / outer));
            foreach (string name in (string[])["a", "b", "c"]) scope = scope.With(name, Text(random.NextSingle()));
            // A bone among the children is made anew for each copy and counts towards
            // MeshSkin.MaxBones.
            ReadChildren(scatter with { Scope = scope }, context with { ToModel = Matrix4x4.CreateTranslation(site) * context.ToModel });
        }

        // With a decimal comma, ModelAttributes would read one number as two.
        static string Text(float number) => number.ToString("0.000", CultureInfo.InvariantCulture);
    }
}
