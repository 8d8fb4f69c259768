/*
 * Spawns one set that holds a volume for each profile and gives each a button that fades its
 * weight to 1 or back to 0. As the weights are independent, several profiles can be on at once and
 * mix. The bloom on the camera is no volume, so its button switches it at once, without a fade.
 */
using Kelvarin.Engine;

namespace Kelvarin.Desktop.Gallery;

/// <summary>Profiles that fade in and out over one small set, alone or together.</summary>
[GalleryPage("post", "后期", NeedsContent = true)]
static class PostProcessingPage
{
    /// <summary>
    /// Profile must match the name of a child in GalleryPost, and serves as the button's name too.
    /// </summary>
    static readonly (string Profile, string Caption)[] Profiles =
    [
        ("night_glow", "泛光"), ("low_health", "危急"), ("behind_popup", "虚化"),
        ("memory", "回忆"), ("showcase", "倒影"), ("gallery_exposure", "曝光"),
    ];

    public static void Build(SceneObject page)
    {
        var stage = page.AddStage();
        stage.Camera.Transform.Position = new(0, 4.2f, -8.5f);
        stage.Camera.Transform.LookAt(new(0, 0.8f, 0));
        stage.Camera.Object.Add<PostProcessLayer>().ForceExpensive = true;
        var bloom = stage.Camera.Object.Add<BloomEffect>();
        (bloom.IsEnabled, bloom.BlurType, bloom.Threshold) = (false, BlurType.WideGaussian, 0.5f);
        var set = stage.Spawn("GalleryPost");
        var status = page.Text("点一下打开，再点一下关闭", 48, 1320, 984, 60, 32, Look.Mist, Alignment.Center);

        for (int i = 0; i < Profiles.Length; i++)
        {
            var volume = set.Find(Profiles[i].Profile)!.Get<PostProcessVolume>()!;
            AddSwitch(i, Profiles[i].Profile, Profiles[i].Caption, isOn => volume.WeightTo(isOn ? 1 : 0, 0.3f));
        }
        AddSwitch(Profiles.Length, "bloom", "柔光", isOn => bloom.IsEnabled = isOn);

        void AddSwitch(int index, string name, string caption, Action<bool> set)
        {
            // Each call has its own isOn, kept alive by its button's handler. It starts as false,
            // in step with the bloom that is disabled above.
            bool isOn = false;
            page.Button(name, caption, 48 + index % 4 * 252, 1400 + index / 4 * 112, 228, Parts.PlainButton, () =>
            {
                set(isOn = !isOn);
                status.Text = isOn ? $"{caption}已打开" : $"{caption}已关闭";
            }, 88);
        }
    }
}
