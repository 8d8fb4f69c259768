namespace Kelvarin.Game;

/// <summary>A staged fight that repeats by itself, for the gallery and the benchmark. Its animator gives the cues.</summary>
public sealed partial class FightSample : Component
{
    [Stored] Animator _dragon, _monster;
    [Stored] FogData _fog = new();
    [Stored] AmbientData _ambient = new();

    protected override void OnEnable()
    {
        World.Part<Cameras>().UseLightOf(new() { FogData = _fog, AmbientData = _ambient }, []);
        _dragon.SetBool("fei", true);
        _monster.SetBool("fei1", true);
    }

    protected override void OnDisable() => World.Part<Cameras>().UseLightOf(null, []);

    [ClipCall] void CueDragon(string trigger) => _dragon.SetTrigger(trigger);
    [ClipCall] void CueMonster(string trigger) => _monster.SetTrigger(trigger);
}
