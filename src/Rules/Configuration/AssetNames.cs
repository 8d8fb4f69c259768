namespace Kelvarin.Rules;

/// <summary>
/// Marks a string, or a list of strings, as asset names. The content build looks each one up and lists those that are still to be made.
/// </summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public abstract class AssetNameAttribute(string prefix, string kind) : Attribute
{
    /// <summary>The first part of the asset's key, as in "spr.icon_gold".</summary>
    public string Prefix => prefix;

    /// <summary>The kind of asset in plain words.</summary>
    public string Kind => kind;
}

public sealed class SpriteAttribute() : AssetNameAttribute("spr", "picture");
public sealed class SoundAttribute() : AssetNameAttribute("aud", "sound");
public sealed class TemplateAttribute() : AssetNameAttribute("pfb", "template");
public sealed class FontAttribute() : AssetNameAttribute("fnt", "font");
public sealed class MaterialAttribute() : AssetNameAttribute("mat", "material");
public sealed class SceneAttribute() : AssetNameAttribute("skn", "scene");

/// <summary>A <see cref="FrameAnimationCfg"/>.</summary>
public sealed class SequenceAttribute() : AssetNameAttribute("cfg", "sprite sequence");

/// <summary>A dialogue graph.</summary>
public sealed class GraphAttribute() : AssetNameAttribute("bin", "dialogue graph");

/// <summary>A film, as the name of a file in the video folder.</summary>
public sealed class VideoAttribute() : AssetNameAttribute("vid", "film");

/// <summary>An animated character, whose parts are stored one by one below its name.</summary>
public sealed class CharacterModelAttribute() : AssetNameAttribute("chr", "character");
