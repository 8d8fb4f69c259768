namespace Kelvarin.Game;

/// <summary>Bolts of light that fly from a card to the targets of its skill, to show where an effect comes from.</summary>
public sealed partial class SkillBolts : Component
{
    const float FlightTime = 0.22f;

    /// <summary>Drawn pointing up.</summary>
    [Stored] Image _bolt;

    FreeUsedList<Image> _pool = null!;

    protected override void OnCreate() => _pool = new(this, () => _bolt.Object.Copy().Get<Image>()!);

    /// <summary>Completes when all have arrived, and at once if no target is anywhere else.</summary>
    public async CoroutineTask Fly(FieldRenderer from, List<FieldRenderer> targets, Color color, float tempo)
    {
        float flightTime = FlightTime / tempo;
        _pool.Recycle();
        var start = Transform.ToLocalPoint(from.Transform.Position);
        foreach (var target in targets)
        {
            if (target == from) continue;
            var end = Transform.ToLocalPoint(target.Transform.Position);
            var bolt = _pool.Alloc(Object);
            bolt.Color = color;
            bolt.Transform.LocalPosition = start;
            bolt.Transform.LocalAngles = new(0, 0, float.RadiansToDegrees(MathF.Atan2(start.X - end.X, end.Y - start.Y)));
            bolt.Transform.MoveLocalTo(end, flightTime).Ease(Ease.InQuad);
        }
        if (_pool.Used.Count == 0) return;
        await this.Delay(flightTime);
        foreach (var bolt in _pool.Used) bolt.Transform.KillTweens();
        _pool.Recycle();
    }
}
