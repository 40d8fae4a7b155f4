/*
 * Plays the figure viewer scene through a Driver, which clicks and presses keys as a player would.
 * After each step the test looks at the character in the scene or at the text on the screen.
 */
using Kiv.Client.View.Mesh;
using Kiv.Engine.Input;
using Kiv.Journeys.Driving;
using Kiv.Lab;
using Xunit;

namespace Kiv.Journeys.Tests;

public class FigureViewerTests
{
    [Fact]
    public void Dresses_moves_and_replaces_a_figure()
    {
        using var game = new Driver();
        game.Start(LabScenes.All["Characters/Viewer"]);
        game.Run(0.5f);
        var character = game.Host.Root.Find<JOVMeshCharacter>()!;
        game.Click("Categories/headtop");
        game.Row(0, "Parts").Click("Row");
        Assert.Contains($"ItemID : {Assert.Single(character.ItemIdentifiers)} ", game.Find("Readout").Text);
        game.Click("States/kAngry");
        Assert.Equal(JOVMeshCharacter.EState.kAngry, character.MeshAnimatorState);
        game.See("Again: kAngry");

        // A second press starts the run anew; it doesn't add one.
        var before = character.ConfigAlterSequence;
        game.Key(Key.A);
        game.Key(Key.A);
        game.Run(3);
        game.Key(Key.S);
        var after = character.ConfigAlterSequence;
        Assert.InRange(after - before, 8, 13);
        // After S the counter must stand still for a whole second. A run left over from the double
        // press of A would still raise it.
        game.Run(1);
        Assert.Equal(after, character.ConfigAlterSequence);

        game.Click("Switches/Place 1");
        game.Row(1, "Meshes").Click("Row");
        Assert.Equal(2, game.Host.Root.FindAll<JOVMeshCharacter>().Count);
        Assert.Empty(game.Host.Root.FindAll<JOVMeshMonster>());
    }
}
