namespace Script.UI.Diary;

/// <summary>What another player's figure still has to do.</summary>
public abstract record AgentSync;

public sealed record MoveTo(Vector2 Position) : AgentSync;

public sealed record Stoped : AgentSync;

public sealed record ExitArea : AgentSync;
