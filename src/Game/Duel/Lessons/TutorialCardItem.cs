namespace Kelvarin.Game;

/// <summary>A card that a lesson gives, in its base skin.</summary>
public sealed partial class TutorialCardItem : CardFace
{
    /// <summary>The frame that tells that the card can be picked.</summary>
    [Stored] SceneObject _outline;

    public bool IsPicked => Toggle.IsOn;

    Toggle Toggle => Get<Toggle>()!;

    public void Display(int cardId)
    {
        Object.Name = $"Reward{cardId}";
        Draw(cardId, cardId);
    }

    public void SetPickable(bool isPickable)
    {
        Toggle.Interactable = isPickable;
        Toggle.IsOn = false;
        _outline.IsActive = isPickable;
    }
}
