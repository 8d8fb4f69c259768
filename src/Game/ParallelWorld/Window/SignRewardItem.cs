namespace Kelvarin.Game;

/// <summary>The eggs that a sign-in has brought.</summary>
public partial class SignRewardItem : Component
{
    [Stored] Label _eggNum;
    [Stored] Button _confirmBtn;

    protected override void OnCreate() => _confirmBtn.Clicked.Add(Object.GetInParents<ParallelWorldManager>()!.OnCheckRwdComplete);

    public void Display(int eggCount)
    {
        Object.IsActive = true;
        _eggNum.Text = $"×{eggCount}";
        AudioManager.Play(AudioChannelType.Foreground, "sound_reward");
    }
}
