/*
 * Checks what can be heard, either by sound name in the mixer or by the phone's background music.
 * Each expectation returns a condition to be polled: null means that it holds, and a text tells
 * what was found instead.
 */
using Kelvarin.Engine;
using Kelvarin.Game;

namespace Kelvarin.Desktop.Drive;

/// <summary>Music and other sounds, which a screenshot can't show.</summary>
sealed class MusicSteps(Driver driver)
{
    [Step("expect sound NAME", "until this sound of the content can be heard")]
    public Condition IsHeard(string name) => () => Audible.Contains(name.Audio()) ? null : Heard;

    [Step("expect no sound NAME", "until this sound can't be heard")]
    public Condition IsSilent(string name) => () => Audible.Contains(name.Audio()) ? Heard : null;

    /// <summary>
    /// Asks the mixer at each access, so every poll sees the present sounds.
    /// </summary>
    string[] Audible => driver.World.Part<SoundMixer>().GetAudible();

    string Heard => $"what can be heard is [{string.Join(", ", Audible)}]";

    [Step("expect track ID", "until this track is the phone's music and is playing; 0 for silence")]
    public Condition IsTrack(int id) => () =>
    {
        int? current = Player.Instance?.Music.MusicId;
        // Without a player the id is null, which differs from 0 too: silence can only be confirmed
        // once a player exists.
        if (current != id) return $"the track is {current}";
        bool isPlaying = AudioManager.IsPlaying(AudioChannelType.Background);
        // The right id isn't enough: a track must be playing, and with 0 the channel must be
        // still.
        return isPlaying == (id != 0) ? null : $"the music is {(isPlaying ? "playing" : "silent")}";
    };

    [Step("expect volume PERCENT", "until the music has this volume")]
    public Condition IsVolume(int percent) => () =>
    {
        // The volume is a fraction and is rounded to whole percent: 0.504 counts as 50.
        int current = (int)MathF.Round(AudioManager.GetVolume(AudioChannelType.Background) * 100);
        return current == percent ? null : $"the volume is {current}";
    };
}
