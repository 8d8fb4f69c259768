namespace Kelvarin.Content;

/// <summary>
/// A film, composed of the game's pictures in "content/films". It is a plain file in the archive, since other programs decode it.
/// </summary>
sealed class FilmAsset(Workspace workspace, string file) : Asset(Prefix, Path.GetFileNameWithoutExtension(file), new(file, 0))
{
    public const string Prefix = "vid";

    readonly Lazy<Film> _film = new(() => Film.Read(workspace, file));

    /// <summary>
    /// Filming takes seconds, so it isn't done again for code that has nothing to do with it; but for a machine that couldn't do it before.
    /// </summary>
    public override string CacheKey =>
        $"film 2 {FilmFile.CanWrite} {Music?.CacheKey} {string.Join(' ', _film.Value.Pictures.Select(name => Picture(name).CacheKey))}";

    /// <summary>None for one that couldn't be made for want of ffmpeg: it is tried again.</summary>
    public override IEnumerable<string>? CacheKeySources => FilmFile.CanWrite
        ? _film.Value.Pictures.SelectMany(name => Picture(name).CacheKeySources!)
            .Union([file, Music?.Location.File ?? file, Instrument.File])
        : null;

    /// <summary>None: it is silent.</summary>
    Asset? Music => workspace.Assets.Find(KeyOf("aud", _film.Value.Music));

    Asset Picture(string name) => workspace.Assets.Find(KeyOf("spr", name))!;

    /// <summary>Empty where there is no ffmpeg: the game goes on without its films.</summary>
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
