namespace Kelvarin.Game;

public sealed class Map : ServerModule;
