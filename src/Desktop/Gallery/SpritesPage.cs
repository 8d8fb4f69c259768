/*
 * Shows a spawned set of sprites, with switches for its sorting groups and its mask, and a target
 * that can be hit until it dissolves. The health is a local variable shared by the hit and revive
 * handlers, and both change it through SetHealth, which also stops running tweens and updates the
 * bar and the text.
 */
using System.Numerics;
using Kelvarin.Data;
using Kelvarin.Engine;

namespace Kelvarin.Desktop.Gallery;

/// <summary>Pictures in the world: sorting groups, a mask, a trail, and a target with a health bar that flashes and dissolves.</summary>
[GalleryPage("sprites", "精灵", NeedsContent = true)]
static class SpritesPage
{
    const int FullHealth = 4;

    public static void Build(SceneObject page)
    {
        var stage = page.AddStage();
        (stage.Camera.Orthographic, stage.Camera.OrthographicSize) = (true, 8.22f);
        var set = stage.Spawn("GallerySprites");
        string[] captions = ["排序组", "遮罩", "拖尾", "血条、闪白、溶解"];
        // Two captions to a row: index 3 lands at x 540, y 940.
        for (int i = 0; i < captions.Length; i++)
            page.Text(captions[i], 40 + i % 2 * 500, 440 + i / 2 * 500, 500, 56, 34, Look.Haze, Alignment.Center);

        var panel = page.Area("panel", 48, 1196, 984, 410, Parts.Panel).Object;
        var told = panel.Text("打四下，礼盒就消失了。", 48, 24, 888, 72, 34, Look.Haze, name: "told");
        panel.Text("排序组", 48, 124, 160, 64, 34);
        panel.Switch("group switch", 200, 124, isOn: true, on =>
        {
            foreach (var group in set.GetAllInChildren<SortingGroup>()) group.IsEnabled = on;
            told.Text = on ? "每个礼盒和它的钻石一起排序" : "钻石都浮到了最上面";
        });
        panel.Text("遮罩", 504, 124, 160, 64, 34);
        panel.Switch("mask switch", 656, 124, isOn: true, on =>
        {
            set.GetInChildren<SpriteMask>()!.IsEnabled = on;
            told.Text = on ? "圆圈里的星星亮了" : "没有遮罩，星星都暗了";
        });
        AddFight(panel, set, told);
    }

    static void AddFight(SceneObject panel, SceneObject set, Label told)
    {
        var target = set.Find("target")!.Get<SpriteRenderer>()!;
        var (look, bar, beam) = (target.OwnMaterial(), set.Find("health")!.Get<SpriteRenderer>()!.OwnMaterial(), set.Find("beam")!);
        int health = FullHealth;
        void SetHealth(int value)
        {
            health = value;
            // Without the cast, 3 / 4 would be divided as integers and give 0 instead of 0.75.
            bar.Set("_Process", (float)health / FullHealth);
            told.Text = $"生命 {health}/{FullHealth}";
            // An earlier flash or dissolve would go on writing its values over the ones set here.
            // A dissolve value of 1 is the whole picture, 0 is gone.
            target.KillTweens();
            look.Set("_Dissolve", 1);
        }

        panel.Button("hit", "打一下", 48, 250, 432, Parts.MainButton, () =>
        {
            // Keeps the health from falling below 0, and keeps a further press from stopping the
            // dissolve that is under way.
            if (health == 0) return;
            SetHealth(health - 1);
            // Runs from 1 to 0 in 0.3 s. The beam is lit while the flash is above 0 and goes out
            // with the final value.
            target.TweenTo(() => 1f, flash =>
            {
                look.Set("_Flash", new Vector4(1, 1, 1, flash));
                beam.IsActive = flash > 0;
            }, 0, 0.3f);
            // Must start after SetHealth, which would stop it; it runs alongside the flash.
            if (health == 0) target.TweenTo(() => 1f, left => look.Set("_Dissolve", left), 0, 1.5f).Ease(Ease.Linear);
        });
        panel.Button("revive", "复原", 504, 250, 432, Parts.PlainButton, () =>
        {
            SetHealth(FullHealth);
            // SetHealth may have stopped a flash halfway, and then its final step never comes, so
            // the flash and the beam are cleared by hand.
            look.Set("_Flash", Color.Clear);
            beam.IsActive = false;
        });
    }
}
