using Kelvarin.Data;
using Kelvarin.Game;

namespace Kelvarin.Content;

/// <summary>Animated characters: each file in "content/characters" becomes several assets named "chr.NAME.FILE".</summary>
sealed class CharacterKind : IAssetKind
{
    /// <summary>What stands for a character where tables and templates name assets.</summary>
    public const string Prefix = "chr";

    const string Folder = "characters";

    public static IEnumerable<string> Names(Workspace workspace) =>
        workspace.Content.Files(Folder, "*.xml").Select(file => Path.GetFileNameWithoutExtension(file));

    public IEnumerable<Asset> Find(Workspace workspace)
    {
        var assets = new List<Asset>();
        foreach (string file in workspace.Content.Files(Folder, "*.xml"))
            workspace.Problems.Try(() => assets.AddRange(AssetsOf(new CharacterReader(workspace, file))));
        return assets;
    }

    static IEnumerable<Asset> AssetsOf(CharacterReader source)
    {
        string name = source.Settings.Name;
        yield return new CharacterAsset(source, "txt", name + CharacterSettings.Extension, source.Settings.ToJson);
        foreach (var (file, data) in source.DataFiles) yield return new CharacterAsset(source, "bin", file, () => Serializer.Write(data));
        foreach (var sheet in source.Sheets) yield return new CharacterAsset(source, "tex2", sheet.Name, () => sheet.Texture);
        yield return new CharacterAsset(source, "bin", source.Settings.Model, () =>
        {
            foreach (var sheet in source.Sheets) sheet.Pack();
            return Serializer.Write(source.Rig);
        });
    }

    sealed class CharacterAsset(CharacterReader source, string prefix, string file, Func<byte[]> compile)
        : Asset(prefix, file.ToCharacterModelName(source.Settings.Name), new(source.File, 0))
    {
        IEnumerable<Picture> Pictures => source.Sheets.SelectMany(sheet => sheet.Pictures);

        public override string CacheKey => base.CacheKey + string.Concat(Pictures.Select(picture => picture.Hash));

        public override IEnumerable<string> CacheKeySources =>
            Pictures.SelectMany(picture => picture.Sources).Append(source.File).Distinct();

        public override byte[] Compile() => compile();
    }
}
