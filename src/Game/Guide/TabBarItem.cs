namespace Kelvarin.Game;

/// <summary>One page of an app's introduction, in the row above it.</summary>
[Child<Image>(0), Child<Image>(1), Child<Image>(2)]
public partial class TabBarItem : AssetNodeWidget, IRecyclable
{
    const float _turnTime = 0.6f, _chosenScale = 1.04f;

    Image _chose = null!, _circle = null!, _icon = null!;

    protected override void OnWake()
    {
        _chose = this.GetChildComponent<Image>(0)!;
        _circle = this.GetChildComponent<Image>(1)!;
        _icon = this.GetChildComponent<Image>(2)!;
    }

    public Sprite Icon { set => _icon.Sprite = value; }

    public bool IsChosed
    {
        set
        {
            _chose.Object.IsActive = value;
            _circle.Transform.KillTweens();
            _circle.Transform.LocalScale = new Vector3(value ? _chosenScale : 1);
            _circle.Transform.LocalAngles = Vector3.Zero;
            if (value) _circle.Transform.TurnTo(-180, _turnTime).Ease(Ease.Linear).Repeat(-1);
        }
    }

    public void Show() => Object.IsActive = true;
    public void Hide() => Object.IsActive = false;
    public void Recycle() => Hide();
    public void Dispose() => Object.Destroy();
}
