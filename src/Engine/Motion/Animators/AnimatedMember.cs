using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>A member of a live object that clips move, found once by path and name and set without a search from then on.</summary>
abstract class AnimatedMember(Destroyable owner)
{
    /// <summary>As it was before any clip moved it.</summary>
    public Vector4 Rest;

    /// <summary>Where a change of states found it.</summary>
    public Vector4 Left;

    /// <summary>Where the present state wants it.</summary>
    public Vector4 Wanted;

    public bool IsDestroyed => owner.IsDestroyed;

    /// <summary>Has no values in between.</summary>
    public virtual bool IsStepped => false;

    public abstract Vector4 Read();
    public abstract void Write(Vector4 value);

    /// <summary>Between where it was left and where it is wanted.</summary>
    public virtual Vector4 Between(float share) => IsStepped ? Wanted : Vector4.Lerp(Left, Wanted, share);

    /// <summary>Null, with the reason, when there is no such member below this object.</summary>
    public static AnimatedMember? Find(SceneObject root, ClipTrack track, Sprite[] sprites, out string problem)
    {
        problem = "";
        var at = track.Path.Length == 0 ? root : root.Find(track.Path);
        if (at is null) problem = $"there is no object \"{track.Path}\"";
        else if (track.Component.Length == 0 && track.Member == ClipTrack.Active) return new Switch(at);
        else if (Component(at, track.Component) is not { } component) problem = $"{at.Path} has no {track.Component}";
        else
        {
            string[] names = track.Member.Split('.');
            int part = names.Length == 2 ? PartNamed(names[1]) : -1;
            var member = StoredType.Of(component).Member(names[0]);
            if (member is not null && (names.Length == 1 || part >= 0) && Make(component, member, part, sprites) is { } made) return made;
            problem = $"{track.Component} has no member \"{track.Member}\" that a clip can move";
        }
        return null;
    }

    static Component? Component(SceneObject at, string name)
    {
        if (StoredType.Find(name)?.Type is not { } type) return null;
        foreach (var component in at.Components)
            if (type.IsInstanceOfType(component)) return component;
        return null;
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
            : type == typeof(bool) ? new Flag(component, member)
            : type == typeof(Sprite) ? new Picture(component, member, sprites)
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

        /// <summary>The short way for each angle.</summary>
        public override Vector4 Between(float share)
        {
            var way = Wanted - Left;
            for (int i = 0; i < 3; i++) way[i] = MathF.IEEERemainder(way[i], 360);
            return Left + way * share;
        }
    }

    sealed class Whole(Component owner, StoredMember member) : AnimatedMember(owner)
    {
        public override Vector4 Read() => new(member.Get<int>(owner), 0, 0, 0);
        public override void Write(Vector4 value) => member.Set(owner, (int)MathF.Round(value.X));
    }

    sealed class Flag(Component owner, StoredMember member) : AnimatedMember(owner)
    {
        public override bool IsStepped => true;
        public override Vector4 Read() => new(member.Get<bool>(owner) ? 1 : 0, 0, 0, 0);
        public override void Write(Vector4 value) => member.Set(owner, value.X >= 0.5f);
    }

    sealed class Switch(SceneObject owner) : AnimatedMember(owner)
    {
        public override bool IsStepped => true;
        public override Vector4 Read() => new(owner.IsActive ? 1 : 0, 0, 0, 0);
        public override void Write(Vector4 value) => owner.IsActive = value.X >= 0.5f;
    }

    /// <summary>Numbers stand for the controller's sprites; -1 is the one from before.</summary>
    sealed class Picture(Component owner, StoredMember member, Sprite[] sprites) : AnimatedMember(owner)
    {
        readonly object? _own = member.Get(owner);
        int _shown = -1;

        public override bool IsStepped => true;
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
