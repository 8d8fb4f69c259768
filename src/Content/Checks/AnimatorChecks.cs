using Kelvarin.Data;
using Kelvarin.Engine;

namespace Kelvarin.Content;

/// <summary>Whether clips find what they move and call, and whether the methods that wait for a call get one.</summary>
sealed class AnimatorChecks : ITreeCheck
{
    public void Check(Workspace workspace, TreeAsset asset, Node root)
    {
        foreach (var node in root.All())
            foreach (var component in node.Components)
                if (component.Instance is Animator { Controller: { } controller })
                    foreach (string fault in Faults(node.Instance!, controller).Distinct()) workspace.Problems.Add(component.Location, fault);
    }

    static IEnumerable<string> Faults(SceneObject at, AnimatorController controller)
    {
        var clips = controller.States.Select(state => state.Clip).OfType<AnimationClip>().ToArray();
        foreach (var clip in clips)
        {
            foreach (var track in clip.Tracks)
            {
                var moved = track.Path.Length == 0 ? at : at.Find(track.Path);
                if (moved is null) yield return $"{controller.Name} moves \"{track.Path}\", which isn't below {at.Name}";
                else if (track.Component.Length > 0 && !moved.Components.Any(c => StoredType.Find(track.Component)!.Type.IsInstanceOfType(c)))
                    yield return $"{controller.Name} moves {track.Component}.{track.Member}, but {moved.Name} has no {track.Component}";
            }
            foreach (var call in clip.Events)
                if (!at.Components.Any(c => ClipCalls.NamesOf(c.GetType()).Contains(call.Method)))
                    yield return $"{controller.Name} calls {call.Method}, which no component on {at.Name} offers";
        }
        foreach (var component in at.Components)
            foreach (string method in ClipCalls.NamesOf(component.GetType()))
                if (!clips.Any(clip => clip.Events.Any(call => call.Method == method)))
                    yield return $"{component.GetType().Name} waits for a call of {method}: add <call at=\"…\" method=\"{method}\"/> to a clip of {controller.Name}";
    }
}
