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
public enum StoreError { Other, InUse, DiskFull, Damaged, ReadOnly }

/// <summary>A store operation failed; nothing of its transaction was written.</summary>
public sealed class StoreException(string message, Exception? inner = null, StoreError problem = StoreError.Other)
    : Exception(message, inner)
{
    public StoreError Error => problem;

    /// <summary>The line of the mistake in a text file, from 1; 0 for anything else.</summary>
    public int Line { get; init; }

    /// <summary>Classifies an exception, including I/O errors of plain files.</summary>
    public static StoreError ErrorOf(Exception e) => e switch
    {
        StoreException store => store.Error,
        UnauthorizedAccessException => StoreError.ReadOnly,
        IOException => ErrorOf(e.HResult & 0xFFFF),
        _ => StoreError.Other,
    };

    /// <summary>Classifies the system's own error codes.</summary>
    static StoreError ErrorOf(int code) => (OperatingSystem.IsWindows(), code) switch
    {
        (true, 39 or 112) or (false, 28) => StoreError.DiskFull,
        (true, 32 or 33) or (false, 11 or 35) => StoreError.InUse,
        (true, 19) or (false, 30) => StoreError.ReadOnly,
        // The disk can't read it any more.
        (true, 23 or 1117) or (false, 5) => StoreError.Damaged,
        _ => StoreError.Other,
    };
}
