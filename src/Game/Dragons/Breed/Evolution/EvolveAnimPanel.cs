namespace Kelvarin.Game;

/// <summary>The animation in which a dragon becomes its next kind.</summary>
public sealed partial class EvolveAnimPanel : BreedOverlay
{
    [Stored] Image _appIcon, _newAppIcon;
    [Stored] Label _appName, _newAppName;

    readonly ActionAwaiter _awaiter = new();
    Action? _onCoverBack;

    /// <summary>Returns what to await for the animation's end.</summary>
    /// <param name="onCoverBack">Runs while the stage is covered.</param>
    public ActionAwaiter Display(int oldId, int newId, Action onCoverBack)
    {
        var window = BreedManager.Instance;
        _onCoverBack = onCoverBack;
        window.DragonCfg[oldId]!.ShowIn(_appIcon, _appName, AssetRoot);
        window.DragonCfg[newId]!.ShowIn(_newAppIcon, _newAppName, AssetRoot);
        Show();
        AudioManager.Play(AudioChannelType.Foreground, window.BreedCfg.EvolveAnimAudio);
        return _awaiter;
    }

    [ClipCall]
    public void OnCoverBack() => _onCoverBack?.Invoke();

    [ClipCall]
    public void OnAnimEnd()
    {
        Hide();
        _awaiter.Invoke();
    }
}
