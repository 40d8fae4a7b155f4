/*
 * Lays out characters, hats, costumes, rides and pets in grids, so that their looks can be judged
 * in a picture. A scene first loads the tables, since the lists of characters and items come from
 * them, then adds a camera, and then creates, places, dresses and animates its meshes through
 * JOVMeshCreator. Positions come from the running index, by remainder for the column and by
 * division for the row. Place and Facing hold the placing and turning that scenes share, and
 * LabOptions supplies choices from the command line.
 */
using System.Globalization;
using System.Numerics;
using Kiv.Client.Figures;
using Kiv.Engine.Drawing;
using Kiv.Engine.Scene;
using Kiv.Tables;
using Kiv.Tables.Characters;
using Kiv.Tables.Items;
using Kiv.Tables.Match;

namespace Kiv.Lab.Characters;

/// <summary>Shows characters as they look in matches and on screens.</summary>
internal static class CastScenes
{
    /// <summary>
    /// The order here is the order of the rows in the Match scene, from top to bottom.
    /// </summary>
    private static readonly JOVMeshCharacter.EState[] States =
    [
        JOVMeshCharacter.EState.kStand, JOVMeshCharacter.EState.kWalk, JOVMeshCharacter.EState.kLock,
        JOVMeshCharacter.EState.kDeath, JOVMeshCharacter.EState.kWin, JOVMeshCharacter.EState.kLose,
    ];

    /// <summary>Shows all characters at the size of a match, with one state in each row.</summary>
    [LabScene("Characters/Match")]
    private static void Match(Host host)
    {
        LoadTables(host);
        var camera = new SceneObject("Camera").Add<Camera>();
        camera.Background = Color.Parse("#FCECCB");
        // The rows stand at heights from 4 down to -5, which fits the 11.25 units that the camera
        // sees. Another state would need a higher camera or closer rows.
        camera.Height = 11.25f;
        foreach (var (row, state) in States.Index())
            foreach (var (column, character) in CharacterTable.Get()!.Rows.Index())
            {
                // A character without a mesh is skipped, but its column still counts, so it leaves
                // a gap and the columns stay aligned over all rows.
                if (JOVMeshCreator.Instance.CreateCharacter(character.ID) is not { } mesh)
                    continue;
                mesh.Transform.Position = new Vector3(-9.2f + column * 1.53f, 4 - row * 1.8f, row);
                mesh.Transform.Scale = new Vector3(1.2f);
                // Team colours run from 0 to 7 and then start again, so column 8 has the colour of
                // column 0.
                mesh.SetTeamColor(column % 8);
                // At 180 degrees a character looks at the viewer. Walkers are turned to 110, so
                // that their steps are seen from the side.
                mesh.SetCharacterRotation(Facing(state == JOVMeshCharacter.EState.kWalk ? 110 : 180));
                mesh.SetShadow(JOVPartedMesh.EShadowType.kIngame);
                mesh.PlayAnimation(state);
            }
    }

    /// <summary>Shows every state. With <c>--item 120024</c>, the characters wear that item.</summary>
    [LabScene("Characters/States")]
    private static void AllStates(Host host)
    {
        LoadTables(host);
        var camera = new SceneObject("Camera").Add<Camera>();
        camera.Background = Color.Parse("#FCECCB");
        camera.Height = 18;
        // Takes the states strictly between 0 and kMMStand, so the zero value and everything from
        // kMMStand on are left out.
        var states = Enum.GetValues<JOVMeshCharacter.EState>().Where(state => state is > 0 and < JOVMeshCharacter.EState.kMMStand).ToList();
        foreach (var (i, state) in states.Index())
        {
            // Characters 1 to 12 take turns, so neighbours differ. All twelve must have a mesh,
            // because a null isn't handled here.
            var mesh = JOVMeshCreator.Instance.CreateCharacter(1 + i % 12)!;
            // Fifteen states fill a row. State 17 lands in column 2 of row 1, at x = -10.72 and y
            // = 2.8.
            mesh.Transform.Position = new Vector3(-15 + i % 15 * 2.14f, 6.3f - i / 15 * 3.5f, i / 15);
            mesh.Transform.Scale = new Vector3(2);
            mesh.SetShadow(JOVPartedMesh.EShadowType.kIngame);
            // Without the option the characters keep their own parts. A value that is not a whole
            // number makes the parsing throw.
            if (LabOptions.Find("--item") is { } item)
                JOVMeshCreator.Instance.MatchCharacterMeshByItemList([int.Parse(item, CultureInfo.InvariantCulture)], mesh);
            mesh.PlayAnimation(state);
        }
    }

