using System.Numerics;
using System.Runtime.InteropServices;

namespace Kelvarin.Engine;

/// <summary>One corner of a quad, in the layout that the device reads.</summary>
[StructLayout(LayoutKind.Sequential, Pack = 2)]
public struct Vertex
{
    /// <summary>In the view's space: logical screen units for the user interface, world units for a camera.</summary>
    public Vector3 Position;
    public Vector2 Uv;

    /// <summary>Red in the lowest byte; not premultiplied.</summary>
    public uint Color;

    /// <summary>A free value for shaders with a vertex stage, which read it as vertexCustom. It starts as 0.</summary>
    public Half Custom;

    /// <summary>Which of the draw call's textures; set by the queue.</summary>
    public ushort Slot { get; internal set; }
}
