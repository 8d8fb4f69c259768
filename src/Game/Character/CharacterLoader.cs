namespace Kelvarin.Game;

/// <summary>Builds a character from its settings and the files that they name.</summary>
public static class CharacterLoader
{
    /// <summary>Loads synchronously; a missing file throws. Motions are read when they are first played.</summary>
    public static CharacterModel Load(ICharacterFiles files, string name, RandomSource random)
    {
        var settings = CharacterSettings.Parse(files.LoadString(name, name + CharacterSettings.Extension));
        var rig = settings.Model == "" ? new CharacterRig(new()) : files.LoadModel(name, settings.Model);
        rig.Textures = [.. settings.Textures.Select(file => files.LoadTexture(name, file))];

        var expressions = settings.Expressions.ToDictionary(entry => entry.Key, entry => Read<CharacterClip>(entry.Value));
        var motions = settings.Motions.ToDictionary(
            entry => entry.Key, entry => new Lazy<CharacterClip>(() => Read<CharacterClip>(entry.Value)));
        var physics = new CharacterPhysics(settings.Physics is null ? new() : Read<CharacterPhysicsData>(settings.Physics));
        var pose = new CharacterPose(settings.Pose is null ? new() : Read<CharacterPoseData>(settings.Pose), rig);

        foreach (var (parameter, value) in settings.InitialParameters) rig.InitialValues[rig.IndexOfParameter(parameter)] = value;
        foreach (var (layer, opacity) in settings.InitialOpacities) rig.InitialOpacities[rig.IndexOfLayer(layer)] = opacity;

        var model = new CharacterModel(settings, rig, expressions, motions, physics, pose, random);
        model.Update(0);
        files.Log($"Loaded the character \"{name}\"");
        return model;

        T Read<T>(string file) where T : class => Serializer.Read<T>(files.LoadBytes(settings.Name, file));
    }
}
