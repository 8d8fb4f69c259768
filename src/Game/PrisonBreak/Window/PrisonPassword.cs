using System.Text;

namespace Kelvarin.Game;

static class PrisonPassword
{
    /// <summary>Compares without regard to case and to the width of the characters, and plays the sound of the answer.</summary>
    public static bool Try(string typed, string password)
    {
        bool isRight = typed.Normalize(NormalizationForm.FormKC).ToLowerInvariant() == password.ToLowerInvariant();
        AudioManager.Play(AudioChannelType.Foreground, isRight ? "sound_unlock" : "sound_refuse");
        return isRight;
    }
}
