/*
 * Plays the banner as one tween sequence that starts when the object is enabled. Its last step
 * deactivates the object, and OnDisable then kills the sequence and hides the parts. StartAnim
 * first puts the parts back to their starting state, so the banner can be shown again even after
 * it was cut short.
 */
namespace Script.UI.BabelTowers;

/// <summary>The banner of the player's return: two plugs meet, and the message is typed out. It lasts 2.7 seconds.</summary>
public sealed partial class ReconnectAnim : Component
{
    public const string Message = "连接已重新建立", SideMessage = "RECONNECTED";

    [Stored] public SceneObject ReconnectBtn;
    [Stored] public RectTransform TipLeft, TipRight, ReconnectImg;
    [Stored] public Label ReconnectText, ReconnectTextLeft, ReconnectTextRight;
    [Stored] public Image FlashImg;

    Tween _sequence;

    public void StartAnim()
    {
        Stop();
        ReconnectBtn.IsActive = false;
        TipLeft.Object.IsActive = TipRight.Object.IsActive = true;
        // The left plug grows from the left edge and the right one from the right edge, until they
        // overlap at 0.6 and 0.4.
        TipLeft.AnchorMax = At(0);
        TipRight.AnchorMin = At(1);
        ReconnectImg.AnchorMin = ReconnectImg.AnchorMax = At(0.5f);
        FlashImg.Color = Color.White;
        ReconnectText.Text = ReconnectTextLeft.Text = ReconnectTextRight.Text = "";

        // The plugs take 0.1 + 0.3 seconds, the flash ends at 0.7, the message at 1.2, the side
        // texts at 1.7 and the wait at 2.7. Insert counts from the start, so its 0.7 must follow
        // any change to the steps before the flash's end.
        _sequence = this.Sequence()
            .Append(TipLeft.AnchorsTo(At(0), At(0.3f), 0.1f)).Join(TipRight.AnchorsTo(At(0.7f), At(1), 0.1f))
            .Append(TipLeft.AnchorsTo(At(0), At(0.6f), 0.3f)).Join(TipRight.AnchorsTo(At(0.4f), At(1), 0.3f))
            .Append(Connect)
            .Append(FlashImg.FadeTo(0, 0.3f))
            .Append(() => FlashImg.Object.IsActive = false)
            .Append(ReconnectText.TypeTo(Message, 0.5f))
            .Append(() => ReconnectTextLeft.Object.IsActive = ReconnectTextRight.Object.IsActive = true)
            .Append(ReconnectTextLeft.TypeTo(SideMessage, 0.5f)).Join(ReconnectTextRight.TypeTo(SideMessage, 0.5f))
            .Wait(1)
            .Append(CloseAnim)
            .Insert(0.7f, ReconnectImg.AnchorsTo(At(0), At(1), 0.6f));
    }

    /// <summary>Hides the banner, which the next return shows again.</summary>
    public void CloseAnim() => Object.IsActive = false;

    protected override void OnEnable() => StartAnim();
    protected override void OnDisable() => Stop();

    static Vector2 At(float x) => new(x, 0.5f);

    void Connect()
    {
        TipLeft.Object.IsActive = TipRight.Object.IsActive = false;
        ReconnectImg.Object.IsActive = ReconnectText.Object.IsActive = FlashImg.Object.IsActive = true;
    }

    void Stop()
    {
        // Killed before the parts are hidden, so that no later step shows one again.
        _sequence.Kill();
        Component[] parts = [ReconnectImg, ReconnectText, ReconnectTextLeft, ReconnectTextRight, FlashImg];
        foreach (var part in parts) part.Live()?.Object.IsActive = false;
    }
}
