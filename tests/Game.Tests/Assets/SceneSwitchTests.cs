/*
 * Checks how one scene replaces another: what wakes, which assets stay, and what is left after a
 * newer switch, a failure or a switch begun while waking. Heralds stored in the scenes add a line
 * to a static list as they wake, and Curtain, the loading screen of these tests, adds itself to
 * another. The tests run frames with Until until these lists or the manager's state show that a
 * step is done. The lists outlive a test, so the constructor of SceneSwitchTests empties them
 * before it stores its three scenes.
 */
using Auxiliary.Awaiters;
using Kelvarin.Data;
using Kelvarin.Engine;
using Script.AssetManagers;

namespace Kelvarin.Game.Tests;

/// <summary>Notes which scenes woke, and what stood around them then.</summary>
sealed partial class Herald : Component
{
    /// <summary>
    /// Static because the heralds that matter are made by the scene loader, and a test holds no
    /// reference to them.
    /// </summary>
    public static readonly List<string> Told = [];

    [Stored] public string Text = "";
    [Stored] public Component? Other;
    [Stored] public SceneObject? Template;

    /// <summary>
    /// A line reads text, current scene, number of scenes, and whether the link to the other herald
    /// was already joined. A herald without text gives a line that begins with a space.
    /// </summary>
    protected override void OnWake() => Told.Add($"{Text} {AssetManager.CurrentScene} {World.Scenes.All.Count} {Other is Herald}");
}

/// <summary>Leads on at once.</summary>
sealed partial class Doorway : Component
{
    /// <summary>
    /// The new switch is asked for while the loader is still waking this object's scene.
    /// </summary>
    protected override void OnWake() => "map".LoadScene(Curtain.Make);
}

sealed class Curtain : Component, ILoading
{
    public AsyncCompletedWaiter? Waiter;
    public static readonly List<Curtain> All = [];

    /// <summary>
    /// Handed to LoadScene as the maker of the loading screen. The object is persistent, so it
    /// outlasts the scene being replaced, and stays inactive until Display.
    /// </summary>
    public static ILoading Make(AsyncCompletedWaiter? waiter)
    {
        var thing = new SceneObject("curtain", active: false);
        thing.World.Scenes.MakePersistent(thing);
        All.Add(thing.Add<Curtain>());
        All[^1].Waiter = waiter;
        return All[^1];
    }

    public void Display() => Object.IsActive = true;

    /// <summary>
    /// Destroys the curtain at the end of a switch, after the waiter if there is one, so
    /// IsDestroyed tells the tests that the switch is over.
    /// </summary>
    public async Task OnCompleted()
    {
        if (Waiter is not null) await Waiter;
        Object.Destroy();
    }
}

public sealed class LastSceneTests : AssetWorld
{
    [Fact]
    public void Failed_and_aborted_switches_do_not_count_as_the_last_scene()
    {
        foreach (string scene in (string[])["duel", "breed", "fight"]) Store(scene.Scene(), null, new SceneObject("room"));
        LoadScene.Load("duel", silent: true);
        Until(() => AssetManager.IsSceneBuilt);
        LoadScene.Load("breed", silent: true);
        // No frame runs between the two calls, so breed is cut off before it is built.
        LoadScene.Load("fight", silent: true);
        Until(() => AssetManager.IsSceneBuilt);
        LoadScene.Load("missing", silent: true);
        // Duel stood before fight, the last scene that was built. Had the aborted switch counted,
        // this would be breed; had the failed one, fight.
        Assert.Equal("duel".Scene(), LoadScene.LastScene);
    }
}

public sealed class SceneSwitchTests : AssetWorld
{
    public SceneSwitchTests()
    {
        Herald.Told.Clear();
        Curtain.All.Clear();
        // Set anew for each test, since one of them changes it and the manager changes it too.
        AssetManager.SafeScene = "diarylaunch";
        Store("spr.both", Picture());
        foreach (string name in (string[])["login", "map", "diarylaunch"]) StoreScene(name);
    }