    /// <summary>Shows what a hat replaces: each head without a hat and with two kinds of hats.</summary>
    [LabScene("Characters/Hats")]
    private static void Hats(Host host)
    {
        LoadTables(host);
        var camera = new SceneObject("Camera").Add<Camera>();
        (camera.Background, camera.Height) = (Color.Parse("#FCECCB"), 7.5f);
        (int Character, int Hood)[] heads = [(7, 0), (3, 0), (13, 0), (1, 120101), (2, 120102), (4, 120103), (6, 120104), (8, 120105)];
        // Each column is one head and each row one hat: none, 120001 and 120014. A 0 in the list
        // stands for no item, so the first three heads have no hood and the first row has no hat.
        foreach (var (column, (character, hood)) in heads.Index())
            foreach (var (row, hat) in ((int[])[0, 120001, 120014]).Index())
                JOVMeshCreator.Instance.MatchCharacterMeshByItemList(
                    [hood, hat], Place(JOVMeshCreator.Instance.CreateCharacter(character)!, -5.6f + column * 1.6f, 1.4f - row * 2.4f));
    }

    /// <summary>Shows all characters as hunters in tag.</summary>
    [LabScene("Characters/Hunters")]
    private static void Hunters(Host host)
    {
        LoadTables(host);
        var camera = new SceneObject("Camera").Add<Camera>();
        (camera.Background, camera.Height) = (Color.Parse("#FCECCB"), 6);
        // Seven hunters fill a row, so index 8 stands at x = -3 and y = -2. Place returns the mesh
        // it was given, which lets the team colour be set in the same statement.
        foreach (var (i, character) in CharacterTable.Get()!.Rows.Index())
            Place(JOVMeshCreator.Instance.CreateHunter(character.ID)!, -4.5f + i % 7 * 1.5f, 0.4f - i / 7 * 2.4f).SetTeamColor(i % 8);
    }

    /// <summary>
    /// Shows one character, such as <c>--character 13</c>, in each thing that it can wear. With <c>--state Win</c>, it cheers.
    /// </summary>
    [LabScene("Characters/Wardrobe")]
    private static void Wardrobe(Host host)
    {
        const int Columns = 12;
        LoadTables(host);
        var camera = new SceneObject("Camera").Add<Camera>();
        (camera.Background, camera.Height) = (Color.Parse("#FCECCB"), 11.25f);
        // Without the option, character 1 is shown.
        var id = int.Parse(LabOptions.Find("--character") ?? "1", CultureInfo.InvariantCulture);
        var state = LabOptions.Pick(LabOptions.Find("--state") ?? "kStand", Enum.GetValues<JOVMeshCharacter.EState>());
        // Parts of the type mmweapon are left out, and so are parts that have no row in the item
        // table.
        var items = CharacterPartTable.Get()!.Rows.Where(row => row.PartType != "mmweapon" && ItemTable.GetTableRow(row.ItemID) != null);
        foreach (var (i, item) in items.Select(row => row.ItemID).Index())
        {
            // A new mesh is made for each item, so nothing worn before can carry over. Item 13
            // stands in column 1 of row 1, at x = -7.36 and y = 1.9.
            var mesh = Place(JOVMeshCreator.Instance.CreateCharacter(id)!, -9 + i % Columns * 1.64f, 3.8f - i / Columns * 1.9f);
            JOVMeshCreator.Instance.MatchCharacterMeshByItemList([item], mesh);
            mesh.PlayAnimation(state);
        }
    }

