namespace Kelvarin.Game;

/// <summary>Where the files of characters come from. Each request names the model and the file.</summary>
public interface ICharacterFiles
{
    byte[] LoadBytes(string model, string file);
    string LoadString(string model, string file);
    CharacterRig LoadModel(string model, string file);
    Texture LoadTexture(string model, string file);
    void Log(string text);
}

/// <summary>Reads the files of characters from the resource database, and records them against one asset root.</summary>
public sealed class PlatformManager(IAssetRoot owner) : ICharacterFiles
{
    public byte[] LoadBytes(string model, string file) => file.ToCharacterModelName(model).LoadMemoryAsset(owner);

    public string LoadString(string model, string file) => file.ToCharacterModelName(model).LoadTextAsset(owner);

    public CharacterRig LoadModel(string model, string file) => new(Serializer.Read<CharacterRigData>(LoadBytes(model, file)));

    /// <summary>The file's folders and extension are not part of the key.</summary>
    public Texture LoadTexture(string model, string file) =>
        Path.GetFileNameWithoutExtension(file).ToCharacterModelName(model).LoadTexture2D(owner);

    public void Log(string text) => Data.Log.Info(text);
}
