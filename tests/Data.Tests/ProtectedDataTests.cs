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
            byte[] content = [1, 2, 3], sealedBytes = ProtectedData.Seal(content);
            Assert.Equal(content, ProtectedData.Open(sealedBytes));
            Assert.NotEqual(sealedBytes, ProtectedData.Seal(content));
            Assert.Null(ProtectedData.Open([.. sealedBytes[..^1], (byte)(sealedBytes[^1] + 1)]));
            Assert.Null(ProtectedData.Open([]));
            string key = Path.Combine(DataFolder.Root, "protection.key");
            if (!OperatingSystem.IsWindows()) Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite, File.GetUnixFileMode(key));
            File.WriteAllText(key, "damaged");
            Assert.Null(ProtectedData.Open(sealedBytes));
        }
        finally
        {
            Directory.Delete(DataFolder.Root, recursive: true);
            DataFolder.Root = before;
        }
    }
}
