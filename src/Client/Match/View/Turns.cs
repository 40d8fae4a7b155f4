namespace Kiv.Client.Match;

public static class Turns
{
    /// <summary>Degrees counter-clockwise by which a picture that points up is turned to point this way.</summary>
    public static float TurnFromUp(this EDirectionType direction) => direction switch
    {
        EDirectionType.kLeft => 90,
        EDirectionType.kRight => -90,
        EDirectionType.kDown => 180,
        _ => 0,
    };
}
