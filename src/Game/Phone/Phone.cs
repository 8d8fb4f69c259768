namespace Kelvarin.Game;

public sealed class Phone : ServerModule;
