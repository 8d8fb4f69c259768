namespace Kelvarin.Game;

/// <summary>One crystal, with a piece for each point of its health. Pieces break off from the first on.</summary>
public sealed partial class CrystalItemRenderer : AssetNodeWidget
{
    const float _brokenEffectDuration = 1;

    /// <summary>A crystal with more health than this has the large form, which is the parent of the last piece.</summary>
    const int _crystalShapeHpBound = 3;

    [Stored] Image[] _triImages = [];

    /// <summary>The gem of the small form and of the large one.</summary>
    [Stored] Image _circleImage, _largeImage;

    /// <summary>For each piece, where its break effect plays.</summary>
    [Stored] SceneObject[] _brokenEffect = [];

    /// <summary>One more is shown for each point lost.</summary>
    [Stored] SceneObject[] _cracks = [];
    [Stored] Label _hurtText;
    [Stored] Animator _animator;
    [Stored, Sound] string _hurtAudio = "", _breakAudio = "";

    int _maxHealth;

    public int Health { get; private set; }

    public void Initialize(int health, int maxHealth)
    {
        _maxHealth = maxHealth;
        _triImages[^1].Object.Parent!.IsActive = maxHealth > _crystalShapeHpBound;
        _circleImage.Object.Parent!.IsActive = maxHealth <= _crystalShapeHpBound;
        SetHealth(health);
    }

    /// <summary>Without an animation.</summary>
    public void SetHealth(int health)
    {
        Health = health;
        for (int i = 0; i < _triImages.Length; i++) _triImages[i].Object.IsActive = i >= _maxHealth - health && i < _maxHealth;
        RefreshGem();
    }

    public async void BeHurt() => await WaitBeHurt();

    /// <summary>Takes one point, unless the crystal is broken already.</summary>
    /// <param name="caption">Floats up in place of the usual number.</param>
    public async CoroutineTask WaitBeHurt(string? caption = null)
    {
        if (Health <= 0) return;
        int piece = _maxHealth - Health;
        Health--;
        RefreshGem();
        _hurtText.Text = caption ?? CardBattleManager.Current.StrCfg.BattleCrystalHit;
        _animator.Speed = CardBattleManager.Current.BattleRenderer.Tempo;
        _animator.SetTrigger("Hurt");
        AudioManager.PlayNoWait(AudioChannelType.Foreground, Health > 0 ? _hurtAudio : _breakAudio);
        if (piece < _triImages.Length) await ShowBreakEffect(piece);
    }

    /// <summary>In a long fight it completes earlier, while the pieces still fly.</summary>
    public async CoroutineTask ShowBreakEffect(int i)
    {
        var manager = CardBattleManager.Current;
        var effect = manager.CrystalBreak.Alloc(_brokenEffect[i]);
        _triImages[i].Object.IsActive = false;
        this.AddTimer(_brokenEffectDuration, () => manager.CrystalBreak.Free(effect));
        await this.Delay(_brokenEffectDuration / manager.BattleRenderer.Tempo);
    }

    void RefreshGem()
    {
        _circleImage.Object.IsActive = _largeImage.Object.IsActive = Health > 0;
        for (int i = 0; i < _cracks.Length; i++) _cracks[i].IsActive = Health > 0 && i < _maxHealth - Health;
    }
}
