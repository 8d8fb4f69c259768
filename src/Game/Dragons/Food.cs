namespace Kelvarin.Game;

public sealed class Food : ServerModule;
