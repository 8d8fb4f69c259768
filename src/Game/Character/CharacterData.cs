namespace Kelvarin.Game;

// The binary files of a character. Parameters and layers are referred to by index. Model space is that of the drawing: y points down.

/// <summary>The parameters that every character has, first and in this order; the game sets them.</summary>
public enum CharacterParameter
{
    /// <summary>0 to 1 and back, with each breath.</summary>
    Breath,

    /// <summary>0 with open eyes, 1 with closed ones.</summary>
    Blink,

    /// <summary>Towards the finger: -1 is left, 1 right.</summary>
    LookX,

    /// <summary>Towards the finger: -1 is up, 1 down.</summary>
    LookY,
}

/// <summary>The layers of a character, back to front, and the parameters that move them.</summary>
public sealed partial class CharacterRigData
{
    /// <summary>The part of model space that is fitted into the view. The character looks out from 0, 0.</summary>
    [Stored] public Rect Canvas;
    [Stored] public string[] Parameters = [];
    [Stored] public CharacterLayer[] Layers = [];
}

/// <summary>A picture, or a group without one. It inherits the transform and opacity of its parent.</summary>
public sealed partial class CharacterLayer
{
    [Stored] public string Name = "";

    /// <summary>An earlier layer, or -1.</summary>
    [Stored] public int Parent = -1;
    [Stored] public Vector2 Pivot;

    /// <summary>-1 for a group.</summary>
    [Stored] public int Texture = -1;
    [Stored] public Rect Area;
    [Stored] public Rect Uv;
    [Stored] public CharacterBinding[] Bindings = [];
}

/// <summary>What a parameter's value of 1 adds to a layer.</summary>
public sealed partial class CharacterBinding
{
    [Stored] public int Parameter;

    /// <summary>Maps the parameter's value first.</summary>
    [Stored] public Curve? Curve;
    [Stored] public Vector2 Move;
    [Stored] public Vector2 Scale;

    /// <summary>Degrees, clockwise.</summary>
    [Stored] public float Turn;
    [Stored] public float Opacity;

    /// <summary>How far the picture's lower edge swings to the right; it stays in place above the pivot.</summary>
    [Stored] public float Bend;
}

/// <summary>An expression or a motion: curves over seconds that are added to parameters, and the layers that it picks in poses.</summary>
public sealed partial class CharacterClip
{
    [Stored] public float Duration;
    [Stored] public CharacterTrack[] Tracks = [];
    [Stored] public int[] Shows = [];
}

/// <summary>One parameter of a clip.</summary>
public sealed partial class CharacterTrack
{
    [Stored] public int Parameter;
    [Stored] public Curve Curve = new();
}

/// <summary>The springs of a character, evaluated in order.</summary>
public sealed partial class CharacterPhysicsData
{
    [Stored] public CharacterSpring[] Springs = [];
}

/// <summary>A mass that trails behind one parameter; the distance between the two is added to another.</summary>
public sealed partial class CharacterSpring
{
    [Stored] public int Input, Output;

    /// <summary>Swings per second.</summary>
    [Stored] public float Frequency;

    /// <summary>0 swings for ever, 1 doesn't overshoot.</summary>
    [Stored] public float Damping;
}

/// <summary>The groups of alternative layers of a character.</summary>
public sealed partial class CharacterPoseData
{
    [Stored] public CharacterPoseGroup[] Groups = [];
}

/// <summary>Layers of which one is shown at a time: the first, unless a clip picks another.</summary>
public sealed partial class CharacterPoseGroup
{
    [Stored] public int[] Layers = [];
}
