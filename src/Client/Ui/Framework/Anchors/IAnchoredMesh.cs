using System.Numerics;

namespace Kiv.Client.Ui;

/// <summary>A character, pet or vehicle that an anchor can show in the interface. It sets the drawing order of its own renderers.</summary>
public interface IAnchoredMesh
{
    SceneObject Object { get; }
    void SetParent(SceneObject? parent);
    void SetLayerAll(int layer);

    /// <summary>Turns the character's body, while its object keeps its rotation.</summary>
    void SetCharacterRotation(Quaternion rotation);

    void SetActive(bool active);
    void SetSortingOrder(int order);
}

/// <summary>Turns the anchor's mesh when the player drags. The component belongs on the anchor's own object.</summary>
public interface IAnchorInput
{
    bool Enabled { get; set; }
}

/// <summary>
/// Receives messages that other components send to the screen: those above it on the same object, and those on objects below.
/// </summary>
public interface IUIComponentEventListener
{
    void OnUIComponentEventFromEachComponent(object? message);
}
