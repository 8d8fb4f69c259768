using NetMsg.Hatch;

namespace Kelvarin.Game;

/// <summary>The egg bursts and shows its dragon. Blocks the back key, and stays until the server has sent the dragon.</summary>
public partial class HatchAnimPanel : Frame
{
    [Stored] Image[] _shells = [];
    [Stored] Image _dragon;
    [Stored] Label _name;

    int _eggId;

    public override bool PushToStack => false;

    /// <summary>Whether the request to open the egg has been sent.</summary>
    public bool HasEnded { get; private set; }

    public void Display(int eggId, Sprite egg, DragonCfg dragon)
    {
        _eggId = eggId;
        foreach (var shell in _shells) shell.Sprite = egg;
        _dragon.Sprite = dragon.Image.LoadSprite(AssetRoot);
        _name.Text = dragon.Name;
    }

    [ClipCall]
    public void OnHatchAnimEnd()
    {
        HasEnded = true;
        if (Player.Instance is not { } player) return;
        player.Hatch.SmashEggReq(_eggId);
        // The answer is a push, which has no time-out of its own: a silent server would leave the player here for ever.
        Gate.BlockInput(new SmashEggQ(_eggId));
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        if (HasEnded) WaitSync.HideIfShown();
    }
}
