/*
 * Defines the data that Maps writes and reads with both serializers. Fields marked Stored belong
 * to our format, and MemoryPack takes the public fields that aren't marked MemoryPackIgnore. A
 * reference to another part therefore appears twice, as a live object for ours and as a number for
 * the peer. Maps.Make fills both so that they agree.
 */
using System.Numerics;
using Kelvarin.Data;
using MemoryPack;

namespace Kelvarin.Bench;

/// <summary>
/// What a screen's template holds, for both serializers. Ours resolves references to the live objects; the peer reads their numbers.
/// </summary>
[Stored, MemoryPackable]
sealed partial class MapRecord
{
    [Stored] public MapObject[] Objects = [];
    /// <summary>
    /// Not marked as Stored, because Maps hands this array to StoredObjects.Write as an argument of
    /// its own. The peer writes it as a member of the record.
    /// </summary>
    public MapPart[] Parts = [];
}

[MemoryPackable]
sealed partial class MapObject
{
    /// <summary>
    /// Strings and arrays start empty, so a field that Maps.Make leaves out is written as empty and
    /// not as null.
    /// </summary>
    [Stored] public string Name = "";
    [Stored] public string Tag = "";
    [Stored] public short Layer;
    [Stored] public bool Active;
    /// <summary>
    /// Numbers of other objects, four or none. Both formats keep them as plain numbers, and a short
    /// is enough for 1,000 objects.
    /// </summary>
    [Stored] public short[] Children = [];
    [Stored] public short[] Parts = [];
}

[MemoryPackable]
[MemoryPackUnion(0, typeof(MapPlace)), MemoryPackUnion(1, typeof(MapImage))]
[MemoryPackUnion(2, typeof(MapText)), MemoryPackUnion(3, typeof(MapButton))]
[MemoryPackUnion(4, typeof(MapList)), MemoryPackUnion(5, typeof(MapPanel))]
abstract partial class MapPart : IStoredReference
{
    [Stored] public bool Enabled = true;
}

[MemoryPackable]
sealed partial class MapPlace : MapPart
{
    [Stored] public Vector3 Position;
    [Stored] public Quaternion Rotation;
    [Stored] public Vector3 Scale;
    [Stored] public Vector2 AnchorMin;
    [Stored] public Vector2 AnchorMax;
    [Stored] public Vector2 Pivot;
    [Stored] public Vector2 Size;
}

[MemoryPackable]
sealed partial class MapImage : MapPart
{
    [Stored] public Vector4 Tint;
    [Stored] public string Sprite = "";
    [Stored] public int Kind;
    [Stored] public bool KeepsAspect;
    [Stored] public bool TakesTouch;
    [Stored] public float Fill;
    [Stored] public int Origin;
    [Stored] public bool Clockwise;
}

[MemoryPackable]
sealed partial class MapText : MapPart
{
    /// <summary>
    /// Maps.Make appends the part's number, so these texts differ, while sprite names repeat from a
    /// list of eight words.
    /// </summary>
    [Stored] public string Text = "";
    [Stored] public string Font = "";
    [Stored] public int Size;
    [Stored] public Vector4 Tint;
    [Stored] public int Alignment;
    [Stored] public float LineSpacing;
    [Stored] public bool IsRich;
    [Stored] public bool FitsSize;
    [Stored] public int MinSize;
    [Stored] public int MaxSize;
}

[MemoryPackable]
sealed partial class MapButton : MapPart
{
    /// <summary>
    /// Ours writes this as the target's place in the array of parts and finds the object again
    /// while reading.
    /// </summary>
    [Stored, MemoryPackIgnore] public MapPart? Target;
    /// <summary>
    /// The same target for the peer: Target must be the part at this number. Button 9 holds 6, for
    /// example.
    /// </summary>
    public int TargetNumber;
    [Stored] public int Transition;
    [Stored] public Vector4 Normal;
    [Stored] public Vector4 Pressed;
    [Stored] public Vector4 Disabled;
    [Stored] public float Fade;
    [Stored] public bool IsActive;
}

[MemoryPackable]
sealed partial class MapList : MapPart
{
    /// <summary>
    /// Each element is a link of its own for ours; the peer reads ItemNumbers instead, in the same
    /// order.
    /// </summary>
    [Stored, MemoryPackIgnore] public MapPart[] Items = [];
    public int[] ItemNumbers = [];
    [Stored] public Vector4 Padding;
    [Stored] public float Spacing;
    [Stored] public int Alignment;
    [Stored] public string[] Names = [];
}

[MemoryPackable]
sealed partial class MapPanel : MapPart
{
    /// <summary>
    /// Five separate references make a panel the part with the most single links to resolve.
    /// </summary>
    [Stored, MemoryPackIgnore] public MapPart? Title;
    [Stored, MemoryPackIgnore] public MapPart? Body;
    [Stored, MemoryPackIgnore] public MapPart? Confirm;
    [Stored, MemoryPackIgnore] public MapPart? Cancel;
    [Stored, MemoryPackIgnore] public MapPart? Background;
    /// <summary>
    /// In the order of the five fields above; Maps.Make sets them to 1 to 5.
    /// </summary>
    public int TitleNumber, BodyNumber, ConfirmNumber, CancelNumber, BackgroundNumber;
    [Stored] public float Duration;
    [Stored] public string Sound = "";
}
