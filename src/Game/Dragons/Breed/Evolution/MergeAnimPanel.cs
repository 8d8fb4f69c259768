namespace Kelvarin.Game;

/// <summary>The animation in which two dragons become a dragon ball.</summary>
public sealed partial class MergeAnimPanel : BreedOverlay
{
    [Stored] Image _leftIcon, _rightIcon;
    [Stored] Label _leftName, _rightName;

    Action? _onCoverBack, _onAnimEnd;

    /// <param name="onCoverBack">Runs while the stage is covered.</param>
    public void Display(int leftId, int rightId, Action onCoverBack, Action onAnimEnd)
    {
        var window = BreedManager.Instance;
        (_onCoverBack, _onAnimEnd) = (onCoverBack, onAnimEnd);
        window.DragonCfg[leftId]!.ShowIn(_leftIcon, _leftName, AssetRoot);
        window.DragonCfg[rightId]!.ShowIn(_rightIcon, _rightName, AssetRoot);
        Show();
        AudioManager.Play(AudioChannelType.Foreground, window.BreedCfg.MergeAnimAudio);
    }

    [ClipCall]
    public void OnCoverBack() => _onCoverBack?.Invoke();

    [ClipCall]
    public void OnAnimEnd()
    {
        Hide();
        _onAnimEnd?.Invoke();
    }
}
