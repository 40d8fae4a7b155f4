using Kiv.Engine.Input;
using Kiv.Engine.Templates;
using Kiv.Engine.Ui;

namespace Kiv.Client.Figures;

/// <summary>
/// An invisible area in front of a character. Dragging inside this area turns the character. The keys and the stick that turn it count as
/// a drag, too.
/// </summary>
[TemplateKind("meshinput")]
public sealed class MeshUIInputter : Graphic, IAnchorInput, IBeginDrag, IDrag, IEndDrag, IUpdate
{
    private const float DegreesPerSecond = 240, StickThreshold = 0.3f;

    private readonly MeshTurner _turner = new();
    private bool _isTurnedByKeys;

    public MeshUIInputter() => IsHit = true;

    public enum TriggerType { kBeginDrag, kDrag, kEndDrag }

    /// <summary>Sent to each <see cref="IUIComponentEventListener"/> on this object and its children.</summary>
    public sealed record EventInfo(TriggerType Trigger, MeshUIInputter Sender);

    public void OnBeginDrag(PointerEvent pointer)
    {
        _turner.Begin(Object.Find<JOVMeshCharacter>() ?? Object.Find<JOVPartedMesh>(), pointer.Position.X);
        Tell(TriggerType.kBeginDrag);
    }

    public void OnDrag(PointerEvent pointer)
    {
        if (_turner.Drag(pointer.Position.X))
            Tell(TriggerType.kDrag);
    }

    public void OnEndDrag(PointerEvent pointer)
    {
        _turner.End(pointer.Position.X);
        Tell(TriggerType.kEndDrag);
    }

    /// <summary>Stops the spin and releases the character.</summary>
    public void ResetInput() => _turner.Reset();

    public void Update()
    {
        _turner.Update();
        var turn = GetTurn();
        if (_isTurnedByKeys != (turn != 0))
        {
            _isTurnedByKeys = !_isTurnedByKeys;
            Tell(_isTurnedByKeys ? TriggerType.kBeginDrag : TriggerType.kEndDrag);
        }
        if (turn != 0 && (Object.Find<JOVMeshCharacter>() ?? Object.Find<JOVPartedMesh>()) is { } figure)
            MeshTurner.Turn(figure, turn * DegreesPerSecond * Host.Clock.UnscaledDelta);
    }

    /// <summary>Returns how the user turns the character with the keys Q and E or with the right stick of a game pad.</summary>
    private float GetTurn()
    {
        if (EventSystem.Current is not { UsesKeys: true } || InputField.Focused != null)
            return 0;
        var input = Host.Input;
        for (var i = 0; i < input.Pads.Count; i++)
            if (Math.Abs(input.Pads[i][PadAxis.RightX]) > StickThreshold)
                return input.Pads[i][PadAxis.RightX];
        return (input.IsHeld(Key.E) ? 1 : 0) - (input.IsHeld(Key.Q) ? 1 : 0);
    }

    private void Tell(TriggerType trigger)
    {
        foreach (var listener in Object.FindAll<IUIComponentEventListener>())
            listener.OnUIComponentEventFromEachComponent(new EventInfo(trigger, this));
    }
}
