using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>A member of a live object that clips animate. It is looked up once; reading and writing it allocates nothing.</summary>
abstract class AnimatedMember(Destroyable owner)
{
    /// <summary>Its value before any clip animated it.</summary>
    public Vector4 Rest;

    /// <summary>Its value when the current state was entered, which a cross-fade starts from.</summary>
    public Vector4 FadeStart;

    /// <summary>The value that the current clip gives it.</summary>
    public Vector4 Target;

    public bool IsDestroyed => owner.IsDestroyed;

    /// <summary>It jumps from value to value, in clips and in cross-fades.</summary>
    public bool IsStepped { get; set; }

    public abstract Vector4 Read();
    public abstract void Write(Vector4 value);

    /// <summary>Interpolates from <see cref="FadeStart"/> to <see cref="Target"/>.</summary>
    public virtual Vector4 Fade(float share) => IsStepped ? Target : Vector4.Lerp(FadeStart, Target, share);

    /// <summary>Returns null when the target has no such member, or one of a type that clips can't animate.</summary>
    public static AnimatedMember? Bind(Destroyable target, ClipTrack track, Sprite[] sprites)
    {
        if (target is not Component component)
            return track.Member == ClipTrack.Active ? new Switch((SceneObject)target) { IsStepped = true } : null;
        string[] names = track.Member.Split('.');
        int part = names.Length == 2 ? PartNamed(names[1]) : -1;
        if (names.Length > 1 && part < 0) return null;
        if (track.Component == ClipTrack.Material) return new MaterialProperty(component, names[0], part);
        return StoredType.Of(component).Member(names[0]) is { } member ? Make(component, member, part, sprites) : null;
    }

    static int PartNamed(string name) => name switch
    {
        "X" or "R" => 0,
        "Y" or "G" => 1,
        "Z" or "B" => 2,
        "W" or "A" => 3,
        _ => -1,
    };

    static AnimatedMember? Make(Component component, StoredMember member, int part, Sprite[] sprites)
    {
        var type = member.Type;
        return type == typeof(float) ? new Numbers<float>(component, member, part)
            : type == typeof(Vector2) ? new Numbers<Vector2>(component, member, part)
            : type == typeof(Vector3) ? new Numbers<Vector3>(component, member, part)
            : type == typeof(Vector4) ? new Numbers<Vector4>(component, member, part)
            : type == typeof(Color) ? new Numbers<Color>(component, member, part)
            : type == typeof(Quaternion) ? new Rotation(component, member, part)
            : type == typeof(int) ? new Whole(component, member)
            : type == typeof(bool) ? new Flag(component, member) { IsStepped = true }
            : type == typeof(Sprite) ? new Picture(component, member, sprites) { IsStepped = true }
            : null;
    }

    sealed class Numbers<T>(Component owner, StoredMember member, int part) : AnimatedMember(owner) where T : unmanaged
    {
        public override Vector4 Read()
        {
            var all = TweenValue.Pack(member.Get<T>(owner));
            return part < 0 ? all : new(all[part], 0, 0, 0);
        }

        public override void Write(Vector4 value)
        {
            if (part >= 0)
            {
                var all = TweenValue.Pack(member.Get<T>(owner));
                all[part] = value.X;
                value = all;
            }
            member.Set(owner, TweenValue.Unpack<T>(value));
        }
    }

    /// <summary>In degrees, so that a clip can turn something more than once.</summary>
    sealed class Rotation(Component owner, StoredMember member, int part) : AnimatedMember(owner)
    {
        public override Vector4 Read()
        {
            var angles = new Vector4(Angles.FromRotation(member.Get<Quaternion>(owner)), 0);
            return part < 0 ? angles : new(angles[part], 0, 0, 0);
        }

        public override void Write(Vector4 value)
        {
            var angles = new Vector3(value.X, value.Y, value.Z);
            if (part >= 0)
            {
                angles = Angles.FromRotation(member.Get<Quaternion>(owner));
                angles[part] = value.X;
            }
            member.Set(owner, Angles.ToRotation(angles));
        }

        /// <summary>Each angle takes the shorter way round.</summary>
        public override Vector4 Fade(float share)
        {
            var way = Target - FadeStart;
            for (int i = 0; i < 3; i++) way[i] = MathF.IEEERemainder(way[i], 360);
            return FadeStart + way * share;
        }
    }

    /// <summary>Writes to a copy of the material, so that others who share the original are unaffected.</summary>
    sealed class MaterialProperty(Component owner, string property, int part) : AnimatedMember(owner)
    {
        Material? Current => owner is Renderer renderer ? renderer.Material : ((Graphic)owner).Material;

        public override Vector4 Read()
        {
            var all = Current?.GetVector(property) ?? default;
            return part < 0 ? all : new(all[part], 0, 0, 0);
        }

        public override void Write(Vector4 value)
        {
            if (value == Read() && Current?.Numbers.ContainsKey(property) == true) return;
            if (Own() is not { } material) return;
            if (part >= 0)
            {
                var all = material.GetVector(property);
                all[part] = value.X;
                value = all;
            }
            material.Set(property, value);
        }

        Material? Own() => owner is Renderer renderer ? renderer.OwnMaterial() : ((Graphic)owner).OwnMaterial();
    }

    sealed class Whole(Component owner, StoredMember member) : AnimatedMember(owner)
    {
        public override Vector4 Read() => new(member.Get<int>(owner), 0, 0, 0);
        public override void Write(Vector4 value) => member.Set(owner, (int)MathF.Round(value.X));
    }

    sealed class Flag(Component owner, StoredMember member) : AnimatedMember(owner)
    {
        public override Vector4 Read() => new(member.Get<bool>(owner) ? 1 : 0, 0, 0, 0);
        public override void Write(Vector4 value) => member.Set(owner, value.X >= 0.5f);
    }

    sealed class Switch(SceneObject owner) : AnimatedMember(owner)
    {
        public override Vector4 Read() => new(owner.IsActive ? 1 : 0, 0, 0, 0);
        public override void Write(Vector4 value) => owner.IsActive = value.X >= 0.5f;
    }

    /// <summary>Values are indices of the controller's sprites; -1 is the sprite that the component had before.</summary>
    sealed class Picture(Component owner, StoredMember member, Sprite[] sprites) : AnimatedMember(owner)
    {
        readonly object? _own = member.Get(owner);
        int _shown = -1;

        public override Vector4 Read() => new(_shown, 0, 0, 0);

        public override void Write(Vector4 value)
        {
            int index = (int)value.X;
            if (index == _shown) return;
            _shown = index;
            member.Set(owner, (uint)index < (uint)sprites.Length ? sprites[index] : _own);
        }
    }
}
