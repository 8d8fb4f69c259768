using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// Draws the particle systems on and below its object as part of a canvas: in the order of the tree, cut by masks, and faded by canvas
/// groups and its own colour. They are written in world units, so the same effect serves in a scene; its origin is the pivot.
/// </summary>
public sealed partial class UiParticle : Graphic
{
    readonly List<ParticleSystemRenderer> _renderers = [];

    public UiParticle() => RaycastTarget = false;

    /// <summary>Canvas units for one world unit of the effect.</summary>
    [Stored] public float Scale { get; set; } = 200;

    /// <summary>Keeps its own <see cref="Scale"/> below another UI particle, instead of taking that one's.</summary>
    [Stored] public bool IgnoreParent { get; set; }

    /// <summary>From the world in which its systems simulate, the canvas measured in their units, to the scene.</summary>
    internal Matrix4x4 ParticlesToScene => Matrix4x4.CreateScale(Unit) * (RootCanvas?.Transform.ToWorld ?? Matrix4x4.Identity);

    /// <summary>Particles fly wherever they like, so a mask has to cut them rather than leave them out.</summary>
    protected internal override float Overhang => float.PositiveInfinity;

    float Unit => !IgnoreParent && Object.Parent?.GetInParents<UiParticle>() is { } outer ? outer.Unit : Math.Max(Scale, 0.0001f);

    Canvas? RootCanvas
    {
        get
        {
            var canvas = Canvas;
            while (canvas?.Object.Parent?.GetInParents<Canvas>() is { } outer) canvas = outer;
            return canvas;
        }
    }

    /// <summary>From an object's space to the world of its systems. Positions below it count in world units too.</summary>
    internal Matrix4x4 PlaceOf(Transform transform)
    {
        var (local, at) = (Matrix4x4.Identity, transform);
        bool isBelow = transform.Object.IsDescendantOf(Object);
        for (; isBelow && at != Transform; at = at.Parent!)
        {
            var step = Matrix4x4.CreateScale(at.LocalScale) * Matrix4x4.CreateFromQuaternion(at.LocalRotation);
            local *= step with { Translation = at.LocalPosition };
        }
        return local * Matrix4x4.CreateScale(Unit) * at.ToWorld * ParticleSpace.Inverse(ParticlesToScene);
    }

    protected internal override void Draw(DrawQueue queue, in Matrix4x4 world, Color color)
    {
        // The painter's matrix differs from the transform's while a control around it is pressed.
        var toView = Matrix4x4.CreateScale(1, 1, 0) * ParticlesToScene * Transform.FromWorld * world;
        var eye = queue.View.Eye with { Rotation = RootCanvas?.Transform.Rotation ?? Quaternion.Identity };
        if (!eye.IsOrthographic)
            eye = eye with
            {
                IsOrthographic = true,
                Zoom = eye.Zoom / Math.Max(Vector3.Distance(eye.Position, Transform.Position), 0.001f),
            };

        foreach (var renderer in RenderersInOrder())
        {
            if (renderer is not { IsRunning: true, System: { IsRunning: true } system } || !system.IsAlive(withChildren: false)) continue;
            system.Space.Update(system);
            if (system.Space.Host != this) continue;
            new ParticlePainter(renderer, system, queue, eye, toView, color).Paint(Material ?? renderer.Material);
        }
    }

    /// <summary>By sorting order; equal ones keep the order of the tree.</summary>
    List<ParticleSystemRenderer> RenderersInOrder()
    {
        _renderers.Clear();
        Object.GetAllInChildren(_renderers, onlyActive: true);
        for (int i = 1; i < _renderers.Count; i++)
            for (int j = i; j > 0 && _renderers[j - 1].SortingOrder > _renderers[j].SortingOrder; j--)
                (_renderers[j - 1], _renderers[j]) = (_renderers[j], _renderers[j - 1]);
        return _renderers;
    }
}
