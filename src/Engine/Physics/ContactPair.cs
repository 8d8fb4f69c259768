using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>The pooled record behind a <see cref="Contact"/>. Normal and velocity are as <see cref="First"/> sees them.</summary>
sealed class ContactPair
{
    readonly List<(Component Component, bool IsFirst)> _listeners = [];

    public long Id;
    public Collider First = null!, Second = null!;
    public SceneObject? FirstBodyObject, SecondBodyObject;
    public bool IsTrigger, HasBegun, IsOver;
    public Vector3 Point, Normal, RelativeVelocity;

    /// <summary>The last step in which the colliders touched.</summary>
    public long Step;

    /// <summary>When they met, as a fraction of their first step.</summary>
    public float Time;

    /// <summary>A pair with a collider that is switched off is neither tested nor reported.</summary>
    public bool IsSuspended => !First.IsSimulated || !Second.IsSimulated;

    public void SendBegin()
    {
        HasBegun = true;
        FirstBodyObject = First.AttachedBody?.Object;
        SecondBodyObject = Second.AttachedBody?.Object;
        FindListeners(First, isFirst: true);
        FindListeners(Second, isFirst: false);
        for (int i = 0; i < _listeners.Count; i++)
        {
            // An earlier handler may have stopped this listener, which then hears nothing of the contact.
            if (!_listeners[i].Component.IsRunning) _listeners.RemoveAt(i--);
            else Send<IContactBegin>(i, static (listener, contact) => listener.OnContactBegin(contact));
        }
    }

    public void SendStay()
    {
        for (int i = 0; i < _listeners.Count && !IsOver; i++)
            if (_listeners[i].Component.IsRunning) Send<IContactStay>(i, static (listener, contact) => listener.OnContactStay(contact));
    }

    public void SendEnd()
    {
        for (int i = 0; i < _listeners.Count; i++)
        {
            // A component that was removed from a living object has nothing more to do with that object's contacts.
            if (_listeners[i].Component is { IsDestroyed: true, Object.IsDestroyed: false }) continue;
            Send<IContactEnd>(i, static (listener, contact) => listener.OnContactEnd(contact));
        }
    }

    public void Clear()
    {
        _listeners.Clear();
        First = Second = null!;
        FirstBodyObject = SecondBodyObject = null;
        HasBegun = IsOver = false;
        Point = Normal = default;
    }

    void FindListeners(Collider collider, bool isFirst)
    {
        AddListeners(collider.Object, isFirst);
        if (collider.AttachedBody is { } body && body.Object != collider.Object) AddListeners(body.Object, isFirst);
    }

    void AddListeners(SceneObject owner, bool isFirst)
    {
        foreach (var component in owner.ComponentSpan)
            if (component is IContactBegin or IContactStay or IContactEnd) _listeners.Add((component, isFirst));
    }

    void Send<T>(int index, Action<T, Contact> call)
    {
        var (component, isFirst) = _listeners[index];
        if (component is not T listener) return;
        try
        {
            call(listener, new Contact(this, isFirst));
        }
        catch (Exception e)
        {
            Log.Exception(e, component.ToString());
        }
    }
}
