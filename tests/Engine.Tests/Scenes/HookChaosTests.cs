using Kelvarin.Tests;

namespace Kelvarin.Engine.Tests;

/// <summary>Knows which hook may come next.</summary>
sealed partial class Strict : Component
{
    public required Action<string> Complain;
    public required Action Meddle;
    bool _isAwake, _isOn, _hasStarted, _isOver;

    void Hook(string name, bool isDue)
    {
        if (!isDue) Complain($"{name} on {this}: awake {_isAwake}, on {_isOn}, started {_hasStarted}, over {_isOver}");
    }

    protected override void OnWake()
    {
        Hook("wake", !_isAwake);
        _isAwake = true;
        Meddle();
    }

    protected override void OnEnable()
    {
        Hook("enable", _isAwake && !_isOn && !_isOver);
        _isOn = true;
        Meddle();
    }

    protected override void OnFirstFrame()
    {
        Hook("first frame", _isOn && !_hasStarted);
        _hasStarted = true;
        Meddle();
    }

    protected override void OnFrame()
    {
        Hook("frame", _isOn && _hasStarted);
        Meddle();
    }

    protected override void OnDisable()
    {
        Hook("disable", _isOn);
        _isOn = false;
        Meddle();
    }

    protected override void OnDestroy()
    {
        Hook("destroy", _isAwake && !_isOn && !_isOver);
        _isOver = true;
        Meddle();
    }

    public void Check() => Hook("nothing", _isOn == (IsEnabled && Object.IsActiveInTree));
}

/// <summary>Hooks switch, move, make and destroy objects and components, also their own, while others are still due.</summary>
public sealed class HookChaosTests
{
    readonly Random _random = new(Soak.Seed);
    readonly List<string> _complaints = [];
    SceneObject _root = null!;
    int _depth;

    bool OneIn(int count) => _random.Next(count) == 0;

    [Fact, Trait("soak", "hooks")]
    public void Whatever_hooks_do_everybody_gets_the_right_ones()
    {
        var time = new ManualTime();
        using var world = new World(time);
        for (int round = Soak.Count(1000, 100_000); round > 0; round--)
        {
            _root = new SceneObject("root");
            for (int step = 0; step < 25 && !_root.IsDestroyed; step++)
            {
                Change();
                if (OneIn(3)) time.Advance(0.02);
                if (OneIn(3)) world.NextFrame();
                foreach (var strict in _root.GetAllInChildren<Strict>()) strict.Check();
            }
            _root.Destroy();
            Assert.Empty(_complaints);
        }
    }

    void Meddle()
    {
        if (_depth > 3 || !OneIn(8)) return;
        _depth++;
        Change();
        _depth--;
    }

    void Change()
    {
        var all = _root.GetAllInChildren<Transform>();
        if (_root.IsDestroyed) return;
        var thing = all[_random.Next(all.Count)].Object;
        switch (_random.Next(9))
        {
            case 0 or 1: thing.IsActive = !thing.IsActive; break;
            case 2: thing.MoveToFront(); break;
            case 3 when thing != _root: thing.Destroy(); break;
            case 4 when all[_random.Next(all.Count)].Object is var to && !to.IsDescendantOf(thing): thing.SetParent(to); break;
            case 5 or 6 when all.Count < 14: Add(new SceneObject($"{all.Count}", thing, active: !OneIn(3))); break;
            case 7 when thing.Get<Strict>() is { } strict: strict.IsEnabled = !strict.IsEnabled; break;
            case 8 when thing.Get<Strict>() is { } strict && OneIn(2): strict.Destroy(); break;
            case 8 when thing.Components.Count < 5: Add(thing); break;
        }
    }

    void Add(SceneObject to)
    {
        if (!to.IsDestroyed) to.Add(new Strict { Complain = _complaints.Add, Meddle = Meddle });
    }
}
