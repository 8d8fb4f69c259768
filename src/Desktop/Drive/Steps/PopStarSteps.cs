/*
 * Plays the star game by tapping groups, and prepares boards and levels for a test. Find is at the
 * centre: it returns a star only when the board can be played, is at rest and has a group left, so
 * the other steps also use it as their sign that the board is ready. Changes of level wait only
 * until the old board is given up, and the next step's own wait covers the arrival of the new
 * stars.
 */
using System.Collections;
using Kelvarin.Game;
using Kelvarin.Rules;

namespace Kelvarin.Desktop.Drive;

enum StarGroup { Largest, Smallest }

enum StarPattern
{
    /// <summary>All of one colour.</summary>
    Alike,

    /// <summary>Only two at the top match, so that one tap ends the level.</summary>
    Apart,
}

/// <summary>Plays the star game with the mouse.</summary>
sealed class PopStarSteps(Driver driver)
{
    /// <summary>
    /// All cells of the board, row by row. Find goes through them in this order, which also decides
    /// between groups of equal size.
    /// </summary>
    static readonly (int I, int J)[] _cells =
        [.. from i in Enumerable.Range(0, PopStarCfg.RowNum) from j in Enumerable.Range(0, PopStarCfg.ColNum) select (i, j)];

    static PopStarPanel Panel => ParallelWorldManager.Instance?.StarPanel ?? throw new StepException("the parallel world is not open");

    [Step("pop GROUP", "taps the largest or the smallest group of stars, as soon as the board is at rest")]
    public IEnumerable Pop(StarGroup size)
    {
        // Filled by the condition itself, so that the star tapped is the one found by the last
        // poll, without a second search.
        Star? star = null;
        yield return driver.Until(() => (star = Find(size)) is null ? "no group of stars can be tapped" : null);
        yield return driver.Steps<PointerSteps>().Tap(star!.Object.Rect!.WorldBounds.Center);
    }

    [Step("star level LEVEL", "leaves the level in play for another one, and keeps the score")]
    public IEnumerable StartLevel(int level)
    {
        yield return driver.Until(() => Find(StarGroup.Largest) is null ? "the board is not in play" : null);
        Panel.CurLevel = level;
        // Here StarInitFinish is awaited as false: that shows that the new level has begun to set
        // up its stars.
        yield return driver.Until(() => Panel.StarInitFinish ? "no new stars appear" : null);
    }

    [Step("star restart", "begins the level in play again, with the score that it began with")]
    public IEnumerable RestartLevel()
    {
        yield return driver.Until(() => Find(StarGroup.Largest) is null ? "the board is not in play" : null);
        Panel.ReStartLevel();
        yield return driver.Until(() => Panel.StarInitFinish ? "no new stars appear" : null);
    }

    [Step("paint stars PATTERN", "paints a full board Alike, or Apart: all but two stars at the top touch other colours only")]
    public IEnumerable Paint(StarPattern pattern)
    {
        // Find alone would accept a board with gaps, but the painting below touches every cell and
        // needs a star in each.
        yield return driver.Until(
            () => Find(StarGroup.Largest) is null || _cells.Any(cell => Panel.Board[cell.I, cell.J] is null)
                ? "the board is not full" : null);
        // Neighbours differ by 1 along i and by 2 along j, which is never 0 modulo 5, so no two
        // that touch are alike.
        foreach (var (i, j) in _cells) Panel.Board[i, j]!.Color = pattern == StarPattern.Alike ? 0 : (i + 2 * j) % 5;
        // [9, 0] has colour 9 % 5 = 4 and [9, 1] had 11 % 5 = 1. With 4 for both they form the
        // only pair, as [8, 0], [8, 1] and [9, 2] have 3, 0 and 3.
        if (pattern == StarPattern.Apart) Panel.Board[9, 1]!.Color = Panel.Board[9, 0]!.Color;
    }

    /// <summary>Null while stars fall, or if no group is left.</summary>
    static Star? Find(StarGroup size)
    {
        if (!Panel.CanPlay) return null;
        // Each star is listed with the size of its group, so a group of five appears five times,
        // and any of its stars will do for the tap.
        var groups = (
            from cell in _cells
            let star = Panel.Board[cell.I, cell.J]
            where star is not null
            select (Star: star, Panel.Board.GetSelectedStars(cell.I, cell.J).Count)).ToList();
        // One moving star is enough to wait, since its place on the screen and the groups may
        // still change.
        if (groups.Exists(group => !group.Star.IsAtRest)) return null;
        // A single star is no group and can't be popped.
        groups.RemoveAll(group => group.Count < 2);
        if (groups.Count == 0) return null;
        // Among equal sizes the first in cell order is taken, so the same board gives the same
        // tap.
        return size == StarGroup.Largest ? groups.MaxBy(group => group.Count).Star : groups.MinBy(group => group.Count).Star;
    }
}
