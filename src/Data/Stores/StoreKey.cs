namespace Kelvarin.Data;

/// <summary>A row's key: a number or a string. Numbers sort numerically and before strings.</summary>
public readonly record struct StoreKey
{
    readonly string? _text;

    public StoreKey(long number) => Number = number;
    public StoreKey(string text) => _text = text;

    /// <summary>The numeric key; 0 for a string key.</summary>
    public long Number { get; }

    internal object Value => _text is null ? Number : _text;

    public static implicit operator StoreKey(long number) => new(number);
    public static implicit operator StoreKey(string text) => new(text);

    public override string ToString() => _text ?? Number.ToString();
}

public readonly record struct StoreRow(StoreKey Key, byte[] Value);

/// <summary>The causes of failure that the player can act on.</summary>
public enum StoreError { Other, InUse, DiskFull, Damaged }

/// <summary>A store operation failed; nothing of its transaction was written.</summary>
public sealed class StoreException(string message, Exception? inner = null, StoreError problem = StoreError.Other)
    : Exception(message, inner)
{
    public StoreError Error => problem;

    /// <summary>Classifies an exception, including I/O errors of plain files.</summary>
    public static StoreError ErrorOf(Exception e) => e switch
    {
        StoreException store => store.Error,
        IOException when (e.HResult & 0xFFFF) is 28 or 112 or 39 => StoreError.DiskFull,
        _ => StoreError.Other,
    };
}
