using Kelvarin.Data;

namespace Kelvarin.Rules;

public enum NumSize { Large, Medium, Small }

/// <summary>Numbers drawn as pictures. The place in each list is the value, so a number of two digits is one picture.</summary>
public sealed partial class NumberCfg
{
    [Stored, Sprite, AtLeast(21)] public string[] LargeSizeNumbers = [];
    [Stored, Sprite, AtLeast(21)] public string[] MediumSizedNumbers = [];
    [Stored, Sprite, AtLeast(21)] public string[] SmallSizedNumbers = [];
}
