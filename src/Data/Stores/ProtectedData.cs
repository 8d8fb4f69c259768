using System.Security.Cryptography;

namespace Kelvarin.Data;

/// <summary>Encrypts data for the current user on this machine, with a random key in a file that only its owner can read.</summary>
public static class ProtectedData
{
    const int Nonce = 12, Tag = 16, KeySize = 32;

    static string KeyFile(string folder) => Path.Combine(folder, "protection.key");

    /// <summary>Copies the key, without which nothing of this can be read.</summary>
    public static void BackUp(string folder) => new BackedUpFile(KeyFile(folder)).BackUp(file => Read(file));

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

    static byte[] Key(string folder) => new BackedUpFile(KeyFile(folder)).Open(() =>
    {
        if (File.Exists(KeyFile(folder))) return Read(KeyFile(folder));
        byte[] key = RandomNumberGenerator.GetBytes(KeySize);
        Directory.CreateDirectory(folder);
        DataFolder.Write(KeyFile(folder), [.. key, .. BitConverter.GetBytes(Checksum.Of(key))]);
        return key;
    });

    static byte[] Read(string file)
    {
        byte[] content = File.ReadAllBytes(file);
        bool isGood = content.Length switch
        {
            // Written by an earlier version, without a checksum.
            KeySize => true,
            KeySize + sizeof(uint) => Checksum.Of(content.AsSpan(0, KeySize)) == BitConverter.ToUInt32(content, KeySize),
            _ => false,
        };
        return isGood ? content[..KeySize] : throw new StoreException($"{file} holds no key", problem: StoreError.Damaged);
    }
}
