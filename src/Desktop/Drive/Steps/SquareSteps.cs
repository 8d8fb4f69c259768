using System.Collections;
using System.Numerics;
using Kelvarin.Engine;
using Kelvarin.Game;
using Kelvarin.Game.Square;

namespace Kelvarin.Desktop.Drive;

enum SquareTarget { Bubble, Diamond, Nothing }

/// <summary>Steps for the chat app's barrage square.</summary>
sealed class SquareSteps(Driver driver)
{
    [Step("shoot TARGET", "stops the square once a bubble, the diamond or nothing can be hit, aims the dragon and taps it")]
    public IEnumerable Shoot(SquareTarget target)
    {
        yield return driver.Steps<PointerSteps>().Move("DragonRect");
        var square = ChatManager.Current.Object.GetInChildren<ChatSocial>()!;
        var sky = square.DragonRect.Object.Parent!;
        float? angle;
        for (int frames = 0; (angle = FindAngle(square, target)) is null; frames++)
        {
            if (frames > 10_000) throw new StepException($"no shot would hit {target}");
            yield return null;
        }
        foreach (var child in sky.Children) child.Rect!.PauseTweens();
        square.DragonRect.LocalRotation = Quaternion.CreateFromAxisAngle(Vector3.UnitZ, angle.Value);
        yield return driver.Steps<PointerSteps>().Tap("DragonRect");
        yield return driver.Until(() => square.FlyingPoint.Object.Children.Count == 0 ? null : "the shot is still flying");
        foreach (var child in sky.Children) child.Rect!.PlayTweens();
    }

    [Step("shoot while turning", "taps the dragon as its aim sweeps over empty bubbles, and stops nothing")]
    public IEnumerable ShootWhileTurning()
    {
        yield return driver.Steps<PointerSteps>().Move("DragonRect");
        var square = ChatManager.Current.Object.GetInChildren<ChatSocial>()!;
        for (int frames = 0; !IsSweepingBubbles(square); frames++)
        {
            if (frames > 10_000) throw new StepException("the aim never swept over an empty bubble");
            yield return null;
        }
        yield return driver.Steps<PointerSteps>().Tap("DragonRect");
    }

    static bool IsSweepingBubbles(ChatSocial square)
    {
        var aim = square.FlyingPoint.WorldBounds.Center - square.DragonRect.WorldBounds.Center;
        float angle = MathF.Atan2(aim.X, -aim.Y);
        // The dragon turns on while the tap lasts and the shot flies.
        return Enumerable.Range(-1, 10).All(step => Trace(square, angle + step * 0.05f) == SquareTarget.Bubble);
    }

    /// <summary>An angle at which the shot hits the target with room to spare on both sides.</summary>
    static float? FindAngle(ChatSocial square, SquareTarget target)
    {
        const float Spare = 0.03f;
        for (float angle = 0; angle < MathF.Tau; angle += 2 * Spare)
            if (Enumerable.Range(-1, 3).All(side => Trace(square, angle + side * Spare) == target)) return angle;
        return null;
    }

    /// <summary>What a straight shot at this angle would hit if nothing moved; null if it would only graze something.</summary>
    static SquareTarget? Trace(ChatSocial square, float angle)
    {
        // A shot is tested at intervals, so it can pass through a sliver, such as a diamond that has just entered the screen.
        const float MinDepth = 36;
        var (origin, direction) = (square.DragonRect.WorldBounds.Center, new Vector2(MathF.Sin(angle), -MathF.Cos(angle)));
        for (float distance = 150; distance < 1450; distance += 12)
        {
            var target = TargetAt(square, origin + distance * direction);
            if (target != SquareTarget.Nothing)
                return TargetAt(square, origin + (distance + MinDepth) * direction) == target ? target : null;
        }
        return SquareTarget.Nothing;
    }

    static SquareTarget TargetAt(ChatSocial square, Vector2 point)
    {
        if (point.X < 0 || point.X > Screen.Width) return SquareTarget.Nothing;
        var hit = square.DragonRect.Object.Parent!.Children
            .Where(child => child.IsActive && child.Rect!.ContainsScreenPoint(point))
            .ToList();
        if (hit.Exists(child => child.Get<Bubble>() is { InfoType: BubbleInfoType.Null })) return SquareTarget.Bubble;
        return hit.Exists(child => child.Get<FlyDiamond>() is not null) ? SquareTarget.Diamond : SquareTarget.Nothing;
    }
}
