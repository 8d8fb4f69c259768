namespace Kelvarin.Game;

public sealed class Chat : ServerModule;
