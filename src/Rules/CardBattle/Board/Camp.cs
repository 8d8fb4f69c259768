namespace Script.UI.CardBattle.Servers.Battlefields;

/// <summary>Sides as one fighter sees them.</summary>
public enum Camp { Self, Enemy, Both }
