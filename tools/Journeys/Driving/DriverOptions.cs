using Kiv.Engine.Content;
using Kiv.Engine.Drawing;
using Kiv.Engine.Scene;

namespace Kiv.Journeys.Driving;

public sealed record DriverOptions
{
    public int Width { get; init; } = 1280;
    public int Height { get; init; } = 720;

    /// <summary>The system language, such as "ko-KR".</summary>
    public string Language { get; init; } = "en";

    /// <summary>Returns the resources, and is called at each start. By default, these are the program's own.</summary>
    public Func<Resources> Content { get; init; } = Resources.OfProgram;

    /// <summary>Creates a real window, if there should be one. Its input then replaces the driver's.</summary>
    public Func<IPlatform>? Window { get; init; }

    /// <summary>Receives each picture with its name. If this isn't set, nothing is drawn.</summary>
    public Action<string, Picture>? OnPicture { get; init; }

    /// <summary>Decides by the name whether a picture is drawn. Flaws in the layout are found even without drawing.</summary>
    public Func<string, bool> WantsPicture { get; init; } = static _ => true;

    /// <summary>Receives reports about everything that looks wrong in a picture, and the warnings in the log.</summary>
    public Action<string>? OnFlaw { get; init; }

    /// <summary>Receives reports about controls that the mouse can use but the keys can't. They are checked at each picture.</summary>
    public Action<string>? OnOutOfReach { get; init; }

    /// <summary>The device that the journey uses. It is set by the variable KIV_HANDS, and is the mouse by default.</summary>
    public Hands Hands { get; init; } =
        Enum.TryParse<Hands>(Environment.GetEnvironmentVariable("KIV_HANDS"), ignoreCase: true, out var hands) ? hands : Hands.Mouse;
}