    /// <summary>
    /// Shows all characters in everything for one part of the body, such as <c>--part headtop</c>, as large as in the lobby. With
    /// <c>--with 120103</c> they wear that too, with <c>--state Win</c> they cheer, and with <c>--turn 0</c> they look away. It needs a large
    /// picture, such as <c>--size 3900x1800</c>.
    /// </summary>
    [LabScene("Characters/Fitting")]
    private static void Fitting(Host host)
    {
        LoadTables(host);
        var part = LabOptions.Find("--part") ?? "headfront";
        // The part's name must match exactly. If none does, the list is empty and the picture
        // shows no characters.
        var items = CharacterPartTable.Get()!.Rows.Where(row => row.PartType == part && ItemTable.GetTableRow(row.ItemID) != null).ToList();
        // The camera draws only the Ui layer, which is why the meshes are moved to it below. It is
        // 360 units high for each item, so five items need 1800, the height of the picture
        // suggested above.
        var camera = new SceneObject("Camera").Add<Camera>();
        (camera.Background, camera.Mask, camera.Height) = (Color.Parse("#FCECCB"), 1 << Layers.Ui, items.Count * 360);
        // The default 0 stands for no further item.
        var other = int.Parse(LabOptions.Find("--with") ?? "0", CultureInfo.InvariantCulture);
        var state = LabOptions.Pick(LabOptions.Find("--state") ?? "kStand", Enum.GetValues<JOVMeshCharacter.EState>());
        foreach (var (row, item) in items.Index())
            foreach (var (column, character) in CharacterTable.Get()!.Rows.Index())
            {
                var mesh = JOVMeshCreator.Instance.CreateCharacter(character.ID)!;
                mesh.SetLayerAll(Layers.Ui);
                // Each item has a band of 360 units, and its characters stand 30 above the lower
                // edge of it. With five items the first row is at 900 - 330 = 570, while its band
                // ends at 540.
                mesh.Transform.Position = new Vector3(-1800 + column * 300, camera.Height / 2 - 330 - row * 360, 0);
                mesh.Transform.Scale = new Vector3(250);
                mesh.SetCharacterRotation(Facing(float.Parse(LabOptions.Find("--turn") ?? "180", CultureInfo.InvariantCulture)));
                // Both items are passed in one call, so that the look is worked out for the two
                // together.
                JOVMeshCreator.Instance.MatchCharacterMeshByItemList([other, item.ItemID], mesh);
                mesh.PlayAnimation(state);
            }
    }

    /// <summary>Shows all characters in costumes, and all rides.</summary>
    [LabScene("Characters/Dressed")]
    private static void Dressed(Host host)
    {
        LoadTables(host);
        var camera = new SceneObject("Camera").Add<Camera>();
        camera.Background = Color.Parse("#FCECCB");
        camera.Height = 11.25f;
        var creator = JOVMeshCreator.Instance;
        // Heads and bodies are left out, as they belong to the character itself. The code below
        // picks from this list by position, so the order of the table decides the costumes.
        var items = CharacterPartTable.Get()!.Rows.Where(row => row.PartType is not ("head" or "body")).Select(row => row.ItemID).ToList();
        // Two rows of twelve: the first stands and the second cheers, with the same characters in
        // both.
        for (var i = 0; i < 24; i++)
        {
            var mesh = Place(creator.CreateCharacter(1 + i % 12)!, -8.8f + i % 12 * 1.6f, i < 12 ? 2.9f : 0.2f);
            mesh.AddItem(creator.CreateItemResource(items[i % 5])!);
            // The remainder is taken before 5 is added, so this picks from index 5 to the end.
            // With 20 items, i = 9 gives 5 + 18 % 15 = 8. The list needs at least 11 items,
            // because the next line reads up to index 10.
            mesh.AddItem(creator.CreateItemResource(items[5 + i * 2 % (items.Count - 5)])!);
            mesh.AddItem(creator.CreateItemResource(items[8 + i % 3])!);
            mesh.PlayAnimation(i < 12 ? JOVMeshCharacter.EState.kStand : JOVMeshCharacter.EState.kWin);
        }
        foreach (var (i, row) in VehicleTable.Get()!.Rows.Index())
        {
            var vehicle = Place(creator.CreateVehicle(row.ID), -8 + i * 3.4f, -3.6f);
            vehicle.PlayAnimation(JOVMeshVehicle.EState.kWalk);
            // Riders are characters 1, 2 and so on, one for each vehicle, so there must be at
            // least as many characters as vehicles.
            var rider = Place(creator.CreateCharacter(1 + i)!, 0, 0);
            rider.GetIntoVehicle(vehicle);
            // The angles go up in steps of 30 from 140, then 170 and 200, to show the riders from
            // several sides.
            rider.SetCharacterRotation(Facing(180 - 40 + i * 30));
            rider.PlayAnimation(JOVMeshCharacter.EState.kRidingWalk);
        }
        // Pets stand in a row of their own below the rides, 1.6 units apart.
        foreach (var (i, pet) in PetTable.Get()!.Keys.Index())
            Place(creator.CreatePet(pet), -4 + i * 1.6f, -5.2f).PlayAnimation(JOVMeshPet.EState.kHappy);
    }

