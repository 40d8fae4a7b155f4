/*
 * Puts items on real characters and checks their bones, animations, particles and trails, with a
 * few tests for pets, rides and a monster. xUnit builds the class anew for each test case, so the
 * constructor gives each one a fresh host, loaded tables and an initialized mesh creator. Dressed
 * makes a character with its items, Walk moves a mesh frame by frame and TrailOf finds its trail.
 * Most tests change something, run the host for some frames so that the change takes hold, and
 * then measure.
 */
using System.Numerics;
using Kiv.Client.Figures;
using Kiv.Engine.Drawing;
using Kiv.Engine.Drawing.Animation;
using Kiv.Engine.Drawing.Particles;
using Kiv.Engine.Scene;
using Kiv.Tables;
using Kiv.Tables.Characters;
using Xunit;
using static Kiv.Client.Figures.JOVMeshCharacter;
using static Kiv.Tables.Items.ItemTableEnums.ItemType3;

namespace Kiv.Client.Tests.View;

/// <summary>Tests clothes on characters: how they fit, how they move, and what trails they leave.</summary>
public sealed class WardrobeTests : IDisposable
{
    private const int Wings = 120009, Gum = 120019, Lantern = 120026, FrogHood = 120101, FrogSuit = 120201, Gun = 120901;
    private const int Hearts = 123003, Rainbow = 123006;
    /// <summary>
    /// This is a character id for CreateCharacter, whereas the constants above are item ids.
    /// </summary>
    private const int Walrus = 9;

    private readonly ClientHost _host = new();

    public WardrobeTests()
    {
        // Without the animations the tests are skipped instead of failing, and the loading below
        // is not reached.
        Assert.SkipUnless(_host.Host.Resources.Exists("Models/Characters/Animations/stand"), "Run tools/Forge first");
        GameTables.Load(_host.Host.Resources);
        JOVMeshCreator.Instance.Initialize();
    }

    public void Dispose() => _host.Dispose();

    [Fact]
    public void Every_part_goes_on_and_leaves_nothing_behind()
    {
        var character = Dressed(1);
        // Inactive components are counted too, so a part that is merely switched off on removal
        // would be noticed.
        var bare = character.Object.FindAll<Component>(includeInactive: true).Count;
        foreach (var row in CharacterPartTable.Get()!.Rows)
        {
            var item = JOVMeshCreator.Instance.CreateItemResource(row.ItemID)!;
            Assert.True(character.AddItem(item), row.Name);
            _host.Run(2);
            // The part before this one is already off, so a trail option found here can only come
            // from this row.
            Assert.Equal(row.IsAfterImageEffect, character.AfterImageEffectOption.CurrentValue != null);
            Assert.True(character.RemoveItem(item.PartType));
            _host.Run();
            Assert.Equal(bare, character.Object.FindAll<Component>(includeInactive: true).Count);
        }
    }

    [Fact]
    public void The_fullest_outfit_has_no_more_bones_than_the_shader()
    {
        var bare = Dressed(1).Object.Find<MeshRenderer>()!.Skin.Length;
        // Each part is worn alone to count the joints it adds, and the largest count of each slot
        // is summed. That covers the worst outfit with one part per slot without trying the
        // combinations.
        var mostJoints = CharacterPartTable.Get()!.Rows.GroupBy(row => row.PartType)
            .Sum(slot => slot.Max(row => Dressed(1, row.ItemID).Object.Find<MeshRenderer>()!.Skin.Length - bare));
        // The body's own joints share the limit of 64, so they are subtracted from it. The lower
        // bound of 1 fails the test if no part adds a joint at all.
        Assert.InRange(mostJoints, 1, 64 - bare);
    }

