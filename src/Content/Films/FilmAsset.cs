namespace Kelvarin.Content;

/// <summary>
/// A film, composed of the game's pictures in "content/films". It is a plain file in the archive, since other programs decode it.
/// </summary>
sealed class FilmAsset(Workspace workspace, string file) : Asset(Prefix, Path.GetFileNameWithoutExtension(file), new(file, 0))
{
    public const string Prefix = "vid";

    readonly Lazy<Film> _film = new(() => Film.Read(workspace, file));

    /// <summary>Encoding takes seconds, so the key ignores unrelated code. It does change when ffmpeg becomes available.</summary>
    public override string CacheKey =>
        $"film 3 {FilmFile.CanWrite} {Music?.CacheKey} {string.Join(' ', _film.Value.Pictures.Select(name => Picture(name).CacheKey))}";

    /// <summary>Null when ffmpeg is missing, so that the next build tries again.</summary>
    public override IEnumerable<string>? CacheKeySources => FilmFile.CanWrite
        ? _film.Value.Pictures.SelectMany(name => Picture(name).CacheKeySources!)
            .Union([file, Music?.Location.File ?? file, Instrument.File])
        : null;

    /// <summary>Null for a silent film.</summary>
    Asset? Music => workspace.Assets.Find(KeyOf("aud", _film.Value.Music));

    Asset Picture(string name) => workspace.Assets.Find(KeyOf("spr", name))!;

    /// <summary>Empty when ffmpeg is missing; the game runs without its films.</summary>
    public override byte[] Compile()
    {
        if (!FilmFile.CanWrite) return [];
        var film = _film.Value;
        return BuildCache.Get($"{CacheKey} {workspace.Content.Hash(file)}", () =>
        {
            using var projector = new FilmRenderer(film, name => Picture(name).Compile());
            return FilmFile.Write(film, projector.Pictures(), Music?.Compile());
        });
    }
}

sealed class FilmKind : IAssetKind
{
    public IEnumerable<Asset> Find(Workspace workspace) =>
        workspace.Content.Files("films", "*.xml").Select(file => new FilmAsset(workspace, file));
}
