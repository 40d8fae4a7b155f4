using System.Numerics;

namespace Kiv.Client.Ui;

/// <summary>A character, pet or vehicle that can stand in the interface. It numbers its own renderers.</summary>
public interface IAnchoredMesh
{
    SceneObject Object { get; }
    void SetParent(SceneObject? parent);
    void SetLayerAll(int layer);

    /// <summary>Turns the body, not the object.</summary>
    void SetCharacterRotation(Quaternion rotation);

    void SetActive(bool active);
    void SetSortingOrder(int order);
}

/// <summary>Turns the mesh of an anchor by dragging. It stands on the anchor's own object.</summary>
public interface IAnchorInput
{
    bool Enabled { get; set; }
}

/// <summary>Receives the events that a component above it on the same object, or one below, raises for the screen.</summary>
public interface IUIComponentEventListener
{
    void OnUIComponentEventFromEachComponent(object? message);
}
