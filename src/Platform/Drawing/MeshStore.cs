using System.Runtime.InteropServices;
using Kelvarin.Engine;
using Silk.NET.OpenGL;

namespace Kelvarin.Platform;

/// <summary>The meshes that are on the graphics device.</summary>
sealed unsafe class MeshStore(GL gl, bool isSoftware)
{
    readonly List<Record> _records = [];

    sealed class Record(MeshStore store, Mesh mesh)
    {
        public readonly MeshStore Store = store;
        public readonly WeakReference<Mesh> Mesh = new(mesh);
        public readonly List<uint> Buffers = [];
        public uint Layout;

        /// <summary>For each sub-mesh.</summary>
        public TriangleRun[][] Runs = [];

        /// <summary>The buffer and the number of indices of the <see cref="RoughTriangles"/>, once they were needed.</summary>
        public (uint Buffer, int Count)? Rough;
    }

    /// <summary>The parts of a sub-mesh that need different code.</summary>
    public ReadOnlySpan<TriangleRun> RunsOf(Mesh mesh, int subMesh) => RecordOf(mesh).Runs[subMesh];

    public void Draw(Mesh mesh, int first, int count)
    {
        if (count == 0) return;
        gl.BindVertexArray(RecordOf(mesh).Layout);
        if (mesh.Surfaces.Length == 0)
        {
            // Attributes without a buffer read these constants.
            var plain = MeshSurface.Plain;
            gl.VertexAttrib4(4, plain.Glow, plain.Gloss, plain.Facets, plain.Outline);
            gl.VertexAttrib3(5, plain.Occlusion, plain.Paint, plain.MoodStep);
        }
        gl.DrawElements(PrimitiveType.Triangles, (uint)count, DrawElementsType.UnsignedInt, (void*)(first * sizeof(int)));
    }

    /// <summary>Draws all of the mesh with its <see cref="RoughTriangles"/>.</summary>
    public void DrawRough(Mesh mesh)
    {
        var record = RecordOf(mesh);
        gl.BindVertexArray(record.Layout);
        if (record.Rough is not var (buffer, count))
        {
            int[] triangles = RoughTriangles.Of(mesh);
            Upload(record, BufferTargetARB.ElementArrayBuffer, triangles);
            record.Rough = (buffer, count) = (record.Buffers[^1], triangles.Length);
        }
        gl.BindBuffer(BufferTargetARB.ElementArrayBuffer, buffer);
        gl.DrawElements(PrimitiveType.Triangles, (uint)count, DrawElementsType.UnsignedInt, null);
        // The layout remembers it.
        gl.BindBuffer(BufferTargetARB.ElementArrayBuffer, record.Buffers[0]);
    }

    public int Count => _records.Count;

    public void FreeUnused()
    {
        for (int i = _records.Count - 1; i >= 0; i--)
        {
            var record = _records[i];
            if (record.Mesh.TryGetTarget(out var mesh) && !mesh.IsDestroyed) continue;
            gl.DeleteVertexArray(record.Layout);
            foreach (uint buffer in record.Buffers) gl.DeleteBuffer(buffer);
            if (mesh is not null) mesh.Device = null;
            _records[i] = _records[^1];
            _records.RemoveAt(_records.Count - 1);
        }
    }

    Record RecordOf(Mesh mesh) => mesh.Device is Record record && record.Store == this ? record : Create(mesh);

    /// <summary>The attribute locations are those of common.glsl.</summary>
    Record Create(Mesh mesh)
    {
        var record = new Record(this, mesh) { Layout = gl.GenVertexArray() };
        mesh.Device = record;
        _records.Add(record);
        gl.BindVertexArray(record.Layout);
        (int[] triangles, record.Runs) = TriangleRuns.Of(mesh, isSplit: isSoftware);
        Upload(record, BufferTargetARB.ElementArrayBuffer, triangles);

        Upload(record, BufferTargetARB.ArrayBuffer, mesh.Vertices);
        Attribute<MeshVertex>(0, 3, nameof(MeshVertex.Position));
        Attribute<MeshVertex>(1, 2, nameof(MeshVertex.Uv));
        Attribute<MeshVertex>(2, 4, nameof(MeshVertex.Color), VertexAttribPointerType.UnsignedByte);
        Attribute<MeshVertex>(3, 3, nameof(MeshVertex.Normal));
        if (mesh.Surfaces.Length > 0)
        {
            Upload(record, BufferTargetARB.ArrayBuffer, mesh.Surfaces);
            Attribute<MeshSurface>(4, 4, nameof(MeshSurface.Glow));
            Attribute<MeshSurface>(5, 3, nameof(MeshSurface.Occlusion));
        }
        if (mesh.Skin is { } skin)
        {
            Upload(record, BufferTargetARB.ArrayBuffer, skin.Weights);
            gl.EnableVertexAttribArray(6);
            gl.VertexAttribIPointer(6, 4, VertexAttribIType.UnsignedInt, (uint)sizeof(BoneWeight), null);
            Attribute<BoneWeight>(7, 4, nameof(BoneWeight.Weights));
        }
        return record;
    }

    void Upload<T>(Record record, BufferTargetARB target, T[] values) where T : unmanaged
    {
        record.Buffers.Add(gl.GenBuffer());
        gl.BindBuffer(target, record.Buffers[^1]);
        gl.BufferData<T>(target, values, BufferUsageARB.StaticDraw);
    }

    void Attribute<T>(uint location, int parts, string property, VertexAttribPointerType type = VertexAttribPointerType.Float)
        where T : unmanaged
    {
        nint offset = Marshal.OffsetOf<T>($"<{property}>k__BackingField");
        gl.EnableVertexAttribArray(location);
        gl.VertexAttribPointer(location, parts, type, type != VertexAttribPointerType.Float, (uint)sizeof(T), (void*)offset);
    }
}
