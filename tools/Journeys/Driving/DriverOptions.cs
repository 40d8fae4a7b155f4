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

    /// <summary>The program's own by default. Asked once for each start.</summary>
    public Func<Resources> Content { get; init; } = Resources.OfProgram;

    /// <summary>A real window, whose own input then takes the place of the driver's.</summary>
    public Func<IPlatform>? Window { get; init; }

    /// <summary>Receives each shot with its name. Without it nothing is drawn.</summary>
    public Action<string, Picture>? OnPicture { get; init; }

    /// <summary>Decides by its name whether a shot is drawn. Layout flaws are found even without drawing.</summary>
    public Func<string, bool> WantsPicture { get; init; } = static _ => true;

    /// <summary>Receives what looks wrong in a shot, and the warnings of the log.</summary>
    public Action<string>? OnFlaw { get; init; }

    /// <summary>Receives what a mouse can do and keys can't, at each shot.</summary>
    public Action<string>? OnOutOfReach { get; init; }

    /// <summary>Those of the variable KIV_HANDS, else the mouse.</summary>
    public Hands Hands { get; init; } =
        Enum.TryParse<Hands>(Environment.GetEnvironmentVariable("KIV_HANDS"), ignoreCase: true, out var hands) ? hands : Hands.Mouse;
}