    [Fact]
    public void A_narrow_suit_brings_its_own_shoulders_and_a_hood_its_own_crown()
    {
        // Only the length of the bone's position is compared, so its direction does not matter.
        float Reach(JOVMeshCharacter character, EBoneType bone) => character.FindBone(bone)!.Transform.Position.Length();
        var (own, dressed, other) = (Dressed(Walrus), Dressed(Walrus, FrogHood, FrogSuit), Dressed(1, FrogHood, FrogSuit));
        // The suit must draw the hand in by more than 0.02, and the next check wants it within
        // 0.005 of where character 1 has it in the same clothes. The clothes decide the shoulders,
        // not the wearer.
        Assert.True(Reach(own, EBoneType.kLeftHand) > Reach(dressed, EBoneType.kLeftHand) + 0.02f);
        Assert.Equal(Reach(other, EBoneType.kLeftHand), Reach(dressed, EBoneType.kLeftHand), 0.005f);
        Assert.Equal(Reach(other, EBoneType.kHeadTop), Reach(dressed, EBoneType.kHeadTop), 0.01f);
        // The body keeps its own texture even though its bones have moved.
        Assert.Same(own.Object.Find<MeshRenderer>()!.Texture, dressed.Object.Find<MeshRenderer>()!.Texture);
    }

    [Fact]
    public void A_halo_makes_room_for_a_tall_hat_and_sinks_back()
    {
        const int Halo = 120012, PartyHat = 120001;
        var character = Dressed(3, Halo);
        float Height() => character.Object.Find<JOVMeshAccessory>()!.Transform.WorldPosition.Y;
        var low = Height();
        character.AddItem(JOVMeshCreator.Instance.CreateItemResource(PartyHat));
        _host.Run();
        // The tolerance is a fifth of the expected rise, so a halo that stays put or rises only
        // halfway fails.
        Assert.Equal(low + 0.2f, Height(), 0.04f);
        character.RemoveItem(EPartsEquipRegion.kHeadTop);
        _host.Run();
        Assert.Equal(low, Height(), 0.04f);
    }

    [Fact]
    public void A_weapon_stays_in_the_hand_when_clothes_change()
    {
        var hero = Dressed(1, Gun);
        // The list does not name the gun, yet the gun must stay, and the -1 must not turn up among
        // the worn items.
        JOVMeshCreator.Instance.MatchCharacterMeshByItemList([Wings, -1], hero);
        Assert.Equal([Gun, Wings], hero.ItemIdentifiers);
        // Enum values come sorted, so Skip(1) drops the lowest state. For each other state
        // PlayAnimation must return more than zero while the gun is held.
        Assert.All(Enum.GetValues<EState>().Skip(1), state => Assert.True(hero.PlayAnimation(state) > 0, $"{state}"));
    }

    [Theory]
    [InlineData(EState.kWin)]
    [InlineData(EState.kLose)]
    [InlineData(EState.kHappy)]
    [InlineData(EState.kSad)]
    [InlineData(EState.kLock)]
    public void A_thing_in_the_hand_leans_away_from_the_head(EState state)
    {
        var character = Dressed(1);
        var hand = character.FindBone(EBoneType.kLeftHand)!.Transform;
        // The sign of the hand's side, 1 or -1, lets the same check work whichever way the x axis
        // points.
        var outwards = MathF.Sign(hand.Position.X);
        character.PlayAnimation(state);
        for (var i = 0; i < 20; i++)
        {
            _host.Run(3);
            // This direction points outwards and up in the hand's own axes and is about 0.98 long.
            // More than 0.1 outwards therefore means a lean of at least some 6 degrees, and it is
            // sampled through the whole movement, not just at its end.
            var lean = Vector3.Transform(new(0.62f * outwards, 0.76f, 0), hand.Rotation);
            Assert.True(lean.X * outwards > 0.1f, $"it leans by {lean} after {i * 3} frames");
        }
    }

    [Fact]
    public void Wings_beat_with_the_wearer_and_rest_in_a_pause()
    {
        var character = Dressed(1, Wings);
        var (animator, wing) = (character.Object.Find<Animator>()!, character.FindBone("kBodyRear/earleft")!);
        float Beat()
        {
            // The turn of the rear body bone is taken out, so the swaying of the body is not
            // mistaken for a wing beat.
            Quaternion Turn() => Quaternion.Inverse(character.FindBone(EBoneType.kBodyrear)!.Transform.Rotation) * wing.Transform.Rotation;
            var before = Turn();
            _host.Run(5);
            // The length of the difference between two close rotations is about half the angle in
            // radians. The 0.1 asked for below is thus a turn of roughly 11 degrees, and the 0.02
            // allowed in a pause about 2.
            return (Turn() - before).Length();
        }

        character.PlayAnimation(EState.kWalk);
        _host.Run(2);
        Assert.Equal("run", animator.State);
        Assert.True(Beat() > 0.1f);
        character.PauseAnimationsOfAccessory();
        _host.Run(2);
        Assert.Equal(0, Beat(), 0.02f);

        character.RestartAniamtionsOfAccessory();
        // Two animations start with no frame between them, and the wings must settle on the state
        // that belongs to the later one.
        character.PlayAnimation(EState.kWin);
        character.PlayAnimation(EState.kStand);
        _host.Run(3);
        Assert.Equal("rest", animator.State);
    }

