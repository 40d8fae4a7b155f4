/*
 * Applies animation tracks to one scene object, relative to the values it had when the part was
 * created. Animator calls Apply for the tracks of a layer's current state, and Reset when that
 * state is left. Set computes from the stored values and not from the last frame, so repeated
 * calls don't add up.
 */
using System.Numerics;
using Kiv.Engine.Scene;

namespace Kiv.Engine.Drawing.Animation;

/// <summary>A component with a colour that animators can change.</summary>
public interface IColored
{
    Color Color { get; set; }
}

/// <summary>A child object that an animator changes, and its values without the animation.</summary>
internal sealed class AnimatedPart
{
    private readonly SceneObject _object;
    private readonly Vector3 _place;
    private readonly Vector3 _scale;
    private readonly float _angle;
    private readonly bool _isShown;
    private readonly List<(IColored Item, Color Color)> _colors = [];

    public AnimatedPart(SceneObject sceneObject)
    {
        _object = sceneObject;
        _place = sceneObject.Transform.Position;
        _scale = sceneObject.Transform.Scale;
        _angle = sceneObject.Transform.Angle;
        _isShown = sceneObject.ActiveSelf;
        // Covers only the object's own components that exist now, not those of its children or
        // ones added later.
        foreach (var component in sceneObject.Components)
            if (component is IColored item)
                _colors.Add((item, item.Color));
    }

    public void Apply(AnimatorTrack track, float time)
    {
        // A Show track must have a curve. Other tracks without one get 0.
        var value = track.Value == AnimatedValue.Show ? track.Curve!.LastAt(time) : track.Curve?.At(time) ?? 0;
        // Without Colors, the curve's value becomes the alpha of white, so a plain curve can fade
        // the object.
        Set(track.Value, value, track.Colors?.At(time) ?? Color.White.WithAlpha(value));
    }

    /// <summary>Resets one animated value to what it is without the animation.</summary>
    public void Reset(AnimatedValue what)
    {
        // The neutral value is 1 for a factor and 0 for an offset. Show has no such number, since
        // 0 would hide an object that was visible before.
        if (what == AnimatedValue.Show)
            _object.ActiveSelf = _isShown;
        else
            Set(what, what is AnimatedValue.Scale or AnimatedValue.ScaleX or AnimatedValue.ScaleY ? 1 : 0, Color.White);
    }

    private void Set(AnimatedValue what, float value, Color color)
    {
        var transform = _object.Transform;
        switch (what)
        {
            case AnimatedValue.X:
                // Y and Z keep what their own tracks have set. A stored X of 5 and a value of 2
                // give 7 at each call.
                transform.Position = transform.Position with { X = _place.X + value };
                break;
            case AnimatedValue.Y:
                transform.Position = transform.Position with { Y = _place.Y + value };
                break;
            case AnimatedValue.Z:
                transform.Position = transform.Position with { Z = _place.Z + value };
                break;
            case AnimatedValue.Scale:
                // Sets X and Y together, so it overwrites an earlier ScaleX or ScaleY. A stored
                // (2, 3, 1) and a value of 1.5 give (3, 4.5, 1).
                transform.Scale = _scale * new Vector3(value, value, 1);
                break;
            case AnimatedValue.ScaleX:
                transform.Scale = transform.Scale with { X = _scale.X * value };
                break;
            case AnimatedValue.ScaleY:
                transform.Scale = transform.Scale with { Y = _scale.Y * value };
                break;
            case AnimatedValue.Angle:
                transform.Angle = _angle + value;
                break;
            case AnimatedValue.Show:
                _object.ActiveSelf = value > 0;
                break;
            default:
                foreach (var (item, rest) in _colors)
                    item.Color = rest * color;
                break;
        }
    }
}
