/*
 * Builds two pages that play particle systems on a stage and report on them in a status line. On
 * the first, a press spawns a fresh pair of one effect, one in the world and one inside a masked
 * canvas panel, and both remove themselves when they stop. The second spawns its set once, while
 * it is built, and passes play, pause or stop on to the systems it found there.
 */
using Kelvarin.Engine;
using Script.AssetManagers;

namespace Kelvarin.Desktop.Gallery;

/// <summary>The effects library, in the world and, masked and faded, on a canvas.</summary>
[GalleryPage("effects", "特效", NeedsContent = true)]
static class EffectsPage
{
    /// <summary>
    /// Name is the shared part of two asset names: "Sparks" needs both FxSparks for the stage and
    /// UiFxSparks for the canvas. The order here is the order of the buttons.
    /// </summary>
    static readonly (string Name, string Caption)[] Effects =
    [
        ("Sparks", "火花"), ("Burst", "命中"), ("Smoke", "烟雾"), ("Heal", "治疗"),
        ("Confetti", "彩纸"), ("LevelUp", "升级"), ("Explosion", "爆炸"),
    ];

    public static void Build(SceneObject page)
    {
        var stage = page.AddStage();
        (stage.Camera.Orthographic, stage.Camera.OrthographicSize) = (true, 5);
        page.Text("场景里", 72, 12, 400, 60, 30, Look.Haze);
        var status = page.Text("选一个特效", 48, 1320, 984, 60, 32, Look.Haze, Alignment.Center);

        var panel = page.Area("panel", 48, 720, 984, 580, Parts.Panel).Object;
        panel.Text("界面里，被面板裁切", 24, 12, 600, 60, 30, Look.Haze);
        var window = panel.Box("window", 12, 12, 960, 556);
        window.Add<RectMask>();
        // The canvas copies become children of this window, so its mask clips them and this one
        // alpha fades them together.
        var group = window.Add<CanvasGroup>();

        for (int i = 0; i < Effects.Length; i++)
        {
            var (name, caption) = Effects[i];
            AddButton(i, name, caption, () =>
            {
                status.Text = $"{caption}播放中";
                var inWorld = stage.Spawn($"Fx{name}", new(0, 2.7f, 0)).Get<ParticleSystem>()!;
                var onCanvas = AssetManager.RequireGameObject($"UiFx{name}", null).Copy(window).Get<ParticleSystem>()!;
                // Each press adds two more objects, which would pile up under the stage and the
                // window if they outlived their effect.
                inWorld.StopAction = onCanvas.StopAction = ParticleStopAction.Destroy;
                onCanvas.Stopped.Add(() => status.Text = $"{caption}结束了");
            });
        }
        AddButton(Effects.Length, "fade", "半透明", () => group.Alpha = group.Alpha == 1 ? 0.4f : 1);

        // Four buttons to a row: "fade" has index 7, so 7 % 4 = 3 puts it at x 804 and 7 / 4 = 1
        // puts it at y 1512.
        void AddButton(int index, string name, string caption, Action clicked) =>
            page.Button(name, caption, 48 + index % 4 * 252, 1400 + index / 4 * 112, 228, Parts.PlainButton, clicked, 88);
    }
}

/// <summary>Sub-emitters, trails, force fields, custom data, meshes, lamps, collision and triggers.</summary>
[GalleryPage("particles", "粒子", NeedsContent = true)]
static class ParticlesPage
{
    public static void Build(SceneObject page)
    {
        var set = page.AddStage().Spawn("GalleryParticles", new(0, 0.5f, 0));
        var systems = set.GetAllInChildren<ParticleSystem>();
        var status = page.Text("正在播放", 48, 12, 984, 60, 30, Look.Haze, Alignment.Center);
        var cubes = set.Find("cubes")!.Get<ParticleSystem>()!;
        // The end of "cubes" alone is reported; the other systems stop without a message.
        cubes.Stopped.Add(() => status.Text = "方块都消失了");

        AddButton(0, "play", "播放", system => system.Play());
        AddButton(1, "pause", "暂停", system => system.Pause());
        AddButton(2, "stop", "停止", system => system.Stop());

        void AddButton(int index, string name, string caption, Action<ParticleSystem> command)
        {
            page.Button(name, caption, 48 + index * 336, 1524, 312, Parts.PlainButton, () =>
            {
                systems.ForEach(command);
                status.Text = $"已{caption}";
            }, 88);
        }
    }
}
