using Kelvarin.Data;
using Kelvarin.Engine;

namespace Kelvarin.Content;

/// <summary>A sound asset that is synthesized, and can be written to a file for listening.</summary>
public interface IPlayable
{
    string Name { get; }

    /// <summary>Music is measured as a whole, and an effect where it is loudest.</summary>
    bool IsMusic { get; }

    /// <summary>Returns the samples of the left and the right channel.</summary>
    float[][] Play();

    /// <summary>Encodes the samples as Ogg Vorbis.</summary>
    byte[] Write(float[][] sides);
}

/// <summary>Music or an effect, written as a score in "content/sound".</summary>
sealed class SoundAsset(ScoreText text, Dictionary<string, Instrument> instruments) : Asset("aud", text.Name, text.Location), IPlayable
{
    readonly Lazy<SoundClip> _standIn = new(() => SoundClip.FromSamples(text.Name, [], SoundMixer.Frequency));

    public bool IsMusic => text.IsMusic;

    /// <summary>Empty: the cache key covers its notes and instruments, so that unrelated edits don't render it again.</summary>
    public override IEnumerable<string> Files => [];

    public override string CacheKey => string.Join('\n',
    [
        $"{ScoreRenderer.Version} {text.IsMusic}",
        .. text.Lines.Select(line => line.Text),
        .. text.Lines.Select(line => line.Text.Split(' ', '\t')[0]).Distinct().Select(name => instruments.GetValueOrDefault(name)?.Text),
    ]);

    public override IStoredReference Placeholder => _standIn.Value;

    public float[][] Play() => Play(new Score(text, instruments));

    float[][] Play(Score score)
    {
        // Each sound has its own random variation, which is the same in every build.
        int seed = text.Name.Aggregate(17, (sum, letter) => unchecked(sum * 31 + letter));
        return ScoreRenderer.Play(score, seed);
    }

    public override byte[] Compile()
    {
        // A cached sound must pass the present rules too.
        var score = new Score(text, instruments);
        return BuildCache.Get($"sound {Name} {CacheKey}", () => Write(Play(score)));
    }

    public byte[] Write(float[][] sides) => OggFile.Write(sides, text.IsMusic);
}

sealed class SoundKind : IAssetKind
{
    public IEnumerable<Asset> Find(Workspace workspace)
    {
        var sounds = new List<Asset>();
        workspace.Problems.Try(() =>
        {
            if (!workspace.Content.Has(Instrument.File)) return;
            var instruments = Instrument.ReadAll(workspace);
            foreach (string file in workspace.Content.Files("sound", "*.score"))
                foreach (var text in ScoreText.Split(file, workspace.Content.ReadText(file))) sounds.Add(new SoundAsset(text, instruments));
        });
        return sounds;
    }
}
