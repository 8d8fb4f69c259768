namespace Kelvarin.Game;

public sealed class Journal : ServerModule;
