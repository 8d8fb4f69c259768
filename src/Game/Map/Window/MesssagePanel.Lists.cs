using NetMsg.Map;

namespace Kelvarin.Game;

// The daily quest and the list of monsters.
partial class MesssagePanel
{
    // One entry for each row of the list.
    [Stored] Button[] _dragonButton = [];
    [Stored] Image[] _dragonMapIcons = [], _rewardIcons = [];
    [Stored] Label[] _dragonLevels = [], _dragonState = [];

    /// <summary>Shown instead of an empty list.</summary>
    [Stored] SceneObject _searchHint;

    MapCfg.QuestRwd QuestReward => MapCfg.GetQuestReward(MapManager.AppLevel);

    FoodConfig QuestFood => Helper.getCfg<FoodCfgs>(AssetRoot)[QuestReward.FoodCfgId]!;

    public async void DisplayQuestBox()
    {
        Open(_questItem, MapCfg.DailyQuestTitle);
        var quest = await Player.Current.Map.GetQuestAsync().While(this.BeginRefresh());
        var icons = _questItem.Object.Child(0);
        for (int i = 0; i < icons.ChildCount; i++)
        {
            var icon = icons.Child(i);
            icon.IsActive = i < quest.Dragons.Count;
            if (!icon.IsActive) continue;
            int monster = quest.Dragons[i];
            icon.Get<Image>()!.Sprite = _mapManager.GetMonsterDragonMapImage(monster);
            icon.Child(0).IsActive = quest.IsBeaten(i);
            icon.Child(1).GetInChildren<Label>()!.Text = LevelOf(monster);
        }
        _questItem.Object.Child(2).Child(0).Get<Label>()!.Text = $"{QuestFood.Name}{StrCfg.MulSign}{QuestReward.Amount}";
    }

    /// <summary>A new day brings other monsters, also while the box shows them.</summary>
    public void RefreshQuestBox()
    {
        if (IsVisible && _group.LastSelected == _questItem) DisplayQuestBox();
    }

    /// <summary>Shows the quest's reward, and claims it.</summary>
    public void DisplayRwdBox()
    {
        Open(_rwdItem, MapCfg.QuestRwdTitle);
        _rwdItem.GetChildComponent<Image>(0)!.Sprite = QuestFood.Icon.LoadSprite(AssetRoot);
        _rwdItem.Object.Child(1).Child(0).Get<Label>()!.Text = $"{QuestFood.Name}{StrCfg.MulSign}{QuestReward.Amount}";
        Player.Current.Map.GetQuestReward();
        AudioManager.PlayNoWait(AudioChannelType.Foreground, "sound_reward");
    }

    string LevelOf(int monsterId) => string.Format(StrCfg.Level, _mapManager.MonsterCfgs[monsterId]!.Level);

    /// <summary>Shows the monsters around the player.</summary>
    public void DisplayDragons()
    {
        Open(_dragonsItem, MapCfg.MapDragonsTitle);
        var targets = Player.Current.Map.Info!.Targets;
        _searchHint.IsActive = targets.Count == 0;
        for (int i = 0; i < _dragonButton.Length; i++)
        {
            _dragonButton[i].Object.IsActive = i < targets.Count;
            if (i < targets.Count) FillRow(i, targets[i]);
        }
    }

    void FillRow(int row, TargetInfo target)
    {
        _dragonMapIcons[row].Sprite = _mapManager.GetMonsterDragonMapImage(target.Id);
        _dragonLevels[row].Text = LevelOf(target.Id);
        bool hasReward = target.Reward != TargetReward.None;
        _rewardIcons[row].Object.IsActive = hasReward;
        if (hasReward) _rewardIcons[row].Sprite = MapCfg.RewardIcos[(int)target.Reward - 1].LoadSprite(AssetRoot);

        var info = Player.Current.Map.Info!;
        double distance = MapDistance.Between(new(info.Longitude, info.Latitude), new(target.Longitude, target.Latitude));
        bool isTripTarget = target.Id == info.CurrentTarget;
        bool isInReach = distance < MapCfg.UnitRange || isTripTarget && info.RoamTimeStamp <= Gate.ServerTime;
        _dragonState[row].Text = isInReach ? MapCfg.FightText : isTripTarget ? MapCfg.RoamingText : MapCfg.RoamText;
        _dragonButton[row].Clicked.Clear();
        _dragonButton[row].Clicked.Add(() =>
        {
            Hide();
            if (isInReach) _mapManager.BeginFight(target.Id);
            else _roamPanel.RepConfirmRoam(target.Id, (float)distance);
        });
    }
}
