namespace Kelvarin.Game;

/// <summary>One lesson in the list. It starts locked, and says then how to open it.</summary>
public sealed partial class QuestItem : AssetNodeWidget
{
    /// <summary>The tilt of an open lock, in degrees.</summary>
    const float _rotationZ = 25;

    [Stored] Label _titleText, _contentText;
    [Stored] Image _lockImg, _decorateImg;
    [Stored] Button _viewBtn, _startBtn;

    int _index;
    bool _isUnlocked;

    static DuelManager Manager => DuelManager.Current;

    /// <param name="index">Counts from 0.</param>
    public void Display(int index)
    {
        _index = index;
        Object.Name = $"Quest{index + 1}";
        var cfg = Manager.DuelCfg;
        _titleText.Text = cfg.Quests[index].Title;
        _contentText.Text = cfg.Quests[index].UnlockTip;
        _decorateImg.Sprite = cfg.DecorateImgs[index].LoadSprite(AssetRoot);
        _lockImg.Sprite = cfg.LockImgs[0].LoadSprite(AssetRoot);
    }

    /// <summary>The first lesson gives its cards without a choice, so it has nothing to look at.</summary>
    public void UnLock()
    {
        if (_isUnlocked) return;
        _isUnlocked = true;
        var cfg = Manager.DuelCfg;
        _lockImg.Sprite = cfg.LockImgs[1].LoadSprite(AssetRoot);
        _lockImg.Transform.LocalAngles = new(0, 0, _rotationZ);
        _contentText.Text = cfg.Quests[_index].Content;
        _startBtn.Object.IsActive = true;
        _startBtn.Clicked.Add(() => Manager.TutorialPanel.StartQuest(_index + 1));
        if (_index == 0) return;
        _viewBtn.Object.IsActive = true;
        _viewBtn.Clicked.Add(() => Manager.ViewCardPanel.Display(_index, false));
    }
}
