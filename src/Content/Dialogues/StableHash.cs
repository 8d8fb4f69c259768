namespace Kelvarin.Content;

/// <summary>A string hash that is the same in every build (FNV-1a). Saved node ids depend on it, so it must never change.</summary>
static class StableHash
{
    public static uint Of(ReadOnlySpan<char> text)
    {
        uint hash = 2166136261;
        foreach (char letter in text) hash = (hash ^ letter) * 16777619;
        // Without a final mix, keys that differ in their last character would get related hashes.
        hash = (hash ^ hash >> 16) * 0x85EBCA6B;
        return hash ^ hash >> 13;
    }
}
