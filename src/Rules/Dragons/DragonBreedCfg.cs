using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Rules;

/// <summary>The name of a model, as the key of the tables that place it.</summary>
[Stored]
public readonly partial record struct AssociateSceneObject(string Name);

public sealed partial class NameToPos
{
    [Stored] public Vector3 Position;

    /// <summary>Degrees about each axis.</summary>
    [Stored] public Vector3 Rotation;
}

/// <summary>The dragon's own app.</summary>
public sealed partial class DragonBreedCfg
{
    [Stored, Sound] public string BackgroundMusic = "";
    [Stored, Sound] public string EvolveAnimAudio = "";
    [Stored, Sound] public string MergeAnimAudio = "";
    [Stored, Sound] public string BreakAnimAudio = "";
    [Stored] public Dictionary<AssociateSceneObject, NameToPos> _dict = [];
    [Stored] public int EvolutionLvlLimit;
    [Stored] public string ConfirmEvolveFmt = "";
    [Stored] public string EvolveTitle = "";
    [Stored] public string EvolveHint = "";
    [Stored] public string BreakTitle = "";
    [Stored] public string BreakHint = "";
    [Stored] public int FuseLvlLimit;
    [Stored] public int[] EquipNumLimit = [];
    [Stored] public string ViewPanelTitle = "";
    [Stored, Template] public string ViewPanelCardPrefab = "";
    [Stored] public string BreedViewCardHint = "";
    [Stored] public string FeedFullTxt = "";
    [Stored] public int NameLengthLimit;

    /// <summary>A name as client and server keep it: without invisible characters, and cut to the limit.</summary>
    public string CleanName(string wanted) => Characters.Shorten(VisibleText.Of(wanted), NameLengthLimit).TrimEnd();

    /// <summary>Where the model stands on its stage.</summary>
    public NameToPos this[string model] => _dict[new(model)];
}