    [Fact]
    public void Particles_hide_with_the_wearer_and_stay_paused_when_it_comes_back()
    {
        var character = Dressed(1, Hearts);
        var hearts = character.Object.Find<ParticleSystem>()!;
        character.SetAlpha(0);
        Assert.Equal(0, hearts.Color.A);
        character.SetAlpha(1);
        Assert.Equal(1, hearts.Color.A);

        character.PauseAnimationsOfAccessory();
        // Coming back from inactive must not start the particles by itself. They stay paused until
        // the restart below.
        character.SetActive(false);
        character.SetActive(true);
        _host.Run(50);
        Assert.False(hearts.IsPlaying);
        character.RestartAniamtionsOfAccessory();
        _host.Run(50);
        Assert.NotEqual(0, hearts.Count);
    }

    [Fact]
    public void Gum_bursts_at_its_moment()
    {
        var bits = Dressed(1, Gum).Object.Find<ParticleSystem>()!;
        // Dressed has already run one frame, so the burst has to fall after frame 61 and no later
        // than frame 81.
        _host.Run(60);
        Assert.Equal(0, bits.Count);
        _host.Run(20);
        Assert.NotEqual(0, bits.Count);
    }

    [Theory]
    [InlineData(0.1f, true)]
    [InlineData(5, false)]
    public void A_lantern_lags_behind_a_step_but_not_behind_a_warp(float move, bool lags)
    {
        var character = Dressed(1, Lantern);
        var chain = character.Object.Find<VerletSimulator>()!;
        // The vector from the pin to the last node. At rest it points straight down, so its Y is
        // the negative chain length.
        Vector3 Hanging() => chain.Nodes[^1].Transform.WorldPosition - chain.PinPoint!.Transform.WorldPosition;
        // The chain needs time to come to rest before its hanging length means anything.
        _host.Run(100);
        Assert.Equal(-chain.Distance, Hanging().Y, 0.03f);
        // The whole way is covered in a single frame. After 0.1 the end must trail by more than
        // 0.05, while a jump of 5 must carry the chain along.
        character.Transform.Position += new Vector3(move, 0, 0);
        _host.Run();
        Assert.Equal(lags, Hanging().X < -0.05f);
    }

    [Fact]
    public void A_trail_grows_with_the_way_up_to_its_length_and_fades()
    {
        var character = Dressed(1, Rainbow);
        var (option, trail) = (character.AfterImageEffectOption.CurrentValue!, TrailOf(character)!);
        // Nine tenths of the emit distance is not yet enough for a copy.
        Walk(character, option.EmitDistance * 0.9f, steps: 1);
        Assert.Empty(trail.Copies);
        // Ten steps of 0.5 make a way of 5, but the number of copies must stop at MaxEmitAtOnce.
        Walk(character, 0.5f, steps: 10);
        Assert.Equal(option.MaxEmitAtOnce, trail.Copies.Count());
        // The copies must already be listed with rising alpha, and no two may stand in the same
        // place.
        var alphas = trail.Copies.Select(copy => copy.Material.GetFloat("_Alpha")).ToList();
        Assert.Equal(alphas.Order(), alphas);
        Assert.Equal(trail.Copies.Count(), trail.Copies.DistinctBy(copy => copy.Transform.WorldPosition).Count());

        // Hiding the wearer blanks the existing copies within a frame, and 30 frames later they
        // are gone.
        character.SetAlpha(0);
        _host.Run();
        Assert.All(trail.Copies, copy => Assert.Equal(0, copy.Material.GetFloat("_Alpha")));
        _host.Run(30);
        Assert.Empty(trail.Copies);

        // The item is still worn here, so only the global switch can keep the trail away.
        JOVAfterImageMeshStaticBatchedEffect.EnableGlobally = false;
        Walk(character, 0.5f, steps: 3);
        Assert.Empty(trail.Copies);
    }

