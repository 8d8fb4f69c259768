using System.Security.Cryptography;

namespace Kelvarin.Data;

/// <summary>Encrypts data for the current user on this machine, with a random key in a file that only its owner can read.</summary>
public static class ProtectedData
{
    const int Nonce = 12, Tag = 16;

    static string KeyFile(string folder) => Path.Combine(folder, "protection.key");

    public static byte[] Protect(ReadOnlySpan<byte> content, string folder)
    {
        byte[] sealedBytes = new byte[Nonce + Tag + content.Length];
        RandomNumberGenerator.Fill(sealedBytes.AsSpan(0, Nonce));
        using var cipher = new AesGcm(Key(folder), Tag);
        cipher.Encrypt(sealedBytes.AsSpan(0, Nonce), content, sealedBytes.AsSpan(Nonce + Tag), sealedBytes.AsSpan(Nonce, Tag));
        return sealedBytes;
    }

    /// <summary>Returns null for data that was encrypted with another key or tampered with.</summary>
    public static byte[]? Unprotect(ReadOnlySpan<byte> sealedBytes, string folder)
    {
        if (sealedBytes.Length < Nonce + Tag) return null;
        byte[] content = new byte[sealedBytes.Length - Nonce - Tag];
        using var cipher = new AesGcm(Key(folder), Tag);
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

    static byte[] Key(string folder)
    {
        if (Kept(folder) is { } kept) return kept;
        byte[] key = RandomNumberGenerator.GetBytes(32);
        Directory.CreateDirectory(folder);
        // Write under a temporary name, so that a process starting at the same moment can't read half a key.
        string path = KeyFile(folder), made = $"{path}.{Environment.ProcessId}";
        var options = new FileStreamOptions { Mode = FileMode.Create, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows()) options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        try
        {
            using (var file = new FileStream(made, options)) file.Write(key);
            File.Move(made, path, overwrite: File.Exists(path) && Kept(folder) is null);
            return key;
        }
        catch (IOException e)
        {
            File.Delete(made);
            return Kept(folder)
                ?? throw new StoreException($"can't store the key in {folder}: {e.Message}", e, StoreException.ErrorOf(e));
        }
    }

    static byte[]? Kept(string folder) =>
        File.Exists(KeyFile(folder)) && File.ReadAllBytes(KeyFile(folder)) is { Length: 32 } key ? key : null;
}
