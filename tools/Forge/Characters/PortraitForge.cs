/*
 * Renders characters and pets with FigurePainter and writes the pictures as PNG files, then passes
 * some of them on to PiecePictures. Characters and pets are handled in parallel, and each call
 * builds its own figure and painter. For a character, sculpting happens once, and the team
 * variants reuse its surfaces.
 */
using Kiv.Forge.Characters.Cast;
using Kiv.Forge.Characters.Creatures;
using Kiv.Forge.Characters.Faces;
using Kiv.Forge.Characters.Motion;
using Kiv.Forge.Characters.Pictures;
using SkiaSharp;

namespace Kiv.Forge.Characters;

/// <summary>Makes the figures' pictures for cards, lists and the corner of a match.</summary>
internal static class PortraitForge
{
    [Forge("portraits", "tools/Forge/Drawing", "src/Engine/Meshes")]
    private static void Make(ForgeContext context)
    {
        Parallel.ForEach(Character.All, character => DrawCharacter(context, character));
        // The index is taken after the filter and before the work is split, so it counts pets only
        // and doesn't depend on which thread runs first. It ends up in the file name of the pet's
        // piece, so reordering the pets in Creature.All moves their pictures to other numbers.
        Parallel.ForEach(Creature.All.Where(creature => creature.Folder == "pets").Index(), pet => DrawPet(context, pet.Index, pet.Item));
    }

    private static void DrawPet(ForgeContext context, int number, Creature pet)
    {
        using var picture = new FigurePainter(pet.Build(default), new FaceImage(pet.Face, 512)).Draw(Poses.Stand, Expression.Neutral,
            new() { Width = 320, Height = 320, Scale = 480, Centre = new(0, 0.27f), Yaw = -18, Pitch = 8, LiveLight = true, Samples = 2 });
        context.WritePng($"ui/commons/pets/image/slice/{pet.Name}.png", picture);
        PiecePictures.WritePet(context, number, picture);
    }

    /// <summary>Draws the whole character in its own colour and as a shadow, and its head in the colour of every team.</summary>
    private static void DrawCharacter(ForgeContext context, Character character)
    {
        // The constructor sculpts the figure, so this painter is kept for all pictures below.
        var painter = new FigurePainter(character.Build(character.Cloth), new FaceImage(character.Face, 512), character.Team);
        using var whole = painter.Draw(Poses.Stand, Expression.Neutral,
            new() { Width = 320, Height = 360, Scale = 270, Centre = new(0, 0.58f), Yaw = -18, Pitch = 8, LiveLight = true });
        using var silhouette = Silhouette(whole);
        context.WritePng($"ui/commons/characters/image/slice/{character.Name}.png", whole);
        context.WritePng($"ui/commons/characters/image/slice/{character.Name}_silhouette.png", silhouette);

        // The scale keeps the head's reach within 92 of the 104 pixels on each side of the middle.
        // A reach of 0.4 gives 230, and below about 0.383 the limit of 240 applies.
        using var face = painter.Draw(Poses.Stand, Expression.Neutral,
            new() { Width = 208, Height = 208, Scale = MathF.Min(240, 92 / painter.HeadReach), Centre = new(0, 0.74f), Yaw = -8, Pitch = 8, LiveLight = true });
        PiecePictures.WriteCharacter(context, character.Id - 1, character.Name, face);

        DrawHead(context, painter, character.Name);
        // The team's index picks the printed sign and also ends the file name. In pairs the old
        // surfaces with the new figure's solids by number, so Build must return the same solids in
        // the same order for every colour.
        foreach (var (team, colour) in TeamColours.All.Index())
            DrawHead(context, painter.In(character.Build(colour), team), $"{character.Name}_{team}");
    }

    private static void DrawHead(ForgeContext context, FigurePainter painter, string name)
    {
        // Wide heads are drawn smaller, so that their ears fit.
        var scale = MathF.Min(112, 44 / painter.HeadReach);
        // With 44 of 48 pixels for the reach, a head that reaches 0.44 is drawn at a scale of 100,
        // not 112.
        using var head = painter.Draw(Poses.Stand, Expression.Neutral,
            new() { Width = 96, Height = 96, Scale = scale, Centre = new(0, 0.74f), Yaw = -8, Pitch = 8, LiveLight = true, Outline = 0.03f });
        context.WritePng($"ui/jovscenes/ingame/image/slice/ingame_top_{name}.png", head);
    }

    /// <summary>
    /// SrcIn replaces the colour of each pixel but keeps the picture's alpha, so soft edges stay
    /// soft. The caller disposes of the result.
    /// </summary>
    private static SKBitmap Silhouette(SKBitmap picture)
    {
        var shadow = new SKBitmap(picture.Info);
        using var canvas = new SKCanvas(shadow);
        using var paint = new SKPaint { ColorFilter = SKColorFilter.CreateBlendMode(SKColor.Parse("#22304D"), SKBlendMode.SrcIn) };
        canvas.Clear(SKColors.Transparent);
        canvas.DrawBitmap(picture, 0, 0, SKSamplingOptions.Default, paint);
        return shadow;
    }
}
