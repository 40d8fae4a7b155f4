/*
 * Checks how figures are put together from parts: characters, their items, vehicles they ride, and
 * the storage that hands meshes over. The constructor loads the tables and initializes the shared
 * mesh creator before each test, so the tests work on real table rows and model files. They change
 * a character through the creator or its own methods, let the host run so that the change reaches
 * the renderer, and then compare vertex counts, textures or bone positions.
 */
using Kiv.Client.Figures;
using Kiv.Client.Util;
using Kiv.Engine.Drawing;
using Kiv.Tables;
using Kiv.Tables.Characters;
using Kiv.Tables.Match;
using Xunit;
using static Kiv.Client.Figures.JOVMeshCharacter;
using static Kiv.Tables.Items.ItemTableEnums.ItemType3;

namespace Kiv.Client.Tests.View;

/// <summary>These tests use the models that the forge makes, and are skipped without them.</summary>
public sealed class MeshCharacterTests : IDisposable
{
    /// <summary>
    /// Hat and Crown both go on top of the head, so one pushes out the other.
    /// </summary>
    private const int Hat = 120001, Crown = 120002, FrogHood = 120101;

    private readonly ClientHost _host = new();

    public MeshCharacterTests()
    {
        // One animation stands for the whole set of models: if it is there, the rest is taken to
        // be there too.
        Assert.SkipUnless(_host.Host.Resources.Exists("Models/Characters/Animations/stand"), "Run tools/Forge first");
        GameTables.Load(_host.Host.Resources);
        JOVMeshCreator.Instance.Initialize();
    }

    public void Dispose() => _host.Dispose();

    /// <summary>
    /// Goes through each key of four tables, so a new row whose model is missing or empty fails
    /// here. An unknown id must give null and not throw.
    /// </summary>
    [Fact]
    public void Everybody_in_the_tables_stands_up()
    {
        var creator = JOVMeshCreator.Instance;
        IEnumerable<JOVPartedMesh?> all =
        [
            .. CharacterTable.Get()!.Keys.Concat(NPCsTable.Get()!.Keys).Select(creator.CreateCharacter),
            .. VehicleTable.Get()!.Keys.Select(creator.CreateVehicle),
            .. PetTable.Get()!.Keys.Select(creator.CreatePet),
        ];
        var meshes = all.ToList();
        _host.Run(2);
        Assert.All(meshes, mesh => Assert.NotEmpty(mesh!.Object.Find<MeshRenderer>()!.Vertices!));
        Assert.Null(creator.CreateCharacter(999));
    }

    /// <summary>
    /// Vertex counts show which parts are on. A hat takes the hair's corners away and adds its own,
    /// and the crown leaves no trace of the hat in the list of items. Taking it off must bring the
    /// hair back, hence the return to the bare count; a second removal finds nothing and says
    /// false.
    /// </summary>
    [Fact]
    public void A_hat_replaces_hair_and_another_hat()
    {
        var character = JOVMeshCreator.Instance.CreateCharacter(1)!;
        var bare = Corners(character);
        Assert.True(character.AddItem(JOVMeshCreator.Instance.CreateItemResource(Hat)!));
        var withHat = Corners(character);
        Assert.Equal(bare - CornersOf("Characters", "tiko_hair") + CornersOf("Accessories", "party_hat"), withHat);
        Assert.True(character.AddItem(JOVMeshCreator.Instance.CreateItemResource(Crown)!));
        Assert.Equal([Crown], character.ItemIdentifiers);
        Assert.NotEqual(withHat, Corners(character));
        Assert.True(character.RemoveItem(EPartsEquipRegion.kHeadTop));
        Assert.Equal(bare, Corners(character));
        Assert.False(character.RemoveItem(EPartsEquipRegion.kHeadTop));
    }

