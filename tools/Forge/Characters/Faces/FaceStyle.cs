using SkiaSharp;

namespace Kiv.Forge.Characters.Faces;

/// <summary>The expressions in their order on the sheet, which has four rows of four.</summary>
public enum Expression
{
    Neutral, Blink, Joy, Laugh,
    Sad, Cry, Angry, Surprise,
    Dizzy, Sleepy, Hurt, Wink,
    Brave, Love, Smug, Scared,
}

/// <summary>Describes how a character's face is drawn. Lengths are measured from the upper left of a square of 256 units.</summary>
public sealed record FaceStyle
{
    /// <summary>The style of things without a face.</summary>
    public static FaceStyle None { get; } = new() { Eye = new(1, 1), EyePlace = new(0, 128), Iris = "#000000", PaleIris = "#000000", Cheek = "#000000" };

    /// <summary>Half of an eye's width and height.</summary>
    public required SKSize Eye { get; init; }

    /// <summary>The distance of the eyes from the middle of the face, and from its top.</summary>
    public required SKPoint EyePlace { get; init; }

    public required string Iris { get; init; }
    public required string PaleIris { get; init; }
    public string Brow { get; init; } = "#000000";

    /// <summary>0 for a face without brows.</summary>
    public float BrowWidth { get; init; }

    public required string Cheek { get; init; }

    /// <summary>0 for a face whose mouth is modelled as a solid.</summary>
    public float Mouth { get; init; }

    public float MouthSize { get; init; } = 1;
    public bool HasLashes { get; init; }

    /// <summary>How much of the eye is covered by its lid in a calm face, from 0 to 1.</summary>
    public float Lid { get; init; }

    /// <summary>Whether the calm mouth has two arcs, like a cat's.</summary>
    public bool HasCatMouth { get; init; }
}
