namespace Kelvarin.Game;

public sealed class PrisonBreak : ServerModule;
