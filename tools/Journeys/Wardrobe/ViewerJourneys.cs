/*
 * Tests the figure viewer through its lists and keys, and the fitting of clothes on figures made
 * directly. The first journey is one long sequence in which later steps rely on earlier ones: the
 * item put on is expected on the twin, and the twin is part of the final count.
 */
using Kiv.Client.Figures;
using Kiv.Engine.Input;
using Kiv.Engine.Scene;

namespace Kiv.Journeys.Wardrobe;

internal static class ViewerJourneys
{
    [Journey("Viewer")]
    private static void Dresses_moves_and_replaces_a_figure(Driver game)
    {
        game.Prepare();
        TestMeshCreator.Open();
        game.Run(0.5f);
        // The other place starts with a monster, so this is the only character at this point.
        var character = game.Host.Root.Find<JOVMeshCharacter>()!;
        game.Click("Categories/headtop");
        game.Row(0, "Parts").Click("Row");
        // The space after the ID keeps a longer number with the same beginning from matching.
        // Single also demands that exactly one item is worn.
        game.Check(game.Find("Readout").Text.Contains($"ItemID : {character.ItemIdentifiers.Single()} ", StringComparison.Ordinal));
        game.Click("States/kAngry");
        game.Equal(JOVMeshCharacter.EState.kAngry, character.MeshAnimatorState);
        game.See("Again: kAngry");
        game.Shot("viewer");
        game.Key(Key.D);
        game.Click("Switches/Bake");
        game.Run(0.3f);
        game.Check(game.Host.Root.FindName("bakedmesh") != null);
        game.Shot("viewer-statue");
        game.Click("Switches/Clone");
        game.Run(0.3f);
        // Index 1 is the twin, which must wear the same items. The statue must be gone, since a
        // place keeps one copy.
        game.Equal((true, null), (game.Host.Root.FindAll<JOVMeshCharacter>()[1].ItemIdentifiers.SequenceEqual(character.ItemIdentifiers),
            game.Host.Root.FindName("bakedmesh")));
        game.Shot("viewer-twin");

        // The second press starts the run again instead of adding another one.
        var before = character.ConfigAlterSequence;
        game.Key(Key.A);
        game.Key(Key.A);
        game.Run(3);
        game.Key(Key.S);
        var after = character.ConfigAlterSequence;
        // Three seconds at 0.3 seconds a step make about ten changes, plus the immediate first
        // step of each press. Two runs side by side would make about twenty.
        game.Check(after - before is >= 8 and <= 13, "a part every 0.3 seconds");
        game.Run(1);
        game.Equal(after, character.ConfigAlterSequence);

        game.Click("Switches/Place 1");
        game.Row(1, "Meshes").Click("Row");
        // The three characters are the new one in place 1, the one in place 2 and its twin. The
        // monster has made room for the first.
        game.Equal((3, 0), (game.Host.Root.FindAll<JOVMeshCharacter>().Count, game.Host.Root.FindAll<JOVMeshMonster>().Count));
    }

    [Journey("Viewer")]
    private static void Clothes_fit_their_screen_and_each_other(Driver game)
    {
        const int Tiko = 1, PartyHat = 120001, Crown = 120002, BunnyHood = 120103, RainCloud = 123001;
        game.Prepare();
        game.Check(Dress(PartyHat, RainCloud).Height is > 1.3f and < 1.4f, "a figure below a cloud is drawn smaller");
        game.Equal(Dress(BunnyHood, Crown), Dress(Crown, BunnyHood));
        game.Check(Dress(Crown, BunnyHood, BunnyHood) == Dress(Crown), "the crown fits the hair again when the hood is off");

        // A second mention of an item takes it off again.
        static Rect Dress(params int[] items)
        {
            var mesh = JOVMeshCreator.Instance.CreateCharacter(Tiko)!;
            mesh.SetLayerAll(Layers.Ui);
            // Compares with the item worn on the same part, so a crown, a hood and the hood again
            // leave just the crown.
            foreach (var item in items.Select(JOVMeshCreator.Instance.CreateItemResource))
                if (mesh.GetItem(item!.PartType) == item.ItemID)
                    mesh.RemoveItem(item.PartType);
                else
                    mesh.AddItem(item);
            var area = mesh.GetSilhouette();
            mesh.Object.Destroy();
            return area;
        }
    }
}
