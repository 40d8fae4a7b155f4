/*
 * Lists the characters, each with the builder of its solids and the style of its face. The builder
 * is kept as a function, so reading the list creates no figure: a caller invokes Build with a
 * colour, and gets a new figure in clothes of that colour. Cloth supplies the default one. The
 * face style travels beside the solids and isn't passed to the builder, which only sets where the
 * face lies on the figure.
 */
using System.Numerics;
using Kiv.Forge.Characters.Faces;
using Kiv.Forge.Characters.Solids;

namespace Kiv.Forge.Characters.Cast;

/// <summary>One of the characters that players can choose.</summary>
/// <param name="Team">The team whose colour the character wears by default: DefaultColorID in its row, minus 1.</param>
/// <param name="Build">Creates the character's solids, with clothes in this colour.</param>
public sealed record Character(int Id, string Name, int Team, Func<Vector3, Figure> Build, FaceStyle Face)
{
    /// <summary>
    /// Team is an index that counts from 0, so Twirla's 4 picks the fifth colour. The characters
    /// below use 0 to 7, so TeamColours.All needs at least eight entries. Several characters share
    /// a team, which means that a colour doesn't identify a character.
    /// </summary>
    public Vector3 Cloth => TeamColours.All[Team];

    /// <summary>
    /// Find a character by Id, not by its place: ids run from 1 to 12, then come 1002 and 13. The
    /// names are lower case, and each Build points to the static class of the same character.
    /// Properties that an entry leaves out keep the defaults of FaceStyle: Scoop and Conga set no
    /// brow and no mouth, and only some set MouthSize, Lid or HasLashes. The crab repeats Tiko's
    /// face value for value, so a change to one doesn't reach the other.
    /// </summary>
    public static IReadOnlyList<Character> All { get; } =
    [
        new(1, "tiko", 0, Tiko.Build, new()
        {
            Eye = new(24, 34), EyePlace = new(53, 131), Iris = "#3FBF6A", PaleIris = "#B6F27A",
            Brow = "#2E7A45", BrowWidth = 8, Cheek = "#FF7A6B", Mouth = 176,
        }),
        new(2, "twirla", 4, Twirla.Build, new()
        {
            Eye = new(25, 33), EyePlace = new(54, 131), Iris = "#8E6BFF", PaleIris = "#E9B8FF",
            Brow = "#F3B7D4", BrowWidth = 7, Cheek = "#E8564F", Mouth = 176, HasLashes = true,
        }),
        new(3, "olo", 6, Olo.Build, new()
        {
            Eye = new(22, 28), EyePlace = new(65, 134), Iris = "#E0567F", PaleIris = "#FFB2C6",
            Brow = "#D9627F", BrowWidth = 6, Cheek = "#FF7F9A", Mouth = 160, MouthSize = 1.25f,
        }),
        new(4, "pebble", 5, Pebble.Build, new()
        {
            Eye = new(20, 27), EyePlace = new(60, 117), Iris = "#A8632B", PaleIris = "#FFC46B",
            Brow = "#7A4A26", BrowWidth = 9, Cheek = "#FF8A5C", Mouth = 172, HasCatMouth = true,
        }),
        new(5, "scoop", 2, Scoop.Build, new()
        {
            Eye = new(20, 28), EyePlace = new(50, 106), Iris = "#3B7FD9", PaleIris = "#9FDCFF", Cheek = "#FFB08A",
        }),
        new(6, "fenn", 1, Fenn.Build, new()
        {
            Eye = new(21, 28), EyePlace = new(58, 116), Iris = "#2F9E8F", PaleIris = "#A9F2DC",
            Brow = "#8A4A26", BrowWidth = 8, Cheek = "#FF8A5C", Mouth = 170, HasCatMouth = true,
        }),
        new(7, "marlo", 3, Marlo.Build, new()
        {
            Eye = new(24, 31), EyePlace = new(62, 128), Iris = "#8A6A3A", PaleIris = "#F2D58A",
            Brow = "#5E9A4A", BrowWidth = 10, Cheek = "#F2A65A", Mouth = 174, MouthSize = 1.3f, Lid = 0.42f,
        }),
        new(8, "hush", 7, Hush.Build, new()
        {
            Eye = new(23, 32), EyePlace = new(52, 130), Iris = "#7C6BE8", PaleIris = "#C9F0FF",
            Brow = "#B49BEA", BrowWidth = 6, Cheek = "#FF9CC4", Mouth = 174, MouthSize = 0.8f, HasLashes = true,
        }),
        new(9, "conga", 6, Conga.Build, new()
        {
            Eye = new(20, 26), EyePlace = new(64, 108), Iris = "#6B4AA8", PaleIris = "#F2B8FF", Cheek = "#FF8FB8",
        }),
        new(10, "skiff", 0, Skiff.Build, new()
        {
            Eye = new(23, 32), EyePlace = new(53, 131), Iris = "#2E8FD6", PaleIris = "#A8ECFF",
            Brow = "#2B1E38", BrowWidth = 9, Cheek = "#E8664F", Mouth = 176, MouthSize = 1.3f,
        }),
        new(11, "dot", 0, Dot.Build, new()
        {
            Eye = new(25, 33), EyePlace = new(54, 133), Iris = "#4A6BD0", PaleIris = "#BFD8FF",
            Brow = "#33456E", BrowWidth = 7, Cheek = "#FF7A6B", Mouth = 177, HasLashes = true,
        }),
        new(12, "globo", 4, Globo.Build, new()
        {
            Eye = new(21, 28), EyePlace = new(66, 122), Iris = "#D0672E", PaleIris = "#FFD98A",
            Brow = "#C98A3A", BrowWidth = 7, Cheek = "#FF8A6B", Mouth = 168, MouthSize = 1.1f,
        }),
        // Players can't choose this character. Hunters in tag look like it.
        new(1002, "crab", 0, Crab.Build, new()
        {
            Eye = new(24, 34), EyePlace = new(53, 131), Iris = "#3FBF6A", PaleIris = "#B6F27A",
            Brow = "#2E7A45", BrowWidth = 8, Cheek = "#FF7A6B", Mouth = 176,
        }),
        // The guest star, which players can't upgrade.
        new(13, "nova", 4, Nova.Build, new()
        {
            Eye = new(24, 33), EyePlace = new(54, 126), Iris = "#C8497E", PaleIris = "#FFC2D4",
            Brow = "#D9823A", BrowWidth = 7, Cheek = "#FF7A6B", Mouth = 172, MouthSize = 1.2f, HasLashes = true,
        }),
    ];
}