    /// <summary>
    /// Stores a scene with two roots, each with a herald; the first herald links to the second and
    /// has no text. The roots stay inactive until all is joined, but activating them wakes the
    /// heralds here as well, so the list is emptied afterwards. A test that calls this loses the
    /// lines told so far.
    /// </summary>
    static void StoreScene(string name, string? template = null, SceneData? light = null)
    {
        var (first, second) = (new SceneObject("canvas", active: false), new SceneObject("other", active: false));
        var icon = new SceneObject("icon", first).Add<Image>();
        icon.Sprite = new Sprite("spr.both", new Texture("any", 1, 1), new(0, 0, 1, 1));
        new SceneObject("mesh", first).Add<MeshRenderer>();
        (second.Add<Herald>().Text, first.Add<Herald>().Other) = (name, second.Get<Herald>());
        // The template's name is the key of the prefab it stands for: pfb.row can be loaded,
        // pfb.missing makes the scene fail while it is built.
        if (template is not null) second.Get<Herald>()!.Template = new SceneObject(template);
        (first.IsActive, second.IsActive) = (true, true);
        Herald.Told.Clear();
        Store("skn." + name, light ?? new SceneData(), first, second);
    }

    /// <summary>
    /// The notice of a failed switch, found by name among the persistent objects, or null when none
    /// is shown.
    /// </summary>
    SceneObject? Message => World.Scenes.Persistent.Roots.FirstOrDefault(o => o.Name == "message");

    [Fact]
    public void A_scene_takes_the_place_of_another_and_wakes_whole()
    {
        // The key joins the scene's name and that of the light map in lower case: login and Far-0.
        Store("lmt.loginfar-0", new Texture2Data { Width = 1, Height = 1, Format = PictureFormat.Color, Content = [1, 2, 3, 4] });
        // The sixth component is the scene's mesh.
        StoreScene("login", light: new()
        {
            FogData = new() { FogDensity = 2 },
            LightMaps = ["Far-0"],
            LightMapRecords = { [5] = new(0, new(1, 2, 3, 4)) },
        });
        var old = new SceneObject("old");
        Notifier.Dispatch(NotifierEventType.Lost);
        "login".LoadScene(Curtain.Make);
        // The call itself names the new scene and shows the curtain, while the old scene still
        // stands.
        Assert.Equal(("login", true, false), (AssetManager.CurrentScene, Curtain.All[0].Object.IsActive, old.IsDestroyed));
        float progress = 0;
        Until(() =>
        {
            // The last value is the lower bound, so progress may stand still but never fall back.
            Assert.InRange(ObjectMapEncoder.LoadProcess, progress, 1);
            progress = ObjectMapEncoder.LoadProcess;
            return Herald.Told.Count > 0;
        });
        // Both heralds count 2 scenes, as many as after a finished switch, so the old scene had
        // left before anything woke. The True shows that links between roots are joined by then.
        Assert.Equal([" login 2 True", "login login 2 False"], Herald.Told);
        Until(() => Curtain.All[0].IsDestroyed);
        Assert.Equal((true, 1f, 1), (old.IsDestroyed, ObjectMapEncoder.LoadProcess, AssetManager.ReferenceCount("spr.both")));
        var sprite = "both".LoadSprite(null);
        var mesh = World.Scenes.Active.Roots[0].GetInChildren<MeshRenderer>()!;
        // The light map area (1, 2, 3, 4) reaches the material with its halves swapped, as (3, 4,
        // 1, 2).
        Assert.Equal((2f, new(3, 4, 1, 2)), (World.Part<Cameras>().Fog!.FogDensity, mesh.Material!.GetVector("_LightMapArea")));

        // What both scenes show is not read again.
        "map".LoadScene();
        Until(() => Herald.Told.Count == 4);
        Frame();
        Assert.Equal((false, 1), (sprite.IsDestroyed, AssetManager.ReferenceCount("spr.both")));
        // The map scene was stored without fog, so that of the login scene must not linger.
        Assert.Null(World.Part<Cameras>().Fog);
        Assert.Equal("root", Assert.Single(World.Scenes.Active.Roots).Name);
    }