    /// <summary>
    /// The given list is the whole outfit: what it doesn't name comes off. With an empty list the
    /// character's own body returns, but it isn't counted among ItemIdentifiers, which hold only
    /// what was put on.
    /// </summary>
    [Fact]
    public void A_body_taken_off_gives_way_to_its_own()
    {
        var character = JOVMeshCreator.Instance.CreateCharacter(1)!;
        var own = character.GetItem(EPartsEquipRegion.kBody);
        // Any other body will do, but it must differ from the own one, or the swap couldn't be
        // noticed.
        var other = CharacterPartTable.Get()!.Rows.First(row => row.PartType == "body" && row.ItemID != own).ItemID;
        JOVMeshCreator.Instance.MatchCharacterMeshByItemList([other, Hat], character);
        Assert.Equal([other, Hat], character.ItemIdentifiers);
        JOVMeshCreator.Instance.MatchCharacterMeshByItemList([], character);
        Assert.Equal(own, character.GetItem(EPartsEquipRegion.kBody));
        Assert.Empty(character.ItemIdentifiers);
    }

    /// <summary>
    /// A hunter starts with a painted texture of its own. Putting on the hood changes the head, and
    /// the texture of the ordinary head takes over. Assert.Same compares instances, so it relies on
    /// a name loading as the same texture object each time.
    /// </summary>
    [Fact]
    public void Painted_faces_stay_until_the_head_changes()
    {
        var hunter = JOVMeshCreator.Instance.CreateHunter(1)!;
        Assert.Same(FacesOf("Hunters/tiko"), Shown());
        hunter.AddItem(JOVMeshCreator.Instance.CreateItemResource(FrogHood));
        Assert.Same(FacesOf("Parts/Textures/tex_tiko_head"), Shown());

        static Texture FacesOf(string name) => JOVResources.Load<Texture>($"Models/Characters/{name}")!;
        Texture? Shown()
        {
            _host.Run(2);
            return hunter.Object.Find<MeshRenderer>()!.Texture;
        }
    }

    /// <summary>
    /// The pelvis is measured because it is what sits on the seat; it may be 0.2 off, as seat and
    /// pose shift it a little. Once the vehicle is destroyed, the rider must notice by itself and
    /// return to its own place at x = 0.
    /// </summary>
    [Fact]
    public void A_rider_follows_the_seat_until_the_vehicle_is_gone()
    {
        var vehicle = JOVMeshCreator.Instance.CreateVehicle(1);
        var rider = JOVMeshCreator.Instance.CreateCharacter(1)!;
        vehicle.Transform.Position = new(3, 2, 0);
        rider.GetIntoVehicle(vehicle);
        _host.Run(2);
        var pelvis = rider.FindBone(EBoneType.kPelvis)!;
        Assert.Equal(3, pelvis.Transform.WorldPosition.X, 0.2f);
        vehicle.Object.Destroy();
        _host.Run(2);
        Assert.False(rider.IsInVehicle);
        Assert.Equal(0, pelvis.Transform.WorldPosition.X, 0.2f);
    }

    /// <summary>
    /// A key holds one mesh: a second store is refused until the first is popped. If somebody has
    /// reserved the key, the mesh goes straight to the callback and isn't kept, though StoreMesh
    /// still returns true. A destroyed mesh no longer counts as stored, and its key is free again.
    /// </summary>
    [Fact]
    public void The_storage_gives_each_mesh_to_one_owner()
    {
        var storage = MeshesStorage.Instance;
        var (first, second) = (JOVMeshCreator.Instance.CreateCharacter(1)!, JOVMeshCreator.Instance.CreateCharacter(2)!);
        Assert.True(storage.StoreMesh("me", first));
        Assert.False(storage.StoreMesh("me", second));
        Assert.Same(first, storage.PopMesh("me"));
        Assert.Null(storage.PopMesh("me"));

        JOVMeshCharacter? reserved = null;
        storage.ReserveMesh("you", mesh => reserved = mesh);
        Assert.True(storage.StoreMesh("you", second));
        Assert.Same(second, reserved);
        Assert.False(storage.IsStored("you"));

        storage.StoreMesh("me", first);
        first.Object.Destroy();
        Assert.False(storage.IsStored("me"));
        Assert.True(storage.StoreMesh("me", second));
    }

    /// <summary>
    /// Takes the segment that isn't fine, whose vertex counts are the ones that the characters
    /// built here add up to.
    /// </summary>
    private int CornersOf(string kind, string part) => MeshSegment.Load($"Models/{kind}/Parts/", part)!.Of(fine: false).Vertices.Length;

    private int Corners(JOVMeshCharacter character)
    {
        // Runs the host first, so that the count includes the last change of parts.
        _host.Run();
        return character.Object.Find<MeshRenderer>()!.Vertices!.Length;
    }
}
