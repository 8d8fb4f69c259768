namespace Kelvarin.Game.Breed;

/// <summary>The dragon's shadow: the camera on this object draws what stands at the origin, and the projector casts it back.</summary>
[StoredName("BreedShadowProjector")]
public sealed partial class ShadowProjector : Component
{
    [Stored] public Material ShadowReplaceShader;

    protected override void OnFirstFrame()
    {
        var camera = Object.Require<Camera>();
        var projector = Object.Require<Projector>();
        camera.ReplacementMaterial = ShadowReplaceShader;
        projector.OwnMaterial().Set("_ShadowTex", camera.TargetTexture!);
        ShadowUtils.SetLightCamera(new Bounds { Extents = Vector3.One }, camera);
        projector.Match(camera);
    }
}
