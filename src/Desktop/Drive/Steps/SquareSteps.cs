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
        for (int frames = 0; (angle = FindAngle(square, sky, target)) is null; frames++)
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

    /// <summary>An angle at which the shot hits the target with room to spare on both sides.</summary>
    static float? FindAngle(ChatSocial square, SceneObject sky, SquareTarget target)
    {
        const float Spare = 0.03f;
        for (float angle = 0; angle < MathF.Tau; angle += 2 * Spare)
            if (Trace(angle - Spare) == target && Trace(angle) == target && Trace(angle + Spare) == target) return angle;
        return null;

        SquareTarget Trace(float angle)
        {
            for (float distance = 150; distance < 1450; distance += 12)
            {
                var point = square.DragonRect.WorldBounds.Center + distance * new Vector2(MathF.Sin(angle), -MathF.Cos(angle));
                if (point.X < 0 || point.X > Screen.Width) break;
                var hit = sky.Children.Where(child => child.IsActive && child.Rect!.ContainsScreenPoint(point)).ToList();
                if (hit.Exists(child => child.Get<Bubble>() is { InfoType: BubbleInfoType.Null })) return SquareTarget.Bubble;
                if (hit.Exists(child => child.Get<FlyDiamond>() is not null)) return SquareTarget.Diamond;
            }
            return SquareTarget.Nothing;
        }
    }
}
