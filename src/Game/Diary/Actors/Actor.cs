using Script.UI.Diary.Dialogue;

namespace Script.UI.Diary;

/// <summary>A figure of the story: the player, a character, or another player in the room.</summary>
[StoredName("DiaryActor")]
public abstract partial class Actor : AssetNodeWidget
{
    static readonly Quaternion _mirrored = new(0, 1, 0, 0);

    /// <summary>Its children are the effects, by name.</summary>
    [Stored] Transform? _effectAnchor;

    /// <summary>Shows an effect for some seconds; an unknown one shows nothing.</summary>
    /// <param name="block">Completes only when the effect has ended.</param>
    public async CoroutineTask PlayEffect(string effect, float duration, bool block)
    {
        if (_effectAnchor?.Object.Find(effect) is not { } shown) return;
        shown.IsActive = true;
        if (block)
        {
            await this.Delay(duration);
            shown.IsActive = false;
        }
        else this.AddTimer(duration, () => shown.IsActive = false);
    }

    public void PlayAnimation(string parameter, bool trigger, bool value)
    {
        var animator = Get<Animator>()!;
        if (trigger) animator.SetTrigger(parameter);
        else animator.SetBool(parameter, value);
    }

    public void Say(Npc handler, Say say) => DiaryScene.Current.Say(handler, this, say);

    /// <summary>Turns it to the left for a negative x, and to the right otherwise.</summary>
    protected void Face(float x) => Transform.LocalRotation = x < 0 ? _mirrored : Quaternion.Identity;
}
