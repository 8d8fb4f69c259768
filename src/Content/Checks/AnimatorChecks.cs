/*
 * Compares the clips of each animator and clip player in a tree with the object it sits on, in
 * both directions: tracks must find targets, calls need a receiver, and required calls must be
 * made. Check takes the controller from each component instance and records what Validate yields
 * at that component's location. Validate is an iterator, so its searches run only while Check
 * enumerates it.
 */
using Kelvarin.Data;
using Kelvarin.Engine;

namespace Kelvarin.Content;

/// <summary>Checks that clips find what they move and call, and that every required clip call is made by some clip.</summary>
sealed class AnimatorChecks : ITreeCheck
{
    public void Check(Workspace workspace, TreeAsset asset, Node root)
    {
        foreach (var component in root.All().SelectMany(node => node.Components))
        {
            // A component without an instance or without a controller matches neither pattern and
            // gives no problems.
            var problems = component.Instance switch
            {
                Animator { Controller: { } controller } animator => Validate(animator.Object, controller, animator.LateReceiver),
                ClipPlayer { Controller: { } controller } player => Validate(player.Object, controller, ""),
                _ => [],
            };
            foreach (string problem in problems) workspace.Problems.Add(component.Location, problem);
        }
    }

    static IEnumerable<string> Validate(SceneObject at, AnimatorController controller, string lateReceiver)
    {
        var clips = controller.States.Select(state => state.Clip).OfType<AnimationClip>().ToArray();
        foreach (var track in clips.SelectMany(clip => clip.Tracks).Where(track => !track.IsOptional))
            if (ClipTargets.Find(at, track, out string problem).Count == 0) yield return $"{controller.Name} can't move {track}: {problem}";

        var receivers = at.Components.Select(component => component.GetType()).ToList();
        // The late receiver is not among the components found here, so it joins the list by its
        // type and is then held to both call tests below.
        if (StoredType.Find(lateReceiver) is { } late) receivers.Add(late.Type);
        else if (lateReceiver != "")
            yield return $"there is no component {lateReceiver}.{Spelling.Suggest(lateReceiver, StoredType.Names)}";

        var calls = clips.SelectMany(clip => clip.Events).ToArray();
        var offered = receivers.SelectMany(ClipCalls.NamesOf);
        // Except also drops duplicates, so a method that several events call is reported once.
        // Optional calls are left out here, yet they still satisfy a required call in the loop
        // below.
        foreach (string method in calls.Where(call => !call.IsOptional).Select(call => call.Method).Except(offered))
        {
            yield return $"{controller.Name} calls {method}, which no component on {at.Name} offers: "
                + $"add one, name the class that code adds in {nameof(Animator.LateReceiver)}, or make the call optional";
        }
        foreach (var receiver in receivers)
        {
            foreach (string method in ClipCalls.RequiredBy(receiver).Except(calls.Select(call => call.Method)))
            {
                yield return $"{receiver.Name} waits for a call of {method}: "
                    + $"add <call at=\"…\" method=\"{method}\"/> to a clip of {controller.Name}";
            }
        }
    }
}
