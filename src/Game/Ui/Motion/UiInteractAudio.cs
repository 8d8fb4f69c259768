namespace Kelvarin.Game;

/// <summary>Plays a sound when its element is pressed, unless the element is disabled.</summary>
public partial class UiInteractAudio : AssetNodeWidget, IPointerDown
{
    /// <summary>Empty where the press itself is silent, because what it does is heard.</summary>
    [Stored, Sound] string[] _clickAudios = [];

    Selectable? _selectable;
    int _audioIndex;

    protected override void OnWake() => _selectable = Get<Selectable>();

    public void OnPointerDown(PointerEvent e)
    {
        if (!AudioManager.IsReady || _selectable is { IsInteractable: false } || _audioIndex >= _clickAudios.Length) return;
        AudioManager.Play(AudioChannelType.Foreground, _clickAudios[_audioIndex]).Rewind();
    }

    /// <summary>Selects one of its sounds; an index out of range is ignored.</summary>
    public void SetAudioIndex(int index)
    {
        if ((uint)index < (uint)_clickAudios.Length) _audioIndex = index;
    }
}
