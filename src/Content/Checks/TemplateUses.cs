using System.Reflection;
using System.Reflection.Metadata;
using System.Reflection.Metadata.Ecma335;
using System.Reflection.PortableExecutable;
using Kelvarin.Data;
using Kelvarin.Game;
using Script.AssetManagers;

namespace Kelvarin.Content;

/// <summary>Checks that every class which the game's code instantiates from a template has one, with the class on its root.</summary>
static class TemplateUses
{
    static readonly Assembly Game = typeof(AppWindow).Assembly;

    /// <param name="changed">Only these templates are opened; of the others it is enough that they exist.</param>
    public static void Check(Workspace workspace, Asset[] changed)
    {
        // A folder without the phone's scene is not the content of the whole game.
        if (workspace.Assets.Find(LoadScene.MainScene.Scene()) is null) return;
        foreach (var type in AppWindows().Concat(TypeArguments()).Distinct())
        {
            string name = AssetManager.TemplateNameOf(type);
            if (workspace.Assets.Find(name.Prefab()) is not TemplateAsset template)
                workspace.Problems.Add(new("templates", 0), $"the code instantiates {type.FullName}: add the template \"{name}\"");
            else if (changed.Contains(template)) workspace.Problems.Try(template.Location, () => CheckRoot(template, type));
        }
    }

    static void CheckRoot(TemplateAsset template, Type type)
    {
        if (template.RootComponents.Any(component => type.IsAssignableFrom(StoredType.Find(component)?.Type))) return;
        throw new ContentException(template.Location, $"the code expects <{template.Name}/> on the root of this template");
    }

    static IEnumerable<Type> AppWindows() =>
        Game.GetTypes().Where(type => type.IsDefined(typeof(WindowOfAttribute)) && !type.IsSubclassOf(typeof(SceneWindow)));

    /// <summary>The classes that are passed anywhere in the game for a type parameter marked <see cref="FromTemplateAttribute"/>.</summary>
    static List<Type> TypeArguments()
    {
        using var file = new PEReader(File.OpenRead(Game.Location));
        var metadata = file.GetMetadataReader();
        var types = new List<Type>();
        for (int row = 1; row <= metadata.GetTableRowCount(TableIndex.MethodSpec); row++)
        {
            var handle = MetadataTokens.MethodSpecificationHandle(row);
            var call = metadata.GetMethodSpecification(handle);
            if (call.Method.Kind != HandleKind.MethodDefinition || !IsMarked(MetadataTokens.GetToken(call.Method))) continue;
            if (FirstTypeArgument(metadata.GetBlobReader(call.Signature)) is { } type) types.Add(type);
        }
        return types;
    }

    static bool IsMarked(int methodToken) =>
        Game.ManifestModule.ResolveMethod(methodToken)!.GetGenericArguments()[0].IsDefined(typeof(FromTemplateAttribute));

    /// <summary>Null where a generic method only passes its own type parameter on.</summary>
    static Type? FirstTypeArgument(BlobReader signature)
    {
        signature.ReadSignatureHeader();
        signature.ReadCompressedInteger();
        if (signature.ReadSignatureTypeCode() != SignatureTypeCode.TypeHandle) return null;
        return Game.ManifestModule.ResolveType(MetadataTokens.GetToken(signature.ReadTypeHandle()));
    }
}
