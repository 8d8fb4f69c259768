namespace Script.AssetManagers;

/// <summary>
/// An asset that is being loaded. It records which load it waits for, so that a template that contains itself, directly or indirectly, is
/// reported instead of loading forever. Main thread only.
/// </summary>
sealed class AssetLoad
{
    static readonly WorldLocal<List<AssetLoad>> Running = new(() => []);
    static readonly WorldLocal<AssetLoad?> _current = new();

    readonly string _key;
    AssetLoad? _waitsFor;

    AssetLoad(string key) => _key = key;

    /// <summary>Set for a load that spans several frames, so that others can await it.</summary>
    public Task? Task { get; set; }

    /// <summary>The load that is currently requesting a dependency.</summary>
    public static AssetLoad? Current => _current.Value;

    public static AssetLoad? Find(string key) => Running.Value.Find(load => load._key == key && load.Task is not null);

    public static AssetLoad Begin(string key, AssetLoad? wantedBy)
    {
        foreach (var other in Running.Value)
            if (other._key == key && wantedBy is not null && other.Needs(wantedBy))
                throw new StoredException($"\"{key}\" contains itself{(wantedBy._key == key ? "" : $" by way of \"{wantedBy._key}\"")}");
        var load = new AssetLoad(key);
        Running.Value.Add(load);
        return load;
    }

    public void End() => Running.Value.Remove(this);

    /// <summary>Clears the pending loads when the world ends.</summary>
    public static void Reset()
    {
        Running.Value.Clear();
        _current.Value = null;
    }

    /// <summary>Makes this the current load until the result is disposed.</summary>
    public Turn Step() => new(this);

    /// <summary>Awaits a load that another caller started.</summary>
    public async Task WaitFor(AssetLoad other)
    {
        if (other.Needs(this)) throw new StoredException($"\"{_key}\" contains itself by way of \"{other._key}\"");
        _waitsFor = other;
        try
        {
            await other.Task!;
        }
        finally
        {
            _waitsFor = null;
        }
    }

    bool Needs(AssetLoad other)
    {
        for (var at = this; at is not null; at = at._waitsFor)
            if (at == other) return true;
        return false;
    }

    public readonly struct Turn : IDisposable
    {
        readonly AssetLoad? _before;

        public Turn(AssetLoad load)
        {
            _before = _current.Value;
            if (_before is not null && _before != load) _before._waitsFor = load;
            _current.Value = load;
        }

        public void Dispose()
        {
            if (_before is not null) _before._waitsFor = null;
            _current.Value = _before;
        }
    }
}
