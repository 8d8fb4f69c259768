namespace Kelvarin.Game;

// Loading assets by name: "icon_gold".LoadSprite(AssetRoot). The root keeps them loaded; null means the scene.
partial class StringExtension
{
    public static Sprite LoadSprite(this string name, IAssetRoot? assetRoot) => AssetManager.RequireSprite(name, assetRoot);
    public static Texture LoadTexture2D(this string name, IAssetRoot? assetRoot) => AssetManager.RequireTexture2D(name, assetRoot);
    public static Texture LoadLightMapTexture(this string name) => AssetManager.RequireLightMapTexture(name);
    public static SoundClip LoadAudioClip(this string name, IAssetRoot? assetRoot) => AssetManager.RequireAudioClip(name, assetRoot);
    public static string LoadTextAsset(this string name, IAssetRoot? assetRoot) => AssetManager.RequireTextAsset(name, assetRoot);
    public static byte[] LoadMemoryAsset(this string name, IAssetRoot? assetRoot) => AssetManager.RequireBinaryAsset(name, assetRoot);
    public static Material LoadMaterial(this string name, IAssetRoot? assetRoot) => AssetManager.RequireMaterialAsset(name, assetRoot);
    public static AnimatorController LoadAnimator(this string name, IAssetRoot? assetRoot) =>
        AssetManager.RequireAnimatorAsset(name, assetRoot);
    public static Mesh LoadMesh(this string name, IAssetRoot? assetRoot) => AssetManager.RequireMesh(name, assetRoot);
    public static Font LoadFont(this string name, IAssetRoot? assetRoot) => AssetManager.RequireFont(name, assetRoot);

    /// <summary>Returns the shared template; callers must copy it.</summary>
    public static SceneObject LoadGameObject(this string name, IAssetRoot? assetRoot) => AssetManager.RequireGameObject(name, assetRoot);

    /// <inheritdoc cref="AssetManager.RequireScene"/>
    public static void LoadScene(this string scene, LoadingCreator? creator = null, AsyncCompletedWaiter? completedWaiter = null) =>
        AssetManager.RequireScene(scene, creator, completedWaiter);

    /// <summary>Returns the path of a video, which is a plain file beside the database.</summary>
    public static string VideoAsset(this string name) => Path.Combine(AssetManager.VideoPath, name);

    public static string GetVideoPath(this string name) => (name + ".mp4").VideoAsset();
    public static string OriginalAsset(this string name) => Path.Combine(AssetManager.OriginalPath, name);

    /// <summary>Replaces banned words with asterisks.</summary>
    public static string SensitiveFilter(this string text) => WordFilter.Filter(text);
}
