namespace Kelvarin.Game;

/// <summary>The farewell to a released dragon. Its only way out is the home page.</summary>
public sealed partial class BreedUninstallFinish : Frame
{
    const float LoadingTime = 3;

    [Stored] public Label NameText;
    [Stored] public Image HeadImage, LoadingIcon;
    [Stored] public AwaitableButton UninstallFinishBnt;
    [Stored] public SceneObject LoadUninstallGo;
    [Stored] SceneObject _farewell;
    [Stored] Label _rewardText;
    [Stored, Sound] string _sound = "";
    [Stored] Image _sky;

    /// <summary>Loaded only when it is shown: it is as large as the screen, and would slow down every opening of the scene.</summary>
    [Stored, Sprite] string _skySprite = "";

    public override Action? BackAction => null;
    public override Action? EnterAction => KeyFocus.DefaultAction(Object);

    public void Display(string dragonName, Sprite sprite)
    {
        NameText.Text = dragonName;
        HeadImage.Sprite = sprite;
        _sky.Sprite = _skySprite.LoadSprite(AssetRoot);
        Show();
    }

    public void ShowReward(int dataExp) => _rewardText.Text = $"+{dataExp}";

    protected override void OnEnable()
    {
        base.OnEnable();
        AudioManager.Play(AudioChannelType.Foreground, _sound);
        ShowProgress(true);
        LoadingIcon.FillAmount = 0;
        LoadingIcon.FillTo(1, LoadingTime).Ease(Ease.Linear).OnComplete(Finish);
    }

    void ShowProgress(bool isRunning)
    {
        LoadUninstallGo.IsActive = isRunning;
        UninstallFinishBnt.Object.IsActive = !isRunning;
        _farewell.IsActive = !isRunning;
    }

    async void Finish()
    {
        ShowProgress(false);
        await UninstallFinishBnt;
        LoadScene.Load(LoadScene.MainScene);
    }
}
