namespace Kelvarin.Game;

// The dragon's model, its reactions and the room around it.
public sealed partial class BreedManager
{
    const string EatTrigger = "chi";

    /// <summary>The things in the room that a panel hides, by their names in the scene.</summary>
    static readonly IReadOnlyDictionary<PanelType, string[]> _hiddenThings = new Dictionary<PanelType, string[]>
    {
        [PanelType.Property] = ["bowl"],
        [PanelType.Food] = ["plant", "sprout", "books", "ball"],
        [PanelType.Equipment] = ["bowl", "ball", "twinkles", "motes"],
    };

    /// <summary>From the head bone, towards the camera.</summary>
    static readonly Vector3 _mouthOffset = new(0, 0.12f, -0.5f);

    [Stored] public Transform DragonModParent;
    [Stored] public Button HudongBt;
    [Stored] Transform _bgTransform;
    [Stored] Camera _stageCamera;
    [Stored] ParticleSystem _petEffect, _arriveEffect;
    [Stored, Sound] string[] _petSounds = [];
    [Stored, Sound] string _eatSound = "", _cheerSound = "";

    string _currentModelName = "";
    int _petCount;

    /// <summary>Null while the stage is empty.</summary>
    public AnimatorBehaviour? DragonAnimator { get; private set; }

    /// <summary>Where the dragon's mouth is on the screen.</summary>
    public Vector2 MouthPoint
    {
        get
        {
            var bones = DragonModParent.Object.GetAllInChildren<Transform>();
            var head = bones.Find(bone => bone.Object.Name == "head") ?? DragonModParent;
            var point = _stageCamera.ToScreen(head.Position + _mouthOffset);
            return new(point.X, point.Y);
        }
    }

    /// <summary>Replaces the model on the stage, unless the dragon's kind uses the same one.</summary>
    public void RefreshDragonModel()
    {
        string name = DragonInfo.Cfg.Model;
        if (name == _currentModelName) return;
        RemoveModel();
        _currentModelName = name;
        var model = AssetManager.RequireGameObject(name, AssetRoot).Copy(DragonModParent.Object);
        model.IsActive = true;
        model.Transform.LocalScale = Vector3.One;
        model.Transform.LocalPosition = BreedCfg[name].Position;
        model.Transform.LocalAngles = BreedCfg[name].Rotation;
        foreach (var renderer in model.GetAllInChildren<Renderer>()) renderer.Object.Layer = DragonModParent.Object.Layer;
        DragonAnimator = model.Add<AnimatorBehaviour>();
    }

    public void RemoveModel()
    {
        DragonAnimator.Live()?.Object.Destroy();
        (DragonAnimator, _currentModelName) = (null, "");
    }

    /// <summary>The dragon jumps for joy.</summary>
    public void Cheer()
    {
        DragonAnimator?.PlayLvlupAnimation();
        AudioManager.Play(AudioChannelType.Foreground, _cheerSound);
    }

    /// <summary>The dragon snaps at something and chews.</summary>
    public void Eat()
    {
        DragonAnimator?.Animator?.SetTrigger(EatTrigger);
        AudioManager.Stop(AudioChannelType.Foreground);
        AudioManager.Play(AudioChannelType.Foreground, _eatSound);
    }

    void Pet()
    {
        DragonAnimator?.PlayInteractAnimation();
        _petEffect.Object.IsActive = true;
        _petEffect.Restart();
        AudioManager.Play(AudioChannelType.Foreground, _petSounds[_petCount++ % _petSounds.Length]);
    }

    void Arrive()
    {
        DragonAnimator?.PlayInteractAnimation();
        _arriveEffect.Object.IsActive = true;
        _arriveEffect.Restart();
    }

    void RefreshBackground()
    {
        string[] hidden = _hiddenThings[_currenPanelType];
        foreach (var thing in _bgTransform.Object.Children) thing.IsActive = !hidden.Contains(thing.Name);
    }
}
