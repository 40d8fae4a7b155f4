/*
 * Takes pictures of monsters, effects and add-ons in small rooms made for the purpose, and checks
 * that the tables' pictures and sounds exist. A journey sketches a map, launches a run with a
 * fixed seed, makes the hero invincible, waits for the moment it wants to show and disposes of the
 * launcher. Show does this for whole lists of monsters, with Room as its map and IsThreat to
 * recognise a moment worth a picture. The hero and the room are reached through the driver once
 * the run has begun.
 */
using Kiv.Client.MonsterMode;
using Kiv.Client.Util;
using Kiv.Engine.Drawing;
using Kiv.Simulation.MonsterMode;
using Kiv.Tables.Monster;
using static Kiv.Client.Match.EEffect;

namespace Kiv.Journeys.MonsterMode;

/// <summary>Shows every monster in a fight. Neither the hero nor the monster can be hurt, so that all attacks appear.</summary>
internal static class BestiaryJourneys
{
    /// <summary>
    /// Chapter 1 uses the first name, so Room subtracts 1 from the chapter. A fourth chapter would
    /// need an entry here.
    /// </summary>
    private static readonly string[] Themes = ["forest", "village", "cookie"];

    [Journey("MonsterRooms")]
    private static void The_shallows(Driver game) => Show(game, 1, [20001, 20002, 20003, 20004, 20005, 20006, 20048], [20007], [20008], [20009]);

    [Journey("MonsterRooms")]
    private static void The_harbour(Driver game) => Show(game, 2, [20011, 20012, 20013, 20014, 20015], [20016], [20017]);

    [Journey("MonsterRooms")]
    private static void The_reef(Driver game) => Show(game, 3, [20021, 20022, 20023], [20024], [20025], [20026]);

    [Journey("MonsterEffects")]
    private static void Enchanted_shots_balloons_and_a_revival(Driver game)
    {
        game.Prepare();
        var launcher = MMGameLauncher.Create(new() { ChapterID = 2, StageID = 6, Seed = 3, Map = Room(2, [20017, 20012, 20012]) });
        launcher.Begin();
        game.Hero.AddAbnormality(new(EAbnormalityType.kInvincible, 60));
        // The row's number is the type times 100 plus 1, so a type with the value 301 would give
        // 30101. The check fails if the table has no such row.
        foreach (var type in new[] { EAddOnType.kPoisonBullet, EAddOnType.kIceBullet, EAddOnType.kLightningBullet, EAddOnType.kReviveTicket })
            game.Check(game.Hero.AddNewAddOn((int)type * 100 + 1), $"{type} has a row");
        var boss = game.Room.Monsters.Single(monster => monster.IsBoss);
        // Waits for both at once, a frozen boss and a shot that has been in the air long enough to
        // be seen.
        game.Until(() => boss.IsFrozen && game.Room.Things.Any(thing => thing is MMBullet { IsDestroyed: false, Age: > 0.2f }));
        game.Shot("frozen");
        game.Until(() => !boss.IsFrozen);
        // Gives the view a moment to follow the room before its effects are checked.
        game.Run(0.05f);
        game.Check(launcher.View!.Effects.Playing.Where(effect => effect.Id == MMIce && effect.IsStopped)
            .All(effect => !effect.Root.Find<SpriteRenderer>()!.IsActive), "the ice is gone as soon as the monster moves");
        game.Until(() => game.Room.Things.Any(thing => thing is MMBulletCannonball { Progress: > 0.5f }));
        game.Shot("cannonball");
        game.Until(() => game.Room.Things.Any(thing => thing is MMZone { Age: > 0.3f }), 30);
        game.Shot("landed");
        // Damage as high as the remaining HP traps every monster in a balloon without waiting for
        // the shots.
        foreach (var monster in game.Room.Monsters)
            monster.ApplyDamage(new(monster.HP, EDamageType.kNormal));
        game.Run(1.5f);
        game.Shot("balloons");
        // Takes all of the hero's HP, so that the revive ticket added above has to act.
        game.Hero.ApplyDamage(new(game.Hero.HP, EDamageType.kNormal));
        // Steers the hero towards the trapped boss from here on, since touching it is what ends
        // it.
        launcher.Pilot = run => new MMInput(run.Level.Player.DirectionTo(boss));
        game.Run(0.4f);
        game.Shot("revived");
        game.Until(() => boss.IsDead);
        game.Run(1);
        game.Check(launcher.View!.Camera.IsZooming, "the camera closes in on a boss's end");
        game.Shot("popped");
        launcher.Dispose();
    }

