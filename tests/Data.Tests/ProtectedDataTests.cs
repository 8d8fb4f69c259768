namespace Kelvarin.Data.Tests;

public class ProtectedDataTests
{
    [Fact]
    public void Only_the_same_key_opens_sealed_bytes()
    {
        string before = DataFolder.Root;
        DataFolder.Root = Directory.CreateTempSubdirectory("protected").FullName;
        try
        {
            byte[] content = [1, 2, 3], sealedBytes = ProtectedData.Protect(content);
            Assert.Equal(content, ProtectedData.Unprotect(sealedBytes));
            Assert.NotEqual(sealedBytes, ProtectedData.Protect(content));
            Assert.Null(ProtectedData.Unprotect([.. sealedBytes[..^1], (byte)(sealedBytes[^1] + 1)]));
            Assert.Null(ProtectedData.Unprotect([]));
            string key = Path.Combine(DataFolder.Root, "protection.key");
            if (!OperatingSystem.IsWindows()) Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite, File.GetUnixFileMode(key));
            File.WriteAllText(key, "damaged");
            Assert.Null(ProtectedData.Unprotect(sealedBytes));
        }
        finally
        {
            Directory.Delete(DataFolder.Root, recursive: true);
            DataFolder.Root = before;
        }
    }
}
