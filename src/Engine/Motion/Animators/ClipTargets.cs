using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>Resolves what a track animates, for animators and for the content checks.</summary>
public static class ClipTargets
{
    /// <summary>The object or the components below the root that the track addresses; empty, with the reason, if there are none.</summary>
    public static IReadOnlyList<Destroyable> Find(SceneObject root, ClipTrack track, out string problem)
    {
        if ((track.Path.Length == 0 ? root : root.Find(track.Path)) is not { } at)
        {
            problem = $"there is no object \"{track.Path}\" below {root.Name}";
            return [];
        }
        if (track.Bone.Length > 0)
        {
            var bones = at.GetAllInChildren<Bone>();
            var groups = bones.Select(static bone => bone.Group).Distinct();
            problem = $"{at.Name} has no bone \"{track.Bone}\".{Spelling.Suggest(track.Bone, groups)}";
            return bones.FindAll(bone => bone.Group == track.Bone);
        }
        problem = $"{at.Name} has no {track.Component}";
        return FindOn(at, track.Component) is { } target ? [target] : [];
    }

    static Destroyable? FindOn(SceneObject at, string component)
    {
        if (component.Length == 0) return at;
        if (component == ClipTrack.Material) return (Component?)at.Get<Graphic>() ?? at.GetInChildren<Renderer>();
        return StoredType.Find(component)?.Type is { } type ? at.Components.FirstOrDefault(type.IsInstanceOfType) : null;
    }
}
