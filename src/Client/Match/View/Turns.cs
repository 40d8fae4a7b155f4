namespace Kiv.Client.Match;

public static class Turns
{
    /// <summary>
    /// Returns how far a picture that points up must be rotated to point in this direction, in degrees counter-clockwise.
    /// </summary>
    public static float TurnFromUp(this EDirectionType direction) => direction switch
    {
        EDirectionType.kLeft => 90,
        EDirectionType.kRight => -90,
        EDirectionType.kDown => 180,
        _ => 0,
    };
}
