namespace Kelvarin.Game;

// The effect of each node. A handler that throws aborts the guide.
partial class GuideManager : IGuideTree
{
    /// <summary>Seconds that the chat app gets to show its page before a node changes it.</summary>
    const float ChatDelay = 0.3f;

    static ChatManager OpenChat => ChatManager.Instance ?? throw new InvalidOperationException("the chat app is not open");

    DialogueGuideCfg? CurrentRow => Helper.getCfg<DialogueGuideCfgs>(AssetRoot)[(int)_currentGuide];

    Action GoTo(int id) => Later(() => ExecuteGuide(id));

    public void HandleGuide(GuideStart node)
    {
        Object.MoveToFront();
        Show();
        Spotlight.Reset();
        ExecuteGuide(node.NextId);
    }

    public void HandleGuide(GuideMask node)
    {
        Spotlight.SetMask(node.IsMask, node.Lucency);
        ExecuteGuide(node.NextId);
    }

    public void HandleGuide(ShowSay node)
    {
        var box = DialogueMessageBox.Instance;
        box.SetSpeaker(CurrentRow);
        if (node.NextId > 0)
        {
            box.Say(node.Content, node.Time, useMask: false, GoTo(node.NextId));
            return;
        }
        var (first, second) = (node.Branch1, node.Branch2);
        if (string.IsNullOrWhiteSpace(first.ButtonName + second.ButtonName)) throw new InvalidDataException("the message has no way on");
        box.Say(node.Content, node.Time, useMask: false, first.ButtonName, GoTo(first.NextId), second.ButtonName, GoTo(second.NextId));
    }

    public void HandleGuide(HideDialogueMessageBox node)
    {
        DialogueMessageBox.Existing?.Hide();
        ExecuteGuide(node.NextId);
    }

    public void HandleGuide(GetCall node)
    {
        GuideCallIn.Display(node.AudioName, GoTo(node.AnswerId), CurrentRow);
        Object.MoveToFront();
        ExecuteGuide(node.NextId);
    }

    public void HandleGuide(ShowFocus node)
    {
        Spotlight.Clear();
        foreach (string name in node.Show ? node.FocusTargets : [])
        {
            if (GetFocus(name) is { } target) Spotlight.AddTarget(target.Object);
            else _waitRegister.Add(name);
        }
        ExecuteGuide(node.NextId);
    }

    public void HandleGuide(ShowDragOrClick node)
    {
        Spotlight.ClearDragOrClick();
        if (MissingTarget() is not null) return;
        if (node.Show) Spotlight.AddDragOrClick(GetFocus(node.Target1)!.Object, GetFocus(node.Target2)?.Object);
        ExecuteGuide(node.NextId);
    }

    public void HandleGuide(ShowOrHideFocus node)
    {
        if (FindFocus(node.Focus)?.Object is not { } target) return;
        if (node.IsShow) _hiddenTargets.Remove(target);
        else if (target.IsActive) _hiddenTargets.Add(target);
        target.IsActive = node.IsShow;
        ExecuteGuide(node.NextId);
    }

    public void HandleGuide(ShowAttackOrder node)
    {
        Spotlight.AttackOrderImg.IsActive = node.Show;
        ExecuteGuide(node.NextId);
    }

    public void HandleGuide(FinishGuide node)
    {
        _player?.Guides[node.GuideName] = true;
        ExecuteGuide(node.NextId);
    }

    public void HandleGuide(AddNpc node) => this.AddTimer(ChatDelay, Later(() =>
    {
        OpenChat.Notification.GuideAddNpcReq(node.NpcId);
        ExecuteGuide(node.NextId);
    }));

    public void HandleGuide(ShowSystemNotice node) => this.AddTimer(ChatDelay, Later(() =>
    {
        var entry = OpenChat.RecentContact.ShowSystemNotice(node.Show);
        RemoveFocus(entry);
        entry.FocusName = node.FocusName;
        if (node.Show)
        {
            if (GetFocus(node.FocusName) is not null) throw new InvalidDataException($"the focus name \"{node.FocusName}\" is taken");
            RegisterFocus(entry);
        }
        // The list is laid out at the end of this frame.
        this.AddTimer(0, GoTo(node.NextId));
    }));

    public void HandleGuide(CardOpWaitNode node)
    {
        if (node.WaitType == WaitingOpType.Invalid || node.WaitCount < 1) throw new InvalidDataException("the node waits for nothing");
        TutorialAgent.WaitOpType = node.WaitType;
        TutorialAgent.CardOpWaiter = new(node.WaitCount);
        TutorialAgent.CardOpWaiter.OnCompleted(Later(() =>
        {
            TutorialAgent.WaitOpType = WaitingOpType.Invalid;
            ExecuteGuide(node.NextId);
        }));
    }

    public void HandleGuide(OpenCardTutoSkip node)
    {
        if (CardBattleManager.Instance is { } battle)
        {
            battle.ReturnButton.Object.IsActive = false;
            TutorialSkipPanel.Instance.Show();
        }
        ExecuteGuide(node.NextId);
    }

    public void HandleGuide(GuideOver node)
    {
        StopGuideTree(node.KeepGuiding, node.DoNotUpdate);
        DoGuideCheck();
    }

    public void HandleGuide(RunScene node)
    {
        StopGuideTree(node.KeepGuiding, node.DoNotUpdate);
        LoadScene.Load(node.SceneName);
    }

    public async void HandleGuide(OpenDragon node)
    {
        int run = _run;
        try
        {
            var player = _player!;
            // The recorded dragon may have been given away since.
            bool isRecorded = player.AppSets.GetAppByDragonId(player.Persistent.LastGuideDragon) is not null;
            if (!isRecorded) await player.Dragons.CheckDragonSynchronized();
            if (run != _run || IsDestroyed) return;

            StopGuideTree(node.KeepGuiding, node.DoNotUpdate);
            if (!isRecorded) player.Persistent.LastGuideDragon = player.Dragons.DragonDict.Values.MinBy(dragon => dragon.Level)?.Id ?? 0;
            if (player.AppSets.GetAppByDragonId(player.Persistent.LastGuideDragon) is { } app) WindowManager.Show(app);
        }
        catch (Exception e)
        {
            Fail(e);
        }
    }

    public void HandleGuide(WaitClick node)
    {
        if (node.ClickType == InputType.ClickAnyWhere) DialogueMessageBox.Existing?.ShowContinueHint();
    }

    // These only wait: CheckInput moves them on.
    public void HandleGuide(WaitBeginDrag node) { }
    public void HandleGuide(WaitEndDrag node) { }
    public void HandleGuide(WaitPointerDown node) { }
    public void HandleGuide(WaitPointerUp node) { }

    protected override void OnLateFrame() => DialogueMessageBox.Existing?.KeepClearOf(Spotlight);
}
