/*
 * Makes an asset from each profile element and fills it with effects when it is compiled. Compile
 * checks each child against the stored types, lets EffectReader build the effect and its members,
 * and writes the finished profile. Until then only the profile's own attributes and name have been
 * checked, and the placeholder is an empty profile.
 */
using Kelvarin.Data;
using Kelvarin.Engine;

namespace Kelvarin.Content;

/// <summary>Post-processing profiles: each element inside a profile is an effect, with the parameters that it overrides.</summary>
sealed class ProfileKind : IAssetKind
{
    public IEnumerable<Asset> Find(Workspace workspace) => SimpleAssetKinds.Elements(workspace, "profiles", source =>
    {
        source.AllowOnly("name");
        return new ElementAsset(workspace, "ppp", source, new PostProcessProfile(), () => Compile(workspace, source));
    });

    static byte[] Compile(Workspace workspace, Element source)
    {
        var reader = new EffectReader(workspace);
        // The name can't be null, because ElementAsset refuses an element without one.
        var profile = new PostProcessProfile { Name = source["name"]! };
        foreach (var element in source.Children)
        {
            if (!IsEffect(element.Name))
            {
                string effects = string.Join(", ", StoredType.Names.Where(IsEffect).Order());
                throw new ContentException(element.Location, $"there is no effect <{element.Name}>: write {effects}");
            }
            // A profile holds one effect of each type, found by comparing class names with the
            // element.
            if (profile.Settings.Exists(effect => effect.GetType().Name == element.Name))
                throw new ContentException(element.Location, $"the profile has its <{element.Name}> already: join the two");
            profile.Settings.Add(reader.Make<PostProcessEffect>(element));
        }
        return StoredObjects.Write(profile, target => new StoredLink(workspace.Assets.KeyOf(target)!));
    }

    static bool IsEffect(string name) =>
        StoredType.Find(name) is { CanCreate: true } type && type.Type.IsAssignableTo(typeof(PostProcessEffect));

    sealed class EffectReader(Workspace workspace) : ObjectReader(workspace)
    {
        readonly AssetRegistry _assets = workspace.Assets;

        /// <summary>
        /// Text given for a reference is looked up as an asset of the member's type, with mistakes
        /// reported at the reader's current Location.
        /// </summary>
        protected override object ReadReference(Type type, string text) => _assets.Find(type, text, Location);
    }
}
