/*
 * Lists the pets and rides that can be made, tying a folder and model name to a build method, a
 * face style and, for rides, a seat. The builders are stored as delegates, so listing a creature
 * makes no solids: a Figure comes only when Build is called with a cloth colour. To add a
 * creature, write a method that takes that colour and returns a Figure, then add a row here.
 */
using System.Numerics;
using Kiv.Forge.Characters.Faces;
using Kiv.Forge.Characters.Solids;

namespace Kiv.Forge.Characters.Creatures;

/// <summary>A pet or a ride.</summary>
/// <param name="Folder">The folder below "models" for this kind of creature.</param>
/// <param name="Name">SubData1 in the row of its model.</param>
/// <param name="Seat">The place for the origin of a rider.</param>
public sealed record Creature(string Folder, string Name, Func<Vector3, Figure> Build, FaceStyle Face, Vector3? Seat = null)
{
    /// <summary>
    /// The list is made once, when the type is first initialised, and then shared. The pets leave
    /// Seat null, so code that places a rider must check for it, while each vehicle gives one. The
    /// owl raises the common seat by 0.01, to (0, 0.345, -0.11). Both saucers use FaceStyle.None,
    /// and rows that omit Mouth, MouthSize or Lid keep the defaults of FaceStyle. Eye places belong
    /// to the head of that creature's builder.
    /// </summary>
    public static IReadOnlyList<Creature> All { get; } =
    [
        new("pets", "pim", Pim.Build, new() { Eye = new(24, 29), EyePlace = new(58, 120), Iris = "#7A4A26", PaleIris = "#FFB14A", Cheek = "#FF7A4D" }),
        new("pets", "nubi", Pets.Seal, new() { Eye = new(25, 29), EyePlace = new(58, 112), Iris = "#2B3A66", PaleIris = "#8FB8FF", Cheek = "#FF9CB0" }),
        new("pets", "pogo", Pets.Puppy, new() { Eye = new(23, 28), EyePlace = new(56, 118), Iris = "#6B3F22", PaleIris = "#E0A05A", Cheek = "#FF8A6B" }),
        new("pets", "tink", Pets.Hermit,
            new() { Eye = new(27, 33), EyePlace = new(50, 112), Iris = "#2F7FA8", PaleIris = "#A8ECFF", Cheek = "#E8456B", Mouth = 178, MouthSize = 1.2f }),
        new("pets", "drip", Pets.Drop,
            new() { Eye = new(25, 31), EyePlace = new(54, 120), Iris = "#1F5FA8", PaleIris = "#BDF0FF", Cheek = "#FF9CC4", Mouth = 170, MouthSize = 1.2f }),
        new("pets", "bean", Pets.Frog,
            new() { Eye = new(29, 31), EyePlace = new(85, 94), Iris = "#2E7A45", PaleIris = "#E8F27A", Cheek = "#FF9C7A", Mouth = 165, MouthSize = 1.7f }),
        new("vehicles", "hippo", Floats.Hippo,
            new() { Eye = new(21, 26), EyePlace = new(62, 112), Iris = "#5B3FC0", PaleIris = "#FFB2E0", Cheek = "#FF6FA8" }, Floats.Seat),
        new("vehicles", "turtle", Floats.Turtle, new() { Eye = new(23, 30), EyePlace = new(62, 112), Iris = "#2E7A45", PaleIris = "#B6F27A", Cheek = "#FF8A6B",
            Mouth = 176, MouthSize = 1.5f }, Floats.Seat),
        new("vehicles", "turtle_fast", Floats.FastTurtle, new() { Eye = new(23, 28), EyePlace = new(62, 112), Iris = "#2E5FA8", PaleIris = "#A8ECFF",
            Cheek = "#FF8A6B", Lid = 0.22f, Mouth = 176, MouthSize = 1.5f }, Floats.Seat),
        new("vehicles", "owl", Flyers.Owl, new() { Eye = new(27, 31), EyePlace = new(52, 124), Iris = "#B0641E", PaleIris = "#FFE08A", Cheek = "#FFB08A" },
            Floats.Seat + new Vector3(0, 0.01f, 0)),
        new("vehicles", "toad", Mounts.Toad,
            new() { Eye = new(24, 27), EyePlace = new(68, 94), Iris = "#8A5A1E", PaleIris = "#FFE08A", Cheek = "#FF9C7A", Mouth = 168, MouthSize = 2 },
            Floats.Seat),
        new("vehicles", "ostrich", Mounts.Ostrich,
            new() { Eye = new(27, 33), EyePlace = new(56, 116), Iris = "#4A3A9A", PaleIris = "#C9B8FF", Cheek = "#FF7A9C" }, Floats.Seat),
        new("vehicles", "octopus", Mounts.Octopus,
            new() { Eye = new(24, 30), EyePlace = new(56, 118), Iris = "#7A2E4A", PaleIris = "#FFB2C8", Cheek = "#E8456B" }, Floats.Seat),
        new("vehicles", "ufo", Flyers.Saucer, FaceStyle.None, Floats.Seat),
        new("vehicles", "ufo_old", Flyers.OldSaucer, FaceStyle.None, Floats.Seat),
    ];
}
