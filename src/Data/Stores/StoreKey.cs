namespace Kelvarin.Data;

/// <summary>The key of a row: a number or a text. Numbers are ordered as numbers and come before texts.</summary>
public readonly record struct StoreKey
{
    readonly string? _text;

    public StoreKey(long number) => Number = number;
    public StoreKey(string text) => _text = text;

    /// <summary>0 for a text.</summary>
    public long Number { get; }

    internal object Value => _text is null ? Number : _text;

    public static implicit operator StoreKey(long number) => new(number);
    public static implicit operator StoreKey(string text) => new(text);

    public override string ToString() => _text ?? Number.ToString();
}

public readonly record struct StoreRow(StoreKey Key, byte[] Value);

/// <summary>Why a store refuses, as far as the player can do something about it.</summary>
public enum StoreError { Other, InUse, DiskFull, Damaged }

/// <summary>The store refused or failed; nothing of the transaction was written.</summary>
public sealed class StoreException(string message, Exception? inner = null, StoreError problem = StoreError.Other)
    : Exception(message, inner)
{
    public StoreError Error => problem;

    /// <summary>Also for errors of plain files.</summary>
    public static StoreError ErrorOf(Exception e) => e switch
    {
        StoreException store => store.Error,
        IOException when (e.HResult & 0xFFFF) is 28 or 112 or 39 => StoreError.DiskFull,
        _ => StoreError.Other,
    };
}
