using SkiaSharp;

namespace Kiv.Forge.Characters.Faces;

/// <summary>The expressions in the order in which they stand on the sheet: four rows of four.</summary>
public enum Expression
{
    Neutral, Blink, Joy, Laugh,
    Sad, Cry, Angry, Surprise,
    Dizzy, Sleepy, Hurt, Wink,
    Brave, Love, Smug, Scared,
}

/// <summary>How a character's face is drawn. Lengths count from the upper left of a square of 256.</summary>
public sealed record FaceStyle
{
    /// <summary>For things without a face.</summary>
    public static FaceStyle None { get; } = new() { Eye = new(1, 1), EyePlace = new(0, 128), Iris = "#000000", PaleIris = "#000000", Cheek = "#000000" };

    /// <summary>Half the width and height of an eye.</summary>
    public required SKSize Eye { get; init; }

    /// <summary>How far the eyes lie from the middle, and from the top.</summary>
    public required SKPoint EyePlace { get; init; }

    public required string Iris { get; init; }
    public required string PaleIris { get; init; }
    public string Brow { get; init; } = "#000000";

    /// <summary>0 for a face without brows.</summary>
    public float BrowWidth { get; init; }

    public required string Cheek { get; init; }

    /// <summary>0 for a face whose mouth is a solid of its own.</summary>
    public float Mouth { get; init; }

    public float MouthSize { get; init; } = 1;
    public bool HasLashes { get; init; }

    /// <summary>How much of the calm eye its lid covers, from 0 to 1.</summary>
    public float Lid { get; init; }

    /// <summary>A calm mouth with two arcs.</summary>
    public bool HasCatMouth { get; init; }
}
