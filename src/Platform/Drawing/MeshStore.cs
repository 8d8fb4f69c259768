using System.Runtime.InteropServices;
using Kelvarin.Engine;
using Silk.NET.OpenGL;

namespace Kelvarin.Platform;

/// <summary>The meshes that are on the graphics device.</summary>
sealed unsafe class MeshStore(GL gl)
{
    readonly List<Record> _records = [];

    sealed class Record(MeshStore store, Mesh mesh)
    {
        public readonly MeshStore Store = store;
        public readonly WeakReference<Mesh> Mesh = new(mesh);
        public uint Layout, Vertices, Triangles;
    }

    public void Draw(Mesh mesh)
    {
        if (mesh.Triangles.Length == 0) return;
        if (mesh.Device is not Record record || record.Store != this) record = Create(mesh);
        gl.BindVertexArray(record.Layout);
        gl.DrawElements(PrimitiveType.Triangles, (uint)mesh.Triangles.Length, DrawElementsType.UnsignedInt, null);
    }

    public void FreeGone()
    {
        for (int i = _records.Count - 1; i >= 0; i--)
        {
            var record = _records[i];
            if (record.Mesh.TryGetTarget(out var mesh) && !mesh.IsDestroyed) continue;
            gl.DeleteVertexArray(record.Layout);
            gl.DeleteBuffer(record.Vertices);
            gl.DeleteBuffer(record.Triangles);
            if (mesh is not null) mesh.Device = null;
            _records[i] = _records[^1];
            _records.RemoveAt(_records.Count - 1);
        }
    }

    Record Create(Mesh mesh)
    {
        var record = new Record(this, mesh)
        {
            Layout = gl.GenVertexArray(),
            Vertices = gl.GenBuffer(),
            Triangles = gl.GenBuffer(),
        };
        mesh.Device = record;
        _records.Add(record);
        gl.BindVertexArray(record.Layout);
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, record.Vertices);
        gl.BufferData<MeshVertex>(BufferTargetARB.ArrayBuffer, mesh.Vertices, BufferUsageARB.StaticDraw);
        gl.BindBuffer(BufferTargetARB.ElementArrayBuffer, record.Triangles);
        gl.BufferData<int>(BufferTargetARB.ElementArrayBuffer, mesh.Triangles, BufferUsageARB.StaticDraw);
        uint size = (uint)sizeof(MeshVertex);
        Attribute(0, 3, VertexAttribPointerType.Float, false, nameof(MeshVertex.Position));
        Attribute(1, 2, VertexAttribPointerType.Float, false, nameof(MeshVertex.Uv));
        Attribute(2, 4, VertexAttribPointerType.UnsignedByte, true, nameof(MeshVertex.Color));
        Attribute(3, 3, VertexAttribPointerType.Float, false, nameof(MeshVertex.Normal));
        return record;

        void Attribute(uint place, int parts, VertexAttribPointerType type, bool normalized, string member)
        {
            gl.EnableVertexAttribArray(place);
            gl.VertexAttribPointer(place, parts, type, normalized, size, (void*)Marshal.OffsetOf<MeshVertex>($"<{member}>k__BackingField"));
        }
    }
}
