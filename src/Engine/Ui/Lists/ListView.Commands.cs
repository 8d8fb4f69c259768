namespace Kelvarin.Engine;

// Commands run immediately, unless the provider or an item issues them while the list is updating; then they are queued.
partial class ListView
{
    enum CommandKind { Reset, Recount, Prepend, Move, Refresh }

    readonly record struct Command(CommandKind Kind, int Index = 0, float Offset = 0);

    readonly Queue<Command> _commands = [];
    bool _hasJumped;

    /// <summary>The count that the visible items are based on; a newer count waits in the command queue.</summary>
    int _countAtWork;

    void Execute(Command command)
    {
        if (_provider is null || Content.Live() is null) return;
        if (command.Kind is CommandKind.Reset or CommandKind.Move)
        {
            StopMovement();
            ClearSnap();
        }
        _commands.Enqueue(command);
        Fill();
    }

    void RunCommands()
    {
        while (_commands.TryDequeue(out var command))
        {
            _ended = false;
            switch (command.Kind)
            {
                case CommandKind.Reset: StartAt(0, 0); break;
                case CommandKind.Recount: Recount(); break;
                case CommandKind.Prepend: MakeRoom(command.Index); break;
                case CommandKind.Move: Jump(command.Index, command.Offset); break;
                default: KeepForRefill(); break;
            }
        }
        _countAtWork = _count;
    }

    void StartAt(int line, float offset)
    {
        RecycleFrom(0);
        (_first, _edge) = (line, offset);
    }

    void Recount()
    {
        int keep = _shown.FindIndex(item => item.Index >= _count);
        if (keep >= 0) RecycleFrom(keep);
        _snapTarget = Math.Min(_snapTarget, _count - 1);
        if (_shown.Count == 0) _first = Math.Clamp(_first, 0, Math.Max(0, LineCount - 1));
    }

    void MakeRoom(int added)
    {
        foreach (var item in _shown) item.Index += added;
        if (_snapTarget >= 0) _snapTarget += added;
        _first = _shown.Count > 0 ? _first + added / ItemsPerLine : LineCount - 1;
        // An earlier command in the queue may have shortened the list.
        Recount();
        // If the items didn't fill the view, the last one moves to its end.
        _hasJumped = true;
    }

    void Jump(int index, float offset)
    {
        if (_count == 0) return;
        index = Math.Clamp(index, 0, _count - 1);
        if (ShownItem(index) is null) StartAt(index / ItemsPerLine, offset);
        else _edge += offset - StartOf(index / ItemsPerLine);
        _hasJumped = true;
    }

    void KeepForRefill()
    {
        int first = _kept.Count;
        _kept.AddRange(_shown);
        _shown.Clear();
        for (int i = first; i < _kept.Count; i++) RaiseRecycled(_kept[i]);
    }
}
