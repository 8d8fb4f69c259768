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
        Player.Instance?.Hatch.SmashEggReq(_eggId);
    }
}
