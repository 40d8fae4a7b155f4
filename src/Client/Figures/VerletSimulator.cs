using System.Numerics;
using Kiv.Engine.Templates;

namespace Kiv.Client.Figures;

/// <summary>
/// Simulates a chain of objects that hangs from a fixed point and swings. Lengths are relative to the size of the chain's object, so a
/// chain swings in the same way on the board and in the interface.
/// </summary>
[TemplateKind("verlet")]
public sealed class VerletSimulator : Component, ILateUpdate
{
    /// <summary>All steps have the same length. Otherwise the chain would swing faster on a faster computer.</summary>
    private const float StepSeconds = 1 / 60f;

    private const int MostSteps = 4;

    private Vector3[] _places = [];
    private Vector3[] _before = [];
    private Vector3 _lastPlace;
    private float _lastSize;
    private float _unspent;

    /// <summary>The objects of the chain, from the fixed end to the free end.</summary>
    [Authored] public SceneObject[] Nodes { get; set; } = [];

    /// <summary>The fixed point of the chain. If it is missing, the chain hangs from this object itself.</summary>
    [Authored] public SceneObject? PinPoint { get; set; }

    /// <summary>The floor for the chain. No part of the chain falls below this object.</summary>
    [Authored] public SceneObject? ConstraintTarget { get; set; }

    [Authored] public float Distance { get; set; } = 0.5f;
    [Authored] public Vector3 Gravity { get; set; } = new(0, -0.5f, 0);
    [Authored] public int IterationCount { get; set; } = 80;

    /// <summary>
    /// The distance between two neighbours is corrected in each step. This is the part of the correction that each of them takes over.
    /// </summary>
    [Authored] public float Movement { get; set; } = 0.5f;

    /// <summary>If the object moves farther than this in one frame, the chain moves with it without swinging.</summary>
    [Authored] public float DistanceLimitation { get; set; } = 1;

    private Vector3 Pin => (PinPoint ?? Object).Transform.WorldPosition;

    public void LateUpdate()
    {
        var size = Vector3.TransformNormal(Vector3.UnitY, Transform.World).Length();
        var moved = Transform.WorldPosition - _lastPlace;
        if (_places.Length != Nodes.Length || size > 2 * _lastSize || size < _lastSize / 2)
            LayOut(size);
        else if (moved.Length() > DistanceLimitation * size)
            Carry(moved);
        (_lastPlace, _lastSize) = (Transform.WorldPosition, size);

        _unspent = MathF.Min(_unspent + Host.Clock.Delta, MostSteps * StepSeconds);
        for (; _unspent > StepSeconds / 2 && Nodes.Length > 0; _unspent -= StepSeconds)
            Step(size);
        for (var i = 0; i < Nodes.Length; i++)
            Nodes[i].Transform.WorldPosition = _places[i];
    }

    private void LayOut(float size)
    {
        var pin = Pin;
        _places = [.. Nodes.Select((_, i) => pin - new Vector3(0, i * Distance * size, 0))];
        _before = [.. _places];
    }

    private void Carry(Vector3 moved)
    {
        for (var i = 0; i < _places.Length; i++)
            (_places[i], _before[i]) = (_places[i] + moved, _before[i] + moved);
    }

    private void Step(float size)
    {
        for (var i = 0; i < _places.Length; i++)
            (_before[i], _places[i]) = (_places[i], _places[i] + _places[i] - _before[i] + Gravity * size * StepSeconds);
        KeepAboveFloor();
        var pin = Pin;
        for (var pass = 0; pass < IterationCount; pass++)
        {
            _places[0] = pin;
            for (var i = 0; i + 1 < _places.Length; i++)
                Tighten(ref _places[i], ref _places[i + 1], Distance * size);
            if (pass % 2 == 1)
                KeepAboveFloor();
        }
    }

    private void Tighten(ref Vector3 upper, ref Vector3 lower, float length)
    {
        var link = upper - lower;
        if (link.Length() is not (> 0 and var actual))
            return;
        var correction = link * ((actual - length) / actual * Movement);
        upper -= correction;
        lower += correction;
    }

    private void KeepAboveFloor()
    {
        if (ConstraintTarget == null)
            return;
        foreach (ref var place in _places.AsSpan())
            place.Y = MathF.Max(place.Y, ConstraintTarget.Transform.WorldPosition.Y);
    }
}