    [Fact]
    public void Pet_and_ride_share_the_trail_until_it_is_taken_off()
    {
        var character = Dressed(1, Rainbow);
        var (pet, ride) = (JOVMeshCreator.Instance.CreatePet(1), JOVMeshCreator.Instance.CreateVehicle(1));
        // The pet is given the trail by an explicit call, the ride simply by being entered.
        character.ShareAfterImage(pet);
        character.GetIntoVehicle(ride);
        Walk(pet, 0.5f, steps: 3);
        Assert.NotEmpty(TrailOf(pet)!.Copies);
        Assert.NotNull(TrailOf(ride));

        character.RemoveItem(EPartsEquipRegion.kEffect);
        _host.Run();
        // Three renderers are as many as there are figures: character, pet and ride. Inactive ones
        // count too, so leftover copies would show up.
        Assert.Equal(3, _host.Host.Root.FindAll<MeshRenderer>(includeInactive: true).Count);
    }

    /// <summary>
    /// The round lasts 2 and has two colours, so each blend takes 1. Blue is full at time 1, and at
    /// 1.5 the last colour is halfway back to the first.
    /// </summary>
    [Theory]
    [InlineData(0, 0)]
    [InlineData(0.5, 0.5f)]
    [InlineData(1, 1)]
    [InlineData(1.5, 0.5f)]
    [InlineData(2, 0)]
    public void The_colours_of_a_trail_go_round(double time, float blue) =>
        Assert.Equal(blue, JOVMeshAfterImage.GetColorFromKeyframe(time, 2, [new(1, 0, 0, 1), new(0, 0, 1, 1)]).B, 0.001f);

    [Theory]
    [InlineData(90)]
    [InlineData(270)]
    public void A_figure_walking_sideways_shows_its_face(float facing)
    {
        var character = Dressed(1);
        var rotation = Quaternion.CreateFromAxisAngle(Vector3.UnitY, float.DegreesToRadians(facing));
        character.SetCharacterRotation(rotation);
        // A plain turn by 90 or 270 degrees would leave Z near 0. The mesh must be turned further,
        // towards negative Z, while still pointing mainly sideways, and the rotation reported by
        // the character must stay the one that was set.
        var ahead = Vector3.TransformNormal(Vector3.UnitZ, character.Object.Find<MeshRenderer>()!.Transform.World);
        Assert.True(ahead.Z < -0.4f && MathF.Abs(ahead.X) > 0.7f, $"{ahead}");
        Assert.Equal(rotation, character.GetCharacterRotation());
    }

    [Fact]
    public void A_monster_attacks_and_tells_when_it_is_done()
    {
        var monster = JOVMeshCreator.Instance.CreateMonster(20001);
        var done = 0;
        monster.SetDefaultAnimation(JOVMeshMonster.EState.kStand);
        monster.PlayAnimation(JOVMeshMonster.EState.kAttack, onFinished: _ => done++);
        _host.Run(60);
        // Exactly one call shows that the attack ended within 60 frames and was not repeated.
        Assert.Equal(1, done);
        Assert.NotEmpty(monster.Object.Find<MeshRenderer>()!.Vertices!);
    }

    private static JOVAfterImageMeshStaticBatchedEffect? TrailOf(JOVPartedMesh mesh) => mesh.Object.Get<JOVAfterImageMeshStaticBatchedEffect>();

    /// <summary>
    /// Fails the test at once if an item does not go on, then runs a frame so the outfit is in
    /// place before anything is measured.
    /// </summary>
    private JOVMeshCharacter Dressed(int id, params int[] items)
    {
        var character = JOVMeshCreator.Instance.CreateCharacter(id)!;
        Assert.All(items, item => Assert.True(character.AddItem(JOVMeshCreator.Instance.CreateItemResource(item))));
        _host.Run();
        return character;
    }

    /// <summary>
    /// A frame runs after each step, so a trail sees many short moves and not one long jump.
    /// </summary>
    private void Walk(JOVPartedMesh mesh, float step, int steps)
    {
        for (var i = 0; i < steps; i++)
        {
            mesh.Transform.Position += new Vector3(step, 0, 0);
            _host.Run();
        }
    }
}
