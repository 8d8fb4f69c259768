using System.Security.Cryptography;

namespace Kelvarin.Data;

/// <summary>Encrypts data for the current user on this machine, with a random key in a file that only its owner can read.</summary>
public static class ProtectedData
{
    const int Nonce = 12, Tag = 16;

    static string KeyFile => Path.Combine(DataFolder.Root, "protection.key");

    public static byte[] Protect(ReadOnlySpan<byte> content)
    {
        byte[] sealedBytes = new byte[Nonce + Tag + content.Length];
        RandomNumberGenerator.Fill(sealedBytes.AsSpan(0, Nonce));
        using var cipher = new AesGcm(Key(), Tag);
        cipher.Encrypt(sealedBytes.AsSpan(0, Nonce), content, sealedBytes.AsSpan(Nonce + Tag), sealedBytes.AsSpan(Nonce, Tag));
        return sealedBytes;
    }

    /// <summary>Returns null for data that was encrypted with another key or tampered with.</summary>
    public static byte[]? Unprotect(ReadOnlySpan<byte> sealedBytes)
    {
        if (sealedBytes.Length < Nonce + Tag) return null;
        byte[] content = new byte[sealedBytes.Length - Nonce - Tag];
        using var cipher = new AesGcm(Key(), Tag);
        try
        {
            cipher.Decrypt(sealedBytes[..Nonce], sealedBytes[(Nonce + Tag)..], sealedBytes.Slice(Nonce, Tag), content);
            return content;
        }
        catch (AuthenticationTagMismatchException)
        {
            return null;
        }
    }

    static byte[] Key()
    {
        if (Kept() is { } kept) return kept;
        byte[] key = RandomNumberGenerator.GetBytes(32);
        Directory.CreateDirectory(DataFolder.Root);
        // Write under a temporary name, so that a process starting at the same moment can't read half a key.
        string made = $"{KeyFile}.{Environment.ProcessId}";
        var options = new FileStreamOptions { Mode = FileMode.Create, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows()) options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        try
        {
            using (var file = new FileStream(made, options)) file.Write(key);
            File.Move(made, KeyFile, overwrite: File.Exists(KeyFile) && Kept() is null);
            return key;
        }
        catch (IOException e)
        {
            File.Delete(made);
            return Kept()
                ?? throw new StoreException($"can't store the key in {DataFolder.Root}: {e.Message}", e, StoreException.ErrorOf(e));
        }
    }

    static byte[]? Kept() => File.Exists(KeyFile) && File.ReadAllBytes(KeyFile) is { Length: 32 } key ? key : null;
}
