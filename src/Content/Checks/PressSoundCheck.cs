using Kelvarin.Engine;
using Kelvarin.Game;

namespace Kelvarin.Content;

/// <summary>Reports buttons, toggles and selectable items that say nothing about the sound of a press.</summary>
sealed class PressSoundCheck : ITreeCheck
{
    public void Check(Workspace workspace, TreeAsset asset, Node root)
    {
        foreach (var node in root.All())
        {
            if (node.Components.Find(component => IsPressed(component.Instance)) is not { } control) continue;
            if (node.Components.Exists(component => component.Instance is UiInteractAudio)) continue;
            workspace.Problems.Add(
                control.Location,
                $"a press on this {control.Type} makes no sound: add <UiInteractAudio _clickAudios=\"sound_tap\"/>, "
                + "or <UiInteractAudio/> if what it does is heard");
        }
    }

    /// <summary>Text fields, sliders and sticks are held or dragged rather than pressed.</summary>
    static bool IsPressed(Component? component) => component is Selectable and not (TextField or Slider or Game.Fight.VirtualJoystick);
}
