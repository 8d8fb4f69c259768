/*
 * Makes a stored animator controller from one file. The controller is read when the placeholder or
 * the compiled bytes are first asked for, and both then share that object. Links to other assets
 * are stored as keys.
 */
using Kelvarin.Data;
using Kelvarin.Engine;

namespace Kelvarin.Content;

/// <summary>An animator controller with its clips, from one file of "content/animators".</summary>
sealed class AnimatorAsset(Workspace workspace, string file) : Asset(Prefix, Path.GetFileNameWithoutExtension(file), new(file, 0))
{
    public const string Prefix = "aor";

    readonly Lazy<AnimatorController> _controller = new(() => new AnimatorReader(workspace, file).Read());

    /// <summary>
    /// The palette belongs to the sources because the reader takes values from it.
    /// </summary>
    public override IEnumerable<string> Files => [Location.File, Palette.File];
    public override string CacheKey => base.CacheKey + workspace.NamesKey;

    public override IStoredReference Placeholder => _controller.Value;

    public override byte[] Compile() => StoredObjects.Write(_controller.Value, target => new StoredLink(workspace.Assets.KeyOf(target)!));
}
