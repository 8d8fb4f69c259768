namespace Kelvarin.Game;

public sealed class Hatch : ServerModule;