    /// <summary>
    /// Puts a mesh at the size of a match, with its shadow, and returns it so that calls can be
    /// chained. The depth is -y, so meshes lower in the picture get a greater depth and rows don't
    /// share one plane.
    /// </summary>
    private static T Place<T>(T mesh, float x, float y) where T : JOVPartedMesh
    {
        mesh.Transform.Position = new Vector3(x, y, -y);
        mesh.Transform.Scale = new Vector3(1.2f);
        mesh.SetShadow(JOVPartedMesh.EShadowType.kIngame);
        return mesh;
    }

    /// <summary>
    /// Shows all characters as large as in the lobby. With <c>--turn 140</c> they look to the side, and with <c>--state Win</c> they cheer.
    /// It needs a large picture, such as <c>--size 2400x1100</c>.
    /// </summary>
    [LabScene("Characters/Lobby")]
    private static void Lobby(Host host)
    {
        LoadTables(host);
        // As in Fitting, the camera sees only the Ui layer, so a mesh that isn't moved to it stays
        // invisible. The height of 1100 matches the suggested picture, so one unit is one pixel.
        var camera = new SceneObject("Camera").Add<Camera>();
        (camera.Background, camera.Mask, camera.Height) = (Color.Parse("#B0E8FC"), 1 << Layers.Ui, 1100);
        var state = LabOptions.Pick(LabOptions.Find("--state") ?? "kStand", Enum.GetValues<JOVMeshCharacter.EState>());
        foreach (var (i, character) in CharacterTable.Get()!.Rows.Index())
        {
            var mesh = JOVMeshCreator.Instance.CreateCharacter(character.ID)!;
            mesh.SetLayerAll(Layers.Ui);
            // Seven characters fill a row, at heights 60 and -480. A third row would be at -1020,
            // below the visible edge at -550, so there is room for 14.
            mesh.Transform.Position = new Vector3(-1020 + i % 7 * 340, 60 - i / 7 * 540, 0);
            mesh.Transform.Scale = new Vector3(400);
            mesh.SetCharacterRotation(Facing(float.Parse(LabOptions.Find("--turn") ?? "180", CultureInfo.InvariantCulture)));
            mesh.PlayAnimation(state);
        }
    }

    /// <summary>
    /// Turns around the vertical axis: 180 looks at the viewer and 0 looks away. The degrees are
    /// converted because the quaternion takes radians.
    /// </summary>
    private static Quaternion Facing(float degrees) => Quaternion.CreateFromAxisAngle(Vector3.UnitY, float.DegreesToRadians(degrees));

    /// <summary>
    /// Must run before a scene reads a table, because the scenes use the result of Get without
    /// checking it for null.
    /// </summary>
    private static void LoadTables(Host host)
    {
        GameTables.Load(host.Resources);
    }
}
