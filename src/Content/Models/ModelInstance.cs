/*
 * Expands a template's call of a model into plain elements: a node that holds a mesh renderer and,
 * for a model with bones, a tree of bone nodes. ToNode resolves the source, finds the model,
 * checks the slots and then builds the children. Asking for the model's source can trigger its
 * whole reading, so a mistake inside the model may surface here.
 */
using Kelvarin.Data;
using Kelvarin.Engine;

namespace Kelvarin.Content;

/// <summary>Turns a template's &lt;model source="…"&gt; into a node with a renderer and a child object for each bone.</summary>
static class ModelInstance
{
    public const string ElementName = "model";

    /// <summary>The caller's contents go to the bone that their "slot" names, or else to the model's own object.</summary>
    public static Element ToNode(Element call, Scope scope, ModelLibrary models)
    {
        if (!call.Attributes.TryGetValue("source", out var written))
            throw new ContentException(call.Location, "say which model this is: source=\"…\"");
        var (name, location) = scope.Fill(written);
        var model = models.Find(name, location).Source;
        string[] bones = model.IsSkinned ? [.. model.Bones.Select(bone => bone.Name)] : [];
        // Checked first, because contents with an unknown slot would match neither a bone nor null
        // and be dropped silently. Without bones the list is empty, so a slot of any name is
        // refused, even "root".
        if (call.Children.FirstOrDefault(child => child["slot"] is { } slot && !bones.Contains(slot)) is { } lost)
        {
            string suggestion = Spelling.Suggest(lost["slot"]!, bones);
            throw new ContentException(lost.Location, $"the model \"{name}\" has no bone \"{lost["slot"]}\".{suggestion}");
        }

        // Bone names hold only letters, digits and "_", so spaces can separate them. Their order
        // is that of model.Bones, which starts with the root.
        Element[] own = model.IsSkinned
            ? [Create(nameof(SkinnedMeshRenderer), ("Mesh", $"{name}"), ("Material", $"{name}"), ("Bones", $"{string.Join(' ', bones)}"),
                ("RootBone", $"{bones[0]}")), BoneNode(0)]
            : [Create(nameof(MeshRenderer), ("Mesh", $"{name}"), ("Material", $"{name}"))];
        var attributes = call.Attributes.Where(attribute => attribute.Key != "source").ToDictionary();
        return call with { Name = "node", Attributes = attributes, Children = [.. own, .. ContentsOf(null)] };

        IEnumerable<Element> ContentsOf(string? slot) => call.Children.Where(child => child["slot"] == slot);

        Element Create(string element, params (string, FormattableString)[] values) => Element.Create(element, call.Location, [], values);

        Element BoneNode(int index)
        {
            var bone = model.Bones[index];
            // A bone's position counts from the model's origin, a node's from its parent: a bone
            // at y 1 under one at y 0.4 gets 0.6. Bone nodes get no turn or scale, so subtracting
            // is enough.
            var offset = bone.Position - (bone.Parent < 0 ? default : model.Bones[bone.Parent].Position);
            FormattableString position = $"{offset.X:0.####} {offset.Y:0.####} {offset.Z:0.####}";
            var component = Create(nameof(Bone), (nameof(Bone.Group), $"{bone.Group}"), (nameof(Bone.Link), $"{bone.Link}"),
                (nameof(Bone.IsMirrored), $"{(bone.IsMirrored ? "yes" : "no")}"), (nameof(Bone.RestPosition), position));
            // A parent's index is lower than its child's, so the recursion ends.
            var children = Enumerable.Range(0, model.Bones.Count).Where(child => model.Bones[child].Parent == index).Select(BoneNode);
            return Create("node", ("id", $"{bone.Name}"), ("position", position)) with
            {
                Children = [component, .. children, .. ContentsOf(bone.Name)],
            };
        }
    }
}
