using System.Numerics;
using System.Runtime.InteropServices;

namespace Kelvarin.Engine;

/// <summary>One corner of a quad, as the device reads it.</summary>
[StructLayout(LayoutKind.Sequential, Pack = 4)]
public struct Vertex
{
    /// <summary>In the view's space: logical screen units for the user interface, world units for a camera.</summary>
    public Vector3 Position;
    public Vector2 Uv;

    /// <summary>Red in the lowest byte; not multiplied with alpha.</summary>
    public uint Color;

    /// <summary>Which of the draw call's textures; set by the queue.</summary>
    internal uint Slot;
}
