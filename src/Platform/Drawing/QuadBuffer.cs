using System.Runtime.InteropServices;
using Kelvarin.Engine;
using Silk.NET.OpenGL;

namespace Kelvarin.Platform;

/// <summary>The frame's quads on the graphics device. All share one index buffer.</summary>
sealed unsafe class QuadBuffer
{
    /// <summary>As many as 16-bit indices reach; a longer run is drawn in pieces.</summary>
    const int MaxQuads = 16384;

    readonly GL _gl;
    readonly uint _layout, _vertices;

    public QuadBuffer(GL gl)
    {
        _gl = gl;
        _layout = gl.GenVertexArray();
        _vertices = gl.GenBuffer();
        gl.BindVertexArray(_layout);

        var pattern = new ushort[MaxQuads * 6];
        for (int i = 0; i < MaxQuads; i++)
        {
            int corner = i * 4, at = i * 6;
            (pattern[at], pattern[at + 1], pattern[at + 2]) = ((ushort)corner, (ushort)(corner + 1), (ushort)(corner + 2));
            (pattern[at + 3], pattern[at + 4], pattern[at + 5]) = ((ushort)corner, (ushort)(corner + 2), (ushort)(corner + 3));
        }
        gl.BindBuffer(BufferTargetARB.ElementArrayBuffer, gl.GenBuffer());
        gl.BufferData<ushort>(BufferTargetARB.ElementArrayBuffer, pattern, BufferUsageARB.StaticDraw);

        gl.BindBuffer(BufferTargetARB.ArrayBuffer, _vertices);
        uint size = (uint)sizeof(Vertex);
        for (uint place = 0; place < 5; place++) gl.EnableVertexAttribArray(place);
        gl.VertexAttribPointer(0, 3, VertexAttribPointerType.Float, false, size, Offset(nameof(Vertex.Position)));
        gl.VertexAttribPointer(1, 2, VertexAttribPointerType.Float, false, size, Offset(nameof(Vertex.Uv)));
        gl.VertexAttribPointer(2, 4, VertexAttribPointerType.UnsignedByte, true, size, Offset(nameof(Vertex.Color)));
        gl.VertexAttribIPointer(3, 1, VertexAttribIType.UnsignedShort, size, (void*)(size - sizeof(ushort)));
        gl.VertexAttribPointer(4, 1, VertexAttribPointerType.HalfFloat, false, size, Offset(nameof(Vertex.Custom)));

        static void* Offset(string member) => (void*)Marshal.OffsetOf<Vertex>(member);
    }

    public void Send(ReadOnlySpan<Vertex> vertices)
    {
        if (vertices.IsEmpty) return;
        _gl.BindBuffer(BufferTargetARB.ArrayBuffer, _vertices);
        _gl.BufferData(BufferTargetARB.ArrayBuffer, vertices, BufferUsageARB.StreamDraw);
    }

    public void Draw(int first, int count)
    {
        _gl.BindVertexArray(_layout);
        for (; count > 0; first += MaxQuads, count -= MaxQuads)
        {
            uint indices = (uint)Math.Min(count, MaxQuads) * 6;
            _gl.DrawElementsBaseVertex(PrimitiveType.Triangles, indices, DrawElementsType.UnsignedShort, null, first * 4);
        }
    }
}
