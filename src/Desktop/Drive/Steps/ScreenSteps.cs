/*
 * Answers by polling: a Condition returns null once it holds and otherwise the reason why not, and
 * the timed variants hand it to the driver's Until with their own limit. Objects are looked up by
 * name and texts by substring, in what is visible at that moment; the tree dump without a name
 * walks the roots of all scenes instead.
 */
using System.Collections;
using Kelvarin.Engine;

namespace Kelvarin.Desktop.Drive;

/// <summary>Waiting for objects and texts, and printing the object tree.</summary>
sealed class ScreenSteps(Driver driver)
{
    VisibleObjects Visible => driver.Visible;

    [Step("wait NAME", "until the object is visible")]
    public Condition IsVisible(string name) => () => Visible.Find(name).Count > 0 ? null : Visible.WhyNotFound(name);

    [Step("wait NAME SECONDS", "the same with another time limit")]
    public IEnumerable WaitVisible(string name, double seconds) => driver.Until(IsVisible(name), seconds);

    [Step("wait gone NAME", "until no object of this name is visible")]
    public Condition IsGone(string name) => () => Visible.Find(name) is [var first, ..] ? $"{first.Object.Path} is visible" : null;

    [Step("wait gone NAME SECONDS", "the same with another time limit")]
    public IEnumerable WaitGone(string name, double seconds) => driver.Until(IsGone(name), seconds);

    [Step("expect text TEXT...", "until a visible text contains it")]
    public Condition HasText(string text) => () => FindText(text) is null ? "no visible text contains it" : null;

    [Step("expect no text TEXT...", "until none does")]
    public Condition HasNoText(string text) => () => FindText(text) is { } shown ? $"\"{shown}\" is visible" : null;

    [Step("tree", "prints all objects with their positions and components")]
    public void PrintTree()
    {
        foreach (var root in driver.World.Scenes.All.SelectMany(scene => scene.Roots)) Console.Write(TreeDump.Of(root));
    }

    [Step("tree NAME", "prints one object and its descendants")]
    public IEnumerable PrintTree(string name)
    {
        // Without this wait the lookup below could be empty and index 0 would throw; of several
        // matches, the first is printed.
        yield return driver.Until(IsVisible(name));
        Console.Write(TreeDump.Of(Visible.Find(name)[0].Object));
    }

    /// <summary>
    /// Variables are expanded at each poll, so "$gold coins" with 500 remembered looks for "500
    /// coins"; a variable that was not remembered throws.
    /// </summary>
    string? FindText(string text)
    {
        string wanted = driver.Steps<ValueSteps>().Expand(text);
        return Visible.Texts.FirstOrDefault(shown => shown.Contains(wanted));
    }
}
