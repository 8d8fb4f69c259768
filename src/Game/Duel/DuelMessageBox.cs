namespace Kelvarin.Game;

/// <summary>The duel app's own question box. Awaiting a display returns the pressed button.</summary>
public sealed partial class DuelMessageBox : Widget
{
    [Stored] Label _boxTitle;
    [Stored] RadioGroup _group;
    [Stored] MutexShowItem _diaryReread;
    [Stored, Child<Button>(0), Child<Button>(1)] Transform _btnParent;

    ActionAwaiter<MessageBoxButton> _awaiter = new();

    protected override void OnCreate()
    {
        _btnParent.GetChildComponent<Button>(0)!.Clicked.Add(() => Answer(MessageBoxButton.Cancel));
        _btnParent.GetChildComponent<Button>(1)!.Clicked.Add(() => Answer(MessageBoxButton.Ok));
    }

    /// <summary>Asks whether to read a diary again from its beginning.</summary>
    public ActionAwaiter<MessageBoxButton> DisplayDiaryReread(int diaryId)
    {
        var diaries = Helper.getCfg<DiaryCfgs>(AssetRoot);
        Show();
        _group.NotifySelected(_diaryReread);
        _diaryReread.Get<Image>()!.Sprite = diaries[diaryId]!.RereadBkg.LoadSprite(AssetRoot);
        _boxTitle.Text = diaries.Strings.RereadTitle;
        return _awaiter = new();
    }

    void Answer(MessageBoxButton button)
    {
        Hide();
        _awaiter.Invoke(button);
    }
}
