/*
 * Gives a script its entry into the game and control over its surroundings: login, apps, the
 * gallery, random seed, restarts, damaged files and the error log. Some steps act at once on the
 * world, while others only leave a request in driver.State or driver.Visit for the driver to carry
 * out. Opening an app needs the phone's home page, which a login shows first.
 */
using System.Collections;
using Kelvarin.Desktop.Gallery;
using Kelvarin.Game;
using NetMsg.App;
using Script.AssetManagers;

namespace Kelvarin.Desktop.Drive;

/// <summary>Shortcuts into the game, restarts and the log.</summary>
sealed class GameSteps(Driver driver)
{
    [Step("player NAME", "logs in past the login screens and shows the phone; creates the player if needed, with the guides 1 to 9 done")]
    public IEnumerable LogIn(string name) => LogIn(new QuickLogin(name));

    [Step("newcomer NAME", "the same, but a new player has all guides before them")]
    public IEnumerable LogInNewcomer(string name) => LogIn(new QuickLogin(name, isNewcomer: true));

    IEnumerable LogIn(QuickLogin login)
    {
        yield return driver.Until(() => AssetManager.CurrentScene == "" ? "the game is still installing its assets" : null, 60);
        // The login runs on its own while the step polls it, and Awaited is read at each poll, so
        // that a timeout names what the login was waiting for just then.
        var task = login.Run();
        yield return driver.Until(() => task.IsCompleted ? null : $"{login.Awaited} doesn't answer", 30);
        // A task wraps its failure in an AggregateException; the inner one has the message worth
        // showing.
        if (task.Exception?.InnerException is { } error) throw new StepException($"the login failed: {error.Message}");
    }

    [Step("open APP", "opens an app by its AppType, installed or not, without permissions and introduction")]
    public IEnumerable Open(AppType type)
    {
        yield return driver.Until(() => HomePage.Instance is null ? "the phone is not shown: use \"player NAME\" first" : null);
        // An installed app is shown through the player's own record of it. Without a player or a
        // record, the type alone has to do.
        var installed = Player.Instance?.AppSets.GetAppByCfgId((int)type);
        var window = installed is null ? WindowManager.Show(type) : WindowManager.Show(installed);
        if (window is null) throw new StepException($"the game can't open {type}");
        yield return null;
    }

    [Step("gallery", "shows the gallery of controls instead of the game")]
    public void OpenGallery()
    {
        var scenes = driver.World.Scenes;
        // Read before the switch, since Active then means the gallery. The old scene is unloaded
        // only after the new one is active, so one is active throughout.
        var previous = scenes.Active;
        scenes.Activate(scenes.Create("gallery"));
        scenes.Unload(previous);
        GalleryScreen.Show();
    }

    [Step("seed NUMBER", "seeds the world's random numbers, now and after each restart")]
    public void Seed(int seed)
    {
        // The stored seed serves later restarts and the monkey; the next line covers the world
        // that is already running.
        driver.State.Seed = seed;
        driver.World.Random.Seed(seed);
    }

    [Step("restart", "ends the game and starts it again with the same data")]
    public IEnumerable Restart()
    {
        // Only a request: the yield returns control to the driver, which can then act on it.
        driver.Visit.WantsRestart = true;
        yield return null;
    }

    /// <summary>
    /// Nothing is touched yet. A second entry for the same file replaces the first, so one file
    /// suffers one kind of damage per restart.
    /// </summary>
    [Step("damage FILE HOW", "at the next restart, harms a file of the data folder: missing, empty, half, zeros or page")]
    public void Damage(string file, FileDamage how) => driver.State.Damages[file] = how;

    /// <summary>
    /// Overwrites the content under this key with an empty array.
    /// </summary>
    [Step("damage asset KEY", "makes a stored asset unreadable")]
    public static void DamageAsset(string key) => AssetManager.UpdateResource(key, [], 1);

    [Step("log clean", "fails if the game, its services or its clients have logged an error so far")]
    public void ExpectCleanLog()
    {
        if (driver.State.FirstError is not null) throw new StepException("the game has logged an error");
    }
}
