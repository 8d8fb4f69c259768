namespace Kelvarin.Game;

static class PrisonPassword
{
    /// <summary>Compares without regard to case, and plays the sound of the answer.</summary>
    public static bool Try(string typed, string password)
    {
        bool isRight = typed.ToLowerInvariant() == password.ToLowerInvariant();
        AudioManager.Play(AudioChannelType.Foreground, isRight ? "sound_unlock" : "sound_refuse");
        return isRight;
    }
}
