namespace Kelvarin.Rules;

/// <summary>A room's theme; the room finder has a tab for each.</summary>
public enum RoomType { Invalid, Star, Ancient, Cartoon, Fiction, Game, Europe }
