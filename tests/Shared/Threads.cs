using System.Runtime.CompilerServices;

namespace Kelvarin.Tests;

static class Threads
{
    /// <summary>Parallel tests occupy threads of the pool, and the games still need some to load their assets.</summary>
    [ModuleInitializer]
    internal static void Add() => ThreadPool.SetMinThreads(64, 64);
}
