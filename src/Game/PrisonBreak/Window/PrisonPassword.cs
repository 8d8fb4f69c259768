namespace Kelvarin.Game;

static class PrisonPassword
{
    /// <summary>Compares without regard to case and to the width of the characters, and plays the sound of the answer.</summary>
    public static bool Try(string typed, string password)
    {
        // Not by string.Normalize, which leaves full-width characters alone where ICU is missing.
        string narrow = string.Concat(typed.Select(letter => letter is >= '！' and <= '～' ? (char)(letter - '！' + '!') : letter));
        bool isRight = narrow.Equals(password, StringComparison.OrdinalIgnoreCase);
        AudioManager.Play(AudioChannelType.Foreground, isRight ? "sound_unlock" : "sound_refuse");
        return isRight;
    }
}
