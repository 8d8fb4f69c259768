/*
 * Forces a collection, a draw and a trim, and only then reads the process's memory and counts
 * objects, textures and meshes, so that garbage weighs less in the comparison of two results.
 */
using System.Diagnostics;
using Kelvarin.Engine;
using Kelvarin.Platform;

namespace Kelvarin.Desktop.Drive;

/// <summary>What the game holds now, after a collection.</summary>
readonly record struct MemoryUse(double Megabytes, double Managed, int Objects, int Textures, int Meshes)
{
    public static MemoryUse Measure(Driver driver)
    {
        const double megabyte = 1 << 20;
        // Drawing frees the textures that nothing uses any more.
        GC.Collect();
        driver.Visit.Draw();
        Allocator.Trim();
        var renderer = driver.Visit.Window.Renderer;
        using var own = Process.GetCurrentProcess();
        int objects = driver.World.Scenes.All.SelectMany(scene => scene.Roots).Sum(root => root.GetAllInChildren<Transform>().Count);
        // False, because a collection has just been forced. The working set covers native memory
        // too, so Managed isn't to be added to it.
        return new(own.WorkingSet64 / megabyte, GC.GetTotalMemory(false) / megabyte, objects, renderer.TextureCount, renderer.MeshCount);
    }

    public override string ToString() =>
        $"{Megabytes:0} MB, {Managed:0} of them managed; {Objects} objects, {Textures} textures, {Meshes} meshes";
}