    [Journey("MonsterEffects")]
    private static void A_crowd_is_hit_at_once(Driver game)
    {
        game.Prepare();
        // The first line names the theme and the monsters, and a digit in the grid places the
        // monster at that position in the list. This gives six of 20001 and two of 20002, close
        // enough together for their numbers to overlap.
        var launcher = MMGameLauncher.Create(new() { ChapterID = 1, StageID = 3, Seed = 3, Map = MMMapSketch.Parse("""
            sketch forest 20001 20002
            ...............
            ...............
            ......1.1......
            .S....112......
            ......211......
            ...............
            ...............
            """) });
        launcher.Begin();
        game.Hero.AddAbnormality(new(EAbnormalityType.kInvincible, 60));
        // The three rounds deal 40, 41 and 42, and only the second is critical, so both styles of
        // number are on the screen together.
        for (var hit = 0; hit < 3; hit++)
        {
            foreach (var monster in game.Room.Monsters)
                monster.ApplyDamage(new(40 + hit, EDamageType.kNormal, IsCritical: hit == 1));
            game.Run(0.15f);
        }
        game.Shot("numbers");
        // Leaves about a tenth of the HP: with 100 HP the damage is 90.
        game.Hero.ApplyDamage(new(game.Hero.HP * 9 / 10, EDamageType.kNormal));
        game.Run(0.3f);
        game.Shot("nearly beaten");
        launcher.Dispose();
        game.Run();
    }

    [Journey("MonsterAddOns")]
    private static void What_add_ons_put_in_the_room(Driver game)
    {
        game.Prepare();
        var launcher = MMGameLauncher.Create(new() { StageID = 3, Seed = 3, Map = Room(1, [20007, 20003, 20005]) });
        launcher.Begin();
        // A number that is repeated adds the same add-on again, here 41901 three times.
        foreach (var addOn in (int[])[30101, 30301, 40801, 41001, 41901, 41901, 41901, 42001, 60301, 60501])
            game.Hero.AddNewAddOn(addOn);
        game.Shot("rings");
        // This hit is reported before the hero becomes invincible, and the explosion is pictured
        // 0.15 seconds later.
        game.Hero.OnTryHit(new(EAttackMethod.kBullet, null, 10));
        game.Hero.AddAbnormality(new(EAbnormalityType.kInvincible, 60));
        game.Run(0.15f);
        game.Shot("explosion");
        game.Until(() => game.Room.Things.Any(thing => thing is MMSmokeCloud { Age: > 0.3f }), 20);
        game.Shot("mist");
        // Age keeps the picture from being taken in the frame in which the dart appears.
        game.Until(() => game.Room.Things.Any(thing => thing is MMBullet { Row.ID: 5, Age: > 0.05f }), 30);
        game.Shot("dart");
        launcher.Dispose();
        game.Run();
    }

    [Journey("MonsterAddOns")]
    private static void Shots_juggle_a_dizzy_monster(Driver game)
    {
        game.Prepare();
        var launcher = MMGameLauncher.Create(new() { ChapterID = 3, StageID = 3, Seed = 3, Map = Room(3, [20023, 20022, 20022]) });
        launcher.Begin();
        game.Hero.AddAbnormality(new(EAbnormalityType.kInvincible, 60));
        // Four copies of 42201 and one of 42301 are added before the wait for a monster that is
        // more than 0.5 above the ground.
        foreach (var addOn in (int[])[42201, 42201, 42201, 42201, 42301])
            game.Hero.AddNewAddOn(addOn);
        game.Until(() => game.Room.Monsters.Any(monster => monster.AerialHeight > 0.5f), 60);
        game.Run(0.1f);
        game.Shot("lifted");
        launcher.Dispose();
        game.Run();
    }

