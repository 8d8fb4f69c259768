namespace Kelvarin.Game;

/// <summary>The lessons: a ladder of battles against the coach. Each win opens the next one.</summary>
public sealed partial class TutorialPanel : Frame
{
    /// <summary>From this set-up on the coach's deck keeps its order.</summary>
    const int AIQuestBeginIndex = 3;

    [Stored] Transform _questParent;

    readonly List<QuestItem> _quests = [];
    bool _isStarting;

    static DuelManager Manager => DuelManager.Current;

    CardTutorialInitCfgs Setups => Helper.getCfg<CardTutorialInitCfgs>(AssetRoot);

    protected override void OnWake()
    {
        for (int i = 0; i < Manager.DuelCfg.Quests.Length; i++)
        {
            var quest = this.Instantiate<QuestItem>(_questParent.Object);
            quest.Display(i);
            _quests.Add(quest);
        }
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        Manager.SetTitleText(Manager.StrCfg.DuelTutorial);
        RefreshQuest();
    }

    /// <summary>Opens the lessons that the player's progress allows.</summary>
    public async void RefreshQuest()
    {
        int progress = (int)await Player.Current.Card.GetTutoAsync().While(this.BeginRefresh());
        foreach (var quest in _quests.Take(progress + 1)) quest.UnLock();
    }

    /// <param name="index">The row of <see cref="CardTutorialInitCfgs"/>.</param>
    public async void StartQuest(int index)
    {
        if (_isStarting) return;
        _isStarting = true;
        bool isStarted = await ComputerSeat.Start(Setups[index]!, 0, shuffle: index < AIQuestBeginIndex, setup => new TutorialAgent(setup));
        if (IsDestroyed || isStarted) return;
        _isStarting = false;
        FlyTip.Refuse(Manager.StrCfg.BattleNotStarted);
    }
}
