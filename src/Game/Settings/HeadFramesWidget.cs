using NetMsg.Player;
using NetMsg.Setting;

namespace Kelvarin.Game;

/// <summary>The pages of head frames. An earned frame's first selection collects its reward, and later ones put it on.</summary>
public partial class HeadFramesWidget : Widget
{
    [Stored] ListView _loopList;
    [Stored] Button _leftArrow, _rightArrow;
    [Stored] Label _pageNum, _frameDesc;
    [Stored] SceneObject _frameHint;

    SetManager _manager = null!;
    int _pageIndex;

    /// <summary>The page in view. Setting it scrolls there; a page that doesn't exist is ignored.</summary>
    public int PageIndex
    {
        get => _pageIndex;
        set
        {
            if (value < 0 || value >= TotalPageCount) return;
            _pageIndex = value;
            _loopList.SnapTo(value);
        }
    }

    public int TotalPageCount => (Frames.Length + FramePageItem.MaxCapacity - 1) / FramePageItem.MaxCapacity;

    FrameCfg[] Frames => _manager.SetCfg.UsableFrames;

    protected override void OnCreate()
    {
        _manager = Object.GetInParents<SetManager>()!;
        _leftArrow.Clicked.Add(() => PageIndex--);
        _rightArrow.Clicked.Add(() => PageIndex++);
        _loopList.NearestChanged.Add(page => OnSnapChanged(page.Index));
    }

    protected override void OnWake()
    {
        base.OnWake();
        _loopList.Begin<FramePageItem>(TotalPageCount, DisplayPage, page => page.Initialize(this));
        OnSnapChanged(0);
    }

    public void Refresh() => _loopList.Refresh();

    public async void OnFrameItemSelected(SetFrameItem item)
    {
        var setting = Player.Current.Setting;
        var frame = Frames[item.UsableIndex];
        var achievements = await setting.GetAchievementAsync().While(this.BeginRefresh());
        ShowDescription(Describe(frame, achievements));
        if (!setting.IsFrameUnlock(frame.FrameId)) return;
        if (!setting.IsFrameRwdGeted(frame.FrameId) && frame.ExtraReward.ToCompound() is { } due && !Player.Current.HasRoomFor(due))
        {
            FlyTip.Refuse(_manager.StrCfgs.NoRoomForStamina);
            // Only a selection asks, so the next tap has to select the frame again.
            World.Part<PointerEvents>().Select(null);
            return;
        }

        // Not scoped with While: the reward must be booked even if this window is gone by then.
        var result = await setting.ClickHeadFrame(frame.FrameId);
        var reward = result == ClickFrameResult.GetedReward ? frame.ExtraReward.ToCompound() : null;
        if (reward is not null) Player.Current.AddReward(reward);
        if (IsDestroyed) return;
        if (reward is not null) ShowRewardBox(reward);
        _manager.RefreshPlayerInfo();
    }

    public void OnFrameItemDeselect() => ShowDescription("");

    static void ShowRewardBox(CompoundReward reward) => SimpleMsgBox.Instance.DisplayReward(reward.Type, RewardDisplay.Of(reward));

    void DisplayPage(FramePageItem page, int pageIndex)
    {
        for (int slot = 0; slot < FramePageItem.MaxCapacity; slot++)
        {
            int index = pageIndex * FramePageItem.MaxCapacity + slot;
            var item = page.Item(slot);
            item.Object.IsActive = index < Frames.Length;
            if (index < Frames.Length) item.Display(index, Frames[index].FrameId, _manager.GetFrameSprite(Frames[index].FrameId));
        }
    }

    void OnSnapChanged(int pageIndex)
    {
        _pageIndex = pageIndex;
        _pageNum.Text = string.Format(_manager.StrCfgs.Fraction, pageIndex + 1, TotalPageCount);
        _leftArrow.Interactable = pageIndex > 0;
        _rightArrow.Interactable = pageIndex < TotalPageCount - 1;
    }

    void ShowDescription(string text)
    {
        _frameDesc.Text = text;
        _frameHint.IsActive = text == "";
    }

    string Describe(FrameCfg frame, Dictionary<AchievementType, int> achievements)
    {
        var texts = _manager.StrCfgs;
        string format = _manager.SetCfg.FrameDescFmt;
        if (frame.FrameId == 0) return string.Format(format, texts.UnlockByInit, texts.Null);

        int progress = Math.Min(achievements[frame.RequireAchiType], frame.RequireAchiTimes);
        string requirement = string.Format(_manager.AchiCfgs.AchievementDesc[frame.RequireAchiType], progress, frame.RequireAchiTimes);
        string rewardText = frame.ExtraReward.ToCompound() is { } reward
            ? $"{RewardDisplay.Of(reward).Name}{texts.MulSign} {reward.Amount}"
            : texts.Null;
        return string.Format(format, requirement, rewardText);
    }
}