    [Journey("MonsterRooms")]
    private static void All_rows_have_their_pictures_and_sounds(Driver game)
    {
        game.Prepare();
        string[] pictures =
        [
            .. MMAddOnTable.Get()!.Rows.Select(row => row.IconPath), .. MMBulletsTable.Get()!.Rows.Select(row => row.TemplatePath),
            .. MMPlayerSkillTable.Get()!.Rows.Select(row => row.IconPath), .. MMGameItemTable.Get()!.Rows.Select(row => row.DropObjectIcon),
            .. MMMapObjectsTable.Get()!.Rows.Where(row => !row.CanPass).Select(row => $"MonsterMode/Rooms/f/{row.Desc}"),
        ];
        // Compares the joined list of missing pictures with an empty text, so a failure names each
        // path that can't be loaded.
        game.Equal("", string.Join(' ', pictures.Where(path => JOVResources.Load<Sprite>(path) == null)));
        var looks = MMAddOnTable.Get()!.Rows.Select(row => MMAddOn.Create(row.ID)!.EffectTemplatePath).Distinct();
        game.Equal("", string.Join(' ', looks.Where(path => !game.Host.Resources.Exists(path, ".ui"))));
        string[] sounds =
        [
            .. MMStagesTable.Get()!.Rows.Select(row => row.BGM), .. MMBulletsTable.Get()!.Rows.SelectMany(row => row.BulletSounds),
            .. MMWeaponsTable.Get()!.Rows.SelectMany(row => row.SFXs), .. MMMonsterTable.Get()!.Rows.Select(row => row.OnHitSound),
            .. MMPlayerSkillTable.Get()!.Rows.Select(row => row.CastingSound),
        ];
        // Except also drops duplicates, so a missing sound is named once. Trim keeps blank names
        // alone from counting as missing.
        game.Equal("", string.Join(' ', sounds.Except(SoundClipController.Instance.ClipNames)).Trim());
    }

    /// <summary>
    /// Runs one room for each group and names the pictures after the group's first monster, such as
    /// "20001 0" and "20001 trapped". The hero keeps turning while the monsters attack.
    /// </summary>
    private static void Show(Driver game, int chapter, params int[][] groups)
    {
        game.Prepare();
        foreach (var (index, group) in groups.Index())
        {
            // The first group plays in stage 3, the second in stage 6 and all later ones in stage
            // 11.
            var launcher = MMGameLauncher.Create(new() { ChapterID = chapter, StageID = index == 0 ? 3 : index == 1 ? 6 : 11, Seed = 3, Map =
                Room(chapter, group) });
            launcher.Begin();
            game.Hero.AddAbnormality(new(EAbnormalityType.kInvincible, 60));
            // The direction follows the level's time, so the hero runs in circles instead of
            // standing still.
            launcher.Pilot = run => new MMInput(MMMath.FromAngle(run.Level.Time * 200));
            game.Run();
            foreach (var monster in game.Room.Monsters)
                game.Check(launcher.View!.Find(monster) is MonsterView { Mesh.ModelName.Length: > 0 }, $"{monster.Row.ID} has a model");
            for (var shot = 0; shot < 3; shot++)
            {
                game.Run(1.2f);
                // Waits for a threat for 2 seconds of room time at most. After that the picture is
                // taken anyway, so a quiet monster doesn't fail the journey.
                var deadline = game.Room.Time + 2;
                game.Until(() => game.Room.Time > deadline || game.Room.Things.Any(IsThreat));
                game.Shot($"{group[0]} {shot}");
            }
            // Loops over a copy, so the room's own list may change while the damage is dealt.
            foreach (var monster in game.Room.Monsters.ToList())
                monster.ApplyDamage(new(monster.HP, EDamageType.kNormal));
            game.Run(0.8f);
            game.Shot($"{group[0]} trapped");
            launcher.Dispose();
            game.Run();
        }
    }

    /// <summary>
    /// The age applies to all four kinds of things named before it, so a bullet of age 0.2 is no
    /// threat yet. A monster counts while it winds up for a dash or once more than 0.4 of its jump
    /// is done.
    /// </summary>
    private static bool IsThreat(MMThing thing) => thing is MMBullet or MMZone or MMAimGuide or MMSummonMark && thing.Age > 0.35f
        || thing is MMMonster { State: MMMStateDash { IsWindingUp: true } } or MMMonster { JumpProgress: > 0.4f };

    /// <summary>
    /// Sketches one room for up to seven monsters and turns the digits without a monster into
    /// floor: with three monsters, 4 to 7 become dots. The index check protects the ids in the
    /// first line. That line has at most 14 + 6 * count characters, for the longest theme and ids
    /// of five digits, so with two monsters only signs after index 26 are changed. A longer theme
    /// name or id would need another limit.
    /// </summary>
    private static MMMapFile Room(int chapter, int[] monsters) => MMMapSketch.Parse(new string([.. $"""
        sketch {Themes[chapter - 1]} {string.Join(' ', monsters)}
        ~~.......v.....
        ~....#...v..2..
        ...........7...
        ......4......3.
        ...S......1....
        .......6.......
        ...*.........5.
        .....!..~~.....
        ..>>>...~~.....
        """.Select((sign, i) => sign is >= '1' and <= '9' && sign - '0' > monsters.Length && i > 14 + 6 * monsters.Length ? '.' : sign)]));
}
