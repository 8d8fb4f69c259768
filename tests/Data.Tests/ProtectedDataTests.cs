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
            byte[] content = [1, 2, 3], sealedBytes = ProtectedData.Protect(content, DataFolder.Root);
            Assert.Equal(content, ProtectedData.Unprotect(sealedBytes, DataFolder.Root));
            Assert.NotEqual(sealedBytes, ProtectedData.Protect(content, DataFolder.Root));
            Assert.Null(ProtectedData.Unprotect([.. sealedBytes[..^1], (byte)(sealedBytes[^1] + 1)], DataFolder.Root));
            Assert.Null(ProtectedData.Unprotect([], DataFolder.Root));
            string key = Path.Combine(DataFolder.Root, "protection.key");
            if (!OperatingSystem.IsWindows()) Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite, File.GetUnixFileMode(key));
            File.WriteAllText(key, "damaged");
            Assert.Null(ProtectedData.Unprotect(sealedBytes, DataFolder.Root));
        }
        finally
        {
            Directory.Delete(DataFolder.Root, recursive: true);
            DataFolder.Root = before;
        }
    }
}
