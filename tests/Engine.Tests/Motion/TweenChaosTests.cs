/*
 * Runs random tweens and sequences in a world with a hand-driven clock, while their callbacks give
 * random orders to other tweens. One builds a tween, hooks Act to its events and records it as a
 * Story; Act picks a Story and kills, restarts, completes or otherwise disturbs it. Problems
 * gather in a shared list, since a failure inside a callback surfaces as a log entry or a flag,
 * and the loop stops at the first frame that adds one. Afterwards everything is killed and no
 * tween may remain.
 */
using Kelvarin.Data;
using Kelvarin.Tests;

namespace Kelvarin.Engine.Tests;

/// <summary>Screens begin, stop, restart and destroy things from inside each other's callbacks, in any order.</summary>
public class TweenChaosTests
{
    sealed class Story(Tween tween, RectTransform owner)
    {
        public Tween Tween = tween;
        public RectTransform Owner = owner;
        /// <summary>
        /// Set when an order to kill really ended the tween, not when it ran out by itself, so a
        /// tween's own last callbacks are not held against it.
        /// </summary>
        public bool IsKilled;
    }

    [Fact, Trait("soak", "tweens")]
    public void Whatever_callbacks_do_the_dead_stay_silent_and_nothing_fails()
    {
        var random = new Random(Soak.Seed);
        var failures = new List<string>();
        // The log event is static, so entries from other threads can arrive here; comparing thread
        // ids keeps their exceptions out of this result.
        int thread = Environment.CurrentManagedThreadId;
        void Listen(LogEntry entry)
        {
            if (entry.Type == LogType.Exception && Environment.CurrentManagedThreadId == thread) failures.Add(entry.StackTrace);
        }
        Log.MessageLogged += Listen;
        var time = new ManualTime();
        using var world = new World(time);
        var rects = new List<RectTransform>();
        var stories = new List<Story>();
        int depth = 0;

        // Adds one rect per call until there are eight, then picks among them. After a destroy the
        // next call fills the gap, so the list is never empty when it is indexed.
        RectTransform Someone()
        {
            if (rects.Count < 8) rects.Add(new SceneObject("one").Add<RectTransform>());
            return rects[random.Next(rects.Count)];
        }

        Tween One(RectTransform rect, int nesting)
        {
            float duration = random.Next(5) == 0 ? 0 : random.NextSingle() * 0.3f;
            // Draws 4 and 5 mean a sequence and are possible only below nesting 2. A sequence can
            // therefore hold sequences, but their steps are plain tweens, which ends the recursion
            // between One and Several.
            var tween = random.Next(nesting < 2 ? 6 : 4) switch
            {
                0 => rect.MoveTo(new(random.Next(100), 0), duration),
                1 => rect.ScaleTo(random.NextSingle(), duration),
                2 => rect.TurnBy(random.Next(720), duration),
                3 => rect.Shake(new(5, 5), duration),
                _ => Several(rect, nesting),
            };
            if (random.Next(3) == 0) tween.Delay(random.NextSingle() * 0.1f);
            if (random.Next(4) == 0) tween.Repeat(random.Next(-1, 4));
            if (random.Next(4) == 0) tween.BackAndForth(random.Next(-1, 4));
            if (random.Next(4) == 0) tween.KeepAlive();
            if (random.Next(6) == 0) tween.From();
            var story = new Story(tween, rect);
            Action act = () => Act(story);
            tween.OnStart(act).OnPlay(act).OnUpdate(act).OnLoop(act).OnComplete(act);
            stories.Add(story);
            return tween;
        }

        Tween Several(RectTransform rect, int nesting)
        {
            var sequence = rect.Sequence();
            // Counts down to zero inclusive, so a sequence has one to four steps.
            for (int i = random.Next(4); i >= 0; i--)
            {
                if (random.Next(3) == 0) sequence.Wait(random.NextSingle() * 0.1f);
                if (random.Next(3) == 0) sequence.Insert(random.NextSingle() * 0.3f, () => Act(null));
                if (random.Next(3) == 0) sequence.Join(One(Someone(), nesting + 1));
                else sequence.Append(One(Someone(), nesting + 1));
            }
            return sequence;
        }

        void Act(Story? teller)
        {
            // Checked before the early return below, so a dead tween that speaks is noticed even
            // when this call gives no order.
            if (teller is { IsKilled: true }) failures.Add("a tween told something after it was killed");
            // Orders can raise callbacks at once and lead back here; the depth limit and the one
            // in twelve chance keep that from running away.
            if (depth > 3 || random.Next(12) > 0) return;
            depth++;
            var other = stories[random.Next(stories.Count)];
            switch (random.Next(12))
            {
                case 0:
                    // Steps of a sequence take no orders.
                    bool existed = other.Tween.Exists;
                    other.Tween.Kill();
                    // A step that refuses the order still exists, and a tween already over did not
                    // exist before; neither may be marked as killed.
                    other.IsKilled = existed && !other.Tween.Exists;
                    break;
                case 1: other.Tween.Restart(random.Next(2) == 0); break;
                case 2: other.Tween.Complete(random.Next(2) == 0); break;
                case 3: other.Tween.Pause(); break;
                case 4: other.Tween.Play(); break;
                case 5: other.Tween.PlayBackwards(); break;
                case 6: other.Tween.GoTo(random.NextSingle()); break;
                case 7: other.Tween.Rewind(); break;
                case 8: Someone().CompleteTweens(); break;
                case 9: One(Someone(), 0); break;
                case 10 when random.Next(4) == 0:
                    var doomed = Someone();
                    // Taken off the list first, so callbacks raised by the destruction cannot pick
                    // it and the check after the frame does not read it.
                    rects.Remove(doomed);
                    doomed.Object.Destroy();
                    break;
            }
            depth--;
        }

        for (int frame = 0; frame < Soak.Count(3000, 200_000) && failures.Count == 0; frame++)
        {
            if (random.Next(3) == 0 && stories.Count < 60) One(Someone(), 0);
            if (random.Next(20) == 0) Someone().KillTweens();
            // Dead tweens linger for a while, so that orders also go to references whose tween is
            // over.
            stories.RemoveAll(story => !story.Tween.Exists && random.Next(20) == 0);
            // Every tenth frame or so lasts 0.3 seconds, longer than any single duration drawn
            // above, so starts, rounds and ends fall together.
            time.Advance(random.Next(10) == 0 ? 0.3 : 1 / 60.0);
            world.NextFrame();
            // NaN or infinity in any of the three values spoils the sum, so one test covers them
            // all.
            foreach (var rect in rects)
                if (!float.IsFinite(rect.AnchoredPosition.X + rect.LocalScale.X + rect.LocalAngles.Z)) failures.Add("a value got lost");
        }
        // Must come before the assertion, which throws on failure and would leave the listener on
        // the static event.
        Log.MessageLogged -= Listen;
        Assert.Empty(failures);

        foreach (var rect in rects) rect.KillTweens();
        // Stories also hold tweens whose rect was destroyed and is no longer in the list above.
        foreach (var story in stories) story.Tween.Kill();
        time.Advance(0.1);
        world.NextFrame();
        Assert.DoesNotContain(stories, story => story.Tween.Exists);
    }
}
