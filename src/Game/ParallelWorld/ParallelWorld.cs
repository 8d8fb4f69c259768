namespace Kelvarin.Game;

public sealed class ParallelWorld : ServerModule;
