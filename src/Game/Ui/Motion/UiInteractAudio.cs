namespace Kelvarin.Game;

/// <summary>Is heard when its element is pressed, unless that is disabled.</summary>
public partial class UiInteractAudio : AssetNodeWidget, IPointerDown
{
    [Stored, Sound] string[] _clickAudios = [];

    Selectable? _selectable;
    int _audioIndex;

    protected override void OnWake() => _selectable = Get<Selectable>();

    public void OnPointerDown(PointerEvent e)
    {
        if (!AudioManager.IsReady || _selectable is { IsInteractable: false } || _audioIndex >= _clickAudios.Length) return;
        AudioManager.Play(AudioChannelType.Foreground, _clickAudios[_audioIndex]);
    }

    /// <summary>Chooses one of its sounds. One that there isn't changes nothing.</summary>
    public void SetAudioIndex(int index)
    {
        if ((uint)index < (uint)_clickAudios.Length) _audioIndex = index;
    }
}
