/*
 * Turns raw frames into an mp4 by piping them through an external ffmpeg process. CanWrite probes
 * for the program once and keeps the answer for the whole run. Write needs ffmpeg to be there: it
 * pulls the frames one by one into ffmpeg's input, then reads the finished file back from a
 * temporary folder that it deletes even on failure.
 */
using System.ComponentModel;
using System.Diagnostics;

namespace Kelvarin.Content;

/// <summary>Writes films with the program "ffmpeg".</summary>
static class FilmFile
{
    static readonly Lazy<bool> _canWrite = new(() =>
    {
        try
        {
            using var process =
                Process.Start(new ProcessStartInfo("ffmpeg", "-version") { RedirectStandardOutput = true, RedirectStandardError = true });
            process!.StandardOutput.ReadToEnd();
            process.WaitForExit();
            return process.ExitCode == 0;
        }
        catch (Win32Exception)
        {
            return false;
        }
    });

    public static bool CanWrite => _canWrite.Value;

    /// <summary>An mp4 of the pictures, with the music faded out at the end.</summary>
    public static byte[] Write(Film film, IEnumerable<byte[]> pictures, byte[]? music)
    {
        var folder = Directory.CreateTempSubdirectory("film-");
        try
        {
            string sound = Path.Combine(folder.FullName, "music.ogg"), made = Path.Combine(folder.FullName, "film.mp4");
            // Raw video has no header, so these options must match the stream: width × height × 4
            // bytes a frame, without gaps.
            List<string> words =
            [
                "-v", "error", "-f", "rawvideo", "-pix_fmt", "rgba", "-s", $"{film.Width}x{film.Height}", "-r", $"{Film.Rate}", "-i", "-",
            ];
            if (music is not null)
            {
                File.WriteAllBytes(sound, music);
                // The part of the music that is heard may be quieter than the whole.
                string level = $"loudnorm=I={Master.Music}:LRA=20:TP=-3",
                    fade = FormattableString.Invariant($"afade=t=out:st={film.Seconds - 2.5:0.##}:d=2.5");
                // Two 5-second shots overlap by 0.8 and last 9.2 seconds, so the fade starts at
                // 6.7.
                words.AddRange(["-i", sound, "-af", $"{level},{fade}"]);
                words.AddRange(["-c:a", "aac", "-b:a", "96k", "-ar", $"{ScoreRenderer.Rate}", "-shortest"]);
            }
            words.AddRange(["-c:v", "libx264", "-crf", "25", "-pix_fmt", "yuv420p", "-movflags", "+faststart", made]);
            using var process = Process.Start(new ProcessStartInfo("ffmpeg", words) { RedirectStandardInput = true })!;
            // Closing the input tells ffmpeg that the film is over; otherwise the wait below would
            // never end.
            using (var input = process.StandardInput.BaseStream)
                foreach (byte[] picture in pictures) input.Write(picture);
            process.WaitForExit();
            return process.ExitCode == 0 ? File.ReadAllBytes(made) : throw new IOException($"ffmpeg ended with {process.ExitCode}");
        }
        finally
        {
            folder.Delete(recursive: true);
        }
    }
}
