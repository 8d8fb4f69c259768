namespace Kelvarin.Data;

/// <summary>A pair of integers: a cell, or the two ends of a range.</summary>
[Stored]
public readonly partial record struct Vector2i(int X, int Y);
