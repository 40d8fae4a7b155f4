using System.Diagnostics;
using System.Numerics;
using Kiv.Client.Ui.Framework.Anchors;
using Kiv.Engine.Scene;
using Kiv.Engine.Templates;
using Kiv.Engine.Ui;

namespace Kiv.Client.View.Mesh;

/// <summary>An unseen area in front of a figure: dragging over it turns the figure, a quick end lets it spin on.</summary>
[TemplateKind("meshinput")]
public sealed class MeshUIInputter : Graphic, IAnchorInput, IBeginDrag, IDrag, IEndDrag, IUpdate
{
    /// <summary>Pixels that the last move must exceed to count as a flick.</summary>
    private const float FlickMove = 10;

    private readonly Stopwatch _sinceStart = new();
    private JOVPartedMesh? _character;
    private float _startX;
    private float _previousX;
    private float _lastMove;
    private float _spin;

    public MeshUIInputter() => IsHit = true;

    public enum TriggerType { kBeginDrag, kDrag, kEndDrag }

    /// <summary>Told to every <see cref="IUIComponentEventListener"/> here and below.</summary>
    public sealed record EventInfo(TriggerType Trigger, MeshUIInputter Sender);

    public void OnBeginDrag(PointerEvent pointer)
    {
        _character = Object.Find<JOVPartedMesh>();
        _spin = 0;
        _startX = _previousX = pointer.Position.X;
        _lastMove = 0;
        _sinceStart.Restart();
        Tell(TriggerType.kBeginDrag);
    }

    public void OnDrag(PointerEvent pointer)
    {
        if (!_character.IsAlive())
            return;
        _lastMove = pointer.Position.X - _previousX;
        _previousX = pointer.Position.X;
        Turn(_lastMove);
        Tell(TriggerType.kDrag);
    }

    public void OnEndDrag(PointerEvent pointer)
    {
        if (MathF.Abs(_lastMove) > FlickMove)
            _spin = (pointer.Position.X - _startX) * 10 / Math.Max(1, _sinceStart.ElapsedMilliseconds);
        Tell(TriggerType.kEndDrag);
    }

    /// <summary>Forgets the figure and stops its spin.</summary>
    public void ResetInput() => (_character, _spin) = (null, 0);

    public void Update()
    {
        if (MathF.Abs(_spin) <= 1 || !_character.IsAlive())
            return;
        Turn(_spin);
        _spin *= 0.9f;
    }

    private void Turn(float degrees) =>
        _character!.SetCharacterRotation(
            Quaternion.Concatenate(_character.GetCharacterRotation(), Quaternion.CreateFromAxisAngle(Vector3.UnitY, float.DegreesToRadians(-degrees))));

    private void Tell(TriggerType trigger)
    {
        foreach (var listener in Object.FindAll<IUIComponentEventListener>())
            listener.OnUIComponentEventFromEachComponent(new EventInfo(trigger, this));
    }
}
