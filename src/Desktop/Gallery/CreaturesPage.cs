/*
 * Puts one dragon or monster at a time on a podium, to be turned, animated and dissolved. The page
 * adds a CreatureViewer, which reads both tables into one list; its Show method replaces the
 * current actor with another entry. Buttons play animations or set animator parameters on that
 * actor, while OnFrame watches the animator's state and writes the status line. GalleryActor
 * reports the calls that arrive during an attack back to the viewer. Commands need an actor, so
 * Build ends with Show(0).
 */
using System.Numerics;
using Kelvarin.Engine;
using Kelvarin.Game;
using Kelvarin.Rules;

namespace Kelvarin.Desktop.Gallery;

/// <summary>Every dragon and monster of the tables, with a button for each of their states.</summary>
[GalleryPage("creatures", "龙", NeedsContent = true)]
static class CreaturesPage
{
    public static void Build(SceneObject page) => page.Add<CreatureViewer>().Build(page.AddStage());
}

/// <summary>Added at run time, as the game adds its actors.</summary>
sealed class GalleryActor : AnimatorBehaviour
{
    public Action<string>? Called;

    /// <summary>
    /// Overrides without calling the base, so whatever the base class does at this moment of an
    /// attack does not happen here.
    /// </summary>
    public override void TuHuo() => Called?.Invoke("吐息");
    public override void TuHuoEnd() => Called?.Invoke("收招");
}

sealed class CreatureViewer : Component
{
    const float DissolveSeconds = 1.4f;

    readonly record struct Creature(string Name, string Template, bool IsDragon);

    Creature[] _creatures = [];
    GalleryStage _stage = null!;
    Label _name = null!, _status = null!;
    GalleryActor? _actor;
    ShowFPS? _frameRate;
    int _index;
    /// <summary>
    /// Kept when the creature changes, so that the next one stands at the same angle.
    /// </summary>
    float _turn = -20;
    /// <summary>
    /// The animator state last written to the status line, and the attack calls shown after it. An
    /// empty _state makes the next frame write the line again.
    /// </summary>
    string _state = "", _calls = "";

    Animator Animator => _actor!.Animator!;

    public void Build(GalleryStage stage)
    {
        _stage = stage;
        _creatures =
        [
            .. Helper.getCfg<DragonCfgs>(null).Table.Select(row => new Creature(row.Name, row.Model, IsDragon: true)),
            .. Helper.getCfg<MonsterCfgs>(null).Table.Select(row => new Creature(row.Name, row.Model, IsDragon: false)),
        ];
        (stage.Camera.FieldOfView, stage.Camera.BackgroundColor) = (30, Look.Dusk);
        stage.Camera.Transform.Position = new(0, 2.3f, -10.2f);
        stage.Camera.Transform.LookAt(new(0, 0.5f, 0));
        stage.Spawn("CreaturePodium");

        var page = Object;
        page.Button("previous", "上一个", 48, 24, 220, Parts.PlainButton, () => Show(_index - 1), 88);
        page.Button("next", "下一个", 812, 24, 220, Parts.PlainButton, () => Show(_index + 1), 88);
        _name = page.Text("", 280, 24, 520, 88, 48, alignment: Alignment.Center, bold: true, name: "name");
        _name.Object.Add<ItalicEffect>().Slope = 8;
        _status = page.Text("", 48, 120, 984, 48, 30, Look.Haze, Alignment.Center, name: "status");
        page.Text("转身", 48, 1260, 100, 88, 34, Look.Haze);
        // The slider runs from 180 degrees at its left end to -180 at its right. The starting
        // value inverts the callback: -20 gives a share of about 0.556, and (0.5 - 0.556) * 360 is
        // about -20 again.
        page.Slider("turn", 170, 1260, 610, _turn / -360 + 0.5f, share => Turn((0.5f - share) * 360));
        page.Button("show_fps", "帧率", 804, 1260, 228, Parts.PlainButton, ToggleFrameRate, 88);
        AddCommands(page);
        Show(0);
    }

    void AddCommands(SceneObject page)
    {
        (string Name, string Caption, Action Run)[] commands =
        [
            ("greet", "互动", () => _actor!.PlayInteractAnimation()),
            ("level_up", "升级", () => _actor!.PlayLvlupAnimation()),
            ("attack", "吐息", () => _actor!.PlayAttackAnimation()),
            ("hit", "受击", () => _actor!.PlayBeHitAnimation()),
            ("fly", "飞行", () => Toggle("fei")),
            ("hover", "悬停", () => Toggle("fei1")),
            ("hover_attack", "扑击", () => Animator.SetTrigger("tuhuo1")),
            ("die", "倒下", Die),
        ];
        foreach (var (i, (name, caption, run)) in commands.Index())
            page.Button(name, caption, 48 + i % 4 * 252, 1372 + i / 4 * 120, 228, Parts.PlainButton, run, 96);
    }

    void Show(int index)
    {
        // Wraps at both ends: with 10 creatures, -1 becomes 9 and 10 becomes 0. The tables must
        // give at least one row, as the length is the divisor.
        _index = (index + _creatures.Length) % _creatures.Length;
        var creature = _creatures[_index];
        // The old actor goes before the new one is spawned on the same spot; on the first call
        // there is none, and Live skips it.
        _actor.Live()?.Object.Destroy();
        // Monsters are twice as large, and have their origin in their middle.
        _actor = _stage.Spawn(creature.Template, new(0, creature.IsDragon ? 0 : 1.25f, 0)).Add<GalleryActor>();
        _actor.Transform.LocalScale = new Vector3(creature.IsDragon ? 1 : 0.55f);
        // Emptying _state makes OnFrame refresh the line for this call even if the animator is
        // still in the same state.
        _actor.Called = call => (_calls, _state) = ($"{_calls} · {call}", "");
        _name.Text = creature.Name;
        (_calls, _state) = ("", "");
        Turn(_turn);
    }

    /// <summary>
    /// The extra 180 degrees point the actor's +z axis at the camera, which stands at negative z.
    /// The expression also stores the angle in _turn.
    /// </summary>
    void Turn(float degrees) => _actor!.Transform.LocalAngles = new(0, 180 + (_turn = degrees), 0);

    void ToggleFrameRate()
    {
        if (_frameRate.Live() is { } shown) shown.Object.Destroy();
        else _frameRate = ShowFPS.Begin();
    }

    void Toggle(string parameter) => Animator.SetBool(parameter, !Animator.GetBool(parameter));

    void Die()
    {
        // A creature that is already down is left alone, so a second press starts no second fade.
        if (Animator.GetBool("siwang")) return;
        _actor!.PlayDeathAnimation();
        var material = _actor.Object.GetInChildren<Renderer>()!.OwnMaterial();
        // Waits one second, takes _Dissolve to 0 in 1.4 s, and then calls Show with the index of
        // that moment, which spawns a fresh actor in place of the dissolved one.
        _actor.TweenTo(() => material.GetFloat("_Dissolve"), left => material.Set("_Dissolve", left), 0, DissolveSeconds)
            .Ease(Ease.Linear).Delay(1).OnComplete(() => Show(_index));
    }

    protected override void OnFrame()
    {
        if (_actor.Live() is null || Animator.State == _state) return;
        _state = Animator.State;
        // The calls of the last attack stay on display until something else is played.
        if (_state is "greet" or "level_up" or "hit" or "die" || _calls.Length > 24) _calls = "";
        // Each call adds five characters, such as " · 吐息", so four calls make 20 and stay, while a
        // fifth makes 25 and empties the list.
        _status.Text = _state + _calls;
    }
}