    [Fact]
    public void A_newer_switch_ends_the_running_one_with_its_loading_screen()
    {
        Store("pfb.row", new SceneObject("row"));
        StoreScene("map", "pfb.row");
        "login".LoadScene(Curtain.Make, new AsyncCompletedWaiter(1));
        Until(() => Herald.Told.Count == 2);
        // The login scene has woken, but its curtain still awaits the waiter, which five frames
        // don't finish.
        for (int i = 0; i < 5; i++) Frame();
        Assert.False(Curtain.All[0].IsDestroyed);
        "map".LoadScene(Curtain.Make);
        // No frame has run since the call, so the older curtain is destroyed within it.
        Assert.True(Curtain.All[0].IsDestroyed);
        "diarylaunch".LoadScene(Curtain.Make);
        Until(() => Curtain.All[2].IsDestroyed);
        // Login told two lines and the first herald of diarylaunch one. Only one line after these
        // three means that nothing of the map scene woke.
        Assert.Equal(["diarylaunch diarylaunch 2 False"], Herald.Told.Skip(3));
        Assert.Equal((true, "diarylaunch", 2), (Curtain.All[1].IsDestroyed, World.Scenes.Active.Name, World.Scenes.All.Count));
        // What the scene between them would have used doesn't stay, also when it comes late.
        Wait(AssetManager.RequireGameObjectCoroutine("row", new VirtualAssetRoot()));
        Frame();
        // The row counts once, for the object just asked for; a share kept by the aborted map
        // scene would add to it.
        Assert.Equal((1, 1), (AssetManager.ReferenceCount("spr.both"), AssetManager.ReferenceCount("pfb.row")));
    }

    [Fact]
    public void A_scene_may_lead_on_while_it_wakes()
    {
        // The inactive parent keeps the doorway from waking while it is built. Only the door is
        // stored, so it wakes once loaded.
        var door = new SceneObject("door", new SceneObject("unborn", active: false));
        door.Add<Doorway>();
        new SceneObject("after", door).Add<Herald>().Text = "door";
        Store("skn.door", new SceneData(), door);
        "door".LoadScene(Curtain.Make);
        // The second curtain belongs to the switch that the doorway began.
        Until(() => Curtain.All.Count == 2 && Curtain.All[1].IsDestroyed);
        Assert.Equal((true, "map", "map"), (Curtain.All[0].IsDestroyed, AssetManager.CurrentScene, World.Scenes.Active.Name));
        Assert.Equal(2, World.Scenes.All.Count);
    }

    [Fact]
    public void A_failed_switch_leaves_a_scene_and_a_message()
    {
        var old = new SceneObject("old");
        "none".LoadScene(Curtain.Make);
        // A missing scene is noticed within a frame, before the old one is touched.
        Frame();
        Assert.Equal((false, true, true), (old.IsDestroyed, Curtain.All[0].IsDestroyed, Message is not null));
        Message!.GetInChildren<Button>()!.Clicked.Invoke();
        Assert.Null(Message);

        // The scene's map is good, but a template in it isn't: the old scene has gone by then.
        StoreScene("broken", "pfb.missing");
        AssetManager.SafeScene = "login";
        "broken".LoadScene(Curtain.Make);
        // These two lines come from login, the safe scene: storing the broken scene emptied the
        // list, and the broken scene tells nothing.
        Until(() => Herald.Told.Count == 2);
        // The link is closed: one can log in again.
        Assert.Equal(("login", "diarylaunch", true, true),
            (AssetManager.CurrentScene, AssetManager.SafeScene, Curtain.All[1].IsDestroyed, Message is not null));
        Message!.Destroy();

        // When nothing helps the game ends, but says so first.
        AssetManager.SafeScene = "broken";
        "broken".LoadScene();
        Until(() => Message is not null);
        Assert.False(World.WantsToQuit);
        Message!.GetInChildren<Button>()!.Clicked.Invoke();
        Assert.True(World.WantsToQuit);
    }
}
