using System.Numerics;

namespace Kelvarin.Engine;

/// <summary>
/// Two colliders that touch or overlap, seen from one of them. The values of one contact are equal from its begin to its end, so it
/// can be kept in a set; when the same colliders meet again, that is another contact.
/// </summary>
public readonly struct Contact : IEquatable<Contact>
{
    readonly long _id;

    internal Contact(ContactPair pair, bool isFirst)
    {
        float sign = isFirst ? 1 : -1;
        _id = pair.Id;
        Own = isFirst ? pair.First : pair.Second;
        Other = isFirst ? pair.Second : pair.First;
        OwnBodyObject = isFirst ? pair.FirstBodyObject : pair.SecondBodyObject;
        IsTrigger = pair.IsTrigger;
        Point = pair.Point;
        Normal = pair.Normal * sign;
        RelativeVelocity = pair.RelativeVelocity * sign;
    }

    public Collider Own { get; }

    /// <summary>May be deactivated or destroyed already; its object's name, tag and components can still be read.</summary>
    public Collider Other { get; }

    /// <summary>The object of the body that carries the own collider, or null if that is static.</summary>
    public SceneObject? OwnBodyObject { get; }

    /// <summary>True if one of the two is a trigger, false for a collision.</summary>
    public bool IsTrigger { get; }

    /// <summary>Where they last touched, in world space. Only collisions have a point and a normal.</summary>
    public Vector3 Point { get; }

    /// <summary>Points away from the other collider.</summary>
    public Vector3 Normal { get; }

    /// <summary>The other body's velocity minus the own one, just before they met.</summary>
    public Vector3 RelativeVelocity { get; }

    public bool Equals(Contact other) => _id == other._id;
    public override bool Equals(object? obj) => obj is Contact other && Equals(other);
    public override int GetHashCode() => _id.GetHashCode();
    public static bool operator ==(Contact left, Contact right) => left.Equals(right);
    public static bool operator !=(Contact left, Contact right) => !left.Equals(right);
}

/// <summary>For running components on a collider's object or on its body's object: 2D and 3D, collisions and triggers alike.</summary>
public interface IContactBegin
{
    void OnContactBegin(Contact contact);
}

/// <summary>Called after every later step for as long as the contact lasts and both colliders are switched on.</summary>
public interface IContactStay
{
    void OnContactStay(Contact contact);
}

/// <summary>Called once for every contact that began while the component ran, even if the end is its own object's deactivation.</summary>
public interface IContactEnd
{
    void OnContactEnd(Contact contact);
}
