/*
 * Drives whole runs through the client's screens against the server and compares what both hold. A
 * journey logs in with Arrive, starts a run with Enter, then clears rooms and takes stairs until a
 * popup ends the run. Lambdas passed to Arrive and Enter change the account or the run beforehand,
 * so a journey can begin near the situation it needs. Values that are needed after a step that
 * replaces them are stored first.
 */
using Kiv.Client.Figures;
using Kiv.Client.Models;
using Kiv.Client.MonsterMode;
using Kiv.Client.Stages;
using Kiv.Client.Ui;
using Kiv.Engine.Input;
using Kiv.Protocol;
using Kiv.Server;
using Kiv.Simulation.MonsterMode;
using Kiv.Tables.Config;
using Kiv.Tables.Monster;
using static Kiv.Client.Ui.UISlotType;
using static Kiv.Journeys.MonsterMode.MonsterLobbyJourneys;
using static Kiv.Simulation.MonsterMode.ERouletteRewardType;

namespace Kiv.Journeys.MonsterMode;

/// <summary>Tests runs that start in the mode's own lobby, with the real server.</summary>
internal static class ServedRunJourneys
{
    [Journey("MonsterRun")]
    private static void Spins_the_wheel_fights_and_levels_up(Driver game)
    {
        const int Paint = 5;
        Arrive(game, static account => account.Get<Loadout>().Outfits[1] = new Outfit { Color = Paint });
        // Entry 4, counted from zero, is add-on 10201. The checks below look the prize up in
        // MMAddOnTable and among the hero's add-ons, so the wheel must stop on a kAddOn entry.
        Enter(game, clearedBefore: 1, static run => (run.WheelStop, run.Wheel) = (4,
        [
            new(kRedVirirAndExp, 10), new(kRedVirirAndExp, 20), new(kRedVirirAndExp, 30), new(kAddOn, 10101), new(kAddOn, 10201), new(kHeal, 0),
        ]));
        game.Run(0.6f);
        game.Shot("first room");
        // Paint 5 is a row ID, not the colour on the mesh: the row's OwnerColorIndex is what
        // DefaultColor must match.
        var colour = ConfigColorsTable.GetTableRow(Paint)!.OwnerColorIndex;
        game.Check(game.Host.Root.FindAll<JOVMeshCharacter>().Exists(mesh => mesh.DefaultColor == colour), "the hero keeps their paint");
        game.Meet(MMObjectType.MMO_ROULETTE, kMMIngame_RewardRoulette);
        var wheel = (MMRoulettePrompt)game.Room.Prompt!;
        game.Click("SpinRoulette");
        game.Until(() => game.Room.Prompt == null);
        game.Run(0.5f);
        game.Shot("wheel stopped");
        // Takes the winner from the drawn wheel: the slot whose text stands highest in the world
        // is compared with the index the prompt aims for, so a wheel that stops at the wrong angle
        // fails.
        var highest = Enumerable.Range(0, 6).MaxBy(slot => game.Find($"Slot{slot}/RewardText").Object.Transform.WorldPosition.Y);
        game.Equal(wheel.TargetIndex, highest);
        game.Check(game.Find("RewardRoulette").Shows(MMAddOnTable.GetTableRow(wheel.Entries[highest].RewardValue)!.InGameDescription),
            "the wheel says what the prize does");
        game.Until(() => !game.IsShown(kMMIngame_RewardRoulette), 1);
        game.Equal(wheel.Entries[highest].RewardValue, game.Hero.PlayerAddOns[^1].AddOnID);
        game.Run(1);
        game.Shot("gate open");
        game.TakeStairs();

        game.Hero.AddAbnormality(new(EAbnormalityType.kInvincible, 120));
        game.Until(() => game.Hero.AttackTarget != null);
        var (view, target) = (game.Launcher.View!, (UnitView)game.Launcher.View!.Find(game.Hero.AttackTarget!)!);
        game.Until(() => view.Texts.Of(target).Any(text => text.StartsWith('-')));
        game.Shot("a hit");
        game.Until(() => game.Room.Monsters.Any(monster => monster.IsInBalloon));
        game.Run(0.5f);
        game.Shot("trapped");
        game.See(kMMIngame_LevelUp, 60);
        game.Run(1);
        game.Shot("choice");
        // Read before the click answers the prompt. Index 1 here belongs to Offer1 below.
        var chosen = ((MMLevelUpPrompt)game.Room.Prompt!).AddOnIDs[1];
        game.Click("Offer1/Button");
        game.See(kMMIngame_AddOnSplash);
        game.Equal(chosen, game.Hero.PlayerAddOns[^1].AddOnID);
        game.Until(() => !game.Launcher.View!.Camera.IsZooming);
    }

    [Journey("MonsterRun")]
    private static void Goes_on_after_a_restart_in_a_fight_and_quits(Driver game)
    {
        Arrive(game);
        Enter(game);
        Spin(game);
        game.ClearRoom();
        game.MeetEverybody();
        // Lost HP makes the later comparison mean something: a hero restored with full health
        // would differ from the description.
        game.Hero.ApplyDamage(new(123, EDamageType.kNormal));
        game.TakeStairs();
        // Describe sorts the add-on IDs, so the order in which they are held doesn't count. It is
        // taken after the stairs, in the second room.
        var hero = Describe();
        Return(game);
        // Enter continues the old run.
        game.See("MM:MSG_CONTINUE_PREVIOUS_GAME");
        game.Run(0.5f);
        game.Key(Key.Return);
        game.UntilStage(StageEnum.kMMInGame);
        game.UntilRoom();
        // The continued run begins with stage number 2 but no monsters; only the stairs lead to
        // the interrupted fight, where the hero must match the stored description.
        game.Equal((2, 0), (game.Room.Map.Stage.StageNo, game.Room.Monsters.Count));
        game.TakeStairs();
        game.Equal(hero, Describe());
        game.Check(game.Room.Monsters.Count > 0);
        game.Key(Key.Escape);
        game.See(kMMPause_Popup);
        game.Check(!game.IsShown("MM_POPUP:MSG_NO_ADDONS"), "the pause shows the abilities");
        game.Check(game.Find("QuitWarning").Text.Contains(" 5 tickets", StringComparison.Ordinal));
        game.Shot("leaving costs");
        // Must be set before the quit, whose payment is to raise the account's level and open
        // kScoreResult_LevelUp.
        game.WithAccount(static account => account.Get<Hunter>().Exp = 39);
        game.Click("QuitGame");
        game.See(kScoreResult_LevelUp);
        game.Run(0.5f);
        game.Shot("level of a player who left");
        game.Click("LevelUp/OnConfirm");
        game.See("Best: 1 of 10 rooms");
        game.Equal("25/30", Balance(game, 1018));

        (int, int, int, string, string) Describe() => (game.Hero.HP, game.Hero.Level, game.Hero.BaseAD, game.Launcher.Run!.Status.map_id,
            string.Join(' ', game.Hero.PlayerAddOns.Select(held => held.AddOnID).Order()));
    }

    [Journey("MonsterRun")]
    private static void Quits_while_a_boss_dies_in_slow_motion(Driver game)
    {
        Arrive(game);
        Enter(game, clearedBefore: 5, static run => run.AccountExp = 100);
        game.TakeStairs();
        game.Hero.AddAbnormality(new(EAbnormalityType.kInvincible, 60));
        game.Until(() => game.Room.BossMonster != null);
        var boss = game.Room.BossMonster!;
        // The condition does the work at each evaluation: it takes all the HP the boss has left
        // and puts it where the hero stands.
        game.Until(() =>
        {
            boss.ApplyDamage(new(boss.HP, EDamageType.kNormal));
            boss.Position = game.Hero.Position;
            return boss.IsDead;
        });
        // The quit has to fall into the slow motion; the last check then shows that leaving sets
        // the clock back to 1.
        game.Until(() => game.Host.Clock.Scale < 1);
        game.Key(Key.Escape);
        game.Click("QuitGame");
        game.See(kScoreResult_LevelUp);
        game.Equal(1, game.Host.Clock.Scale);
    }

    [Journey("MonsterRun")]
    private static void Catches_the_gold_monster_and_is_paid_what_was_shown(Driver game)
    {
        Arrive(game);
        var gems = DataManager.MMUser.CustomData.Diamond;
        Enter(game, clearedBefore: 2, static run => run.HasGoldMonster = true);
        game.TakeStairs();
        game.Hero.AddAbnormality(new(EAbnormalityType.kInvincible, 60));
        game.Run(1);
        game.Check(game.Room.Monsters.OfType<MMGoldGgomul>().Any());
        game.Shot("gold monster");
        game.ClearRoom();
        var coins = game.Launcher.Run!.Context.RedVirir;
        game.Key(Key.Escape);
        game.Click("QuitGame");
        game.See("Best: 2 of 10 rooms");
        // With 100 gems before the run, 103 are expected. The coins are compared with the whole
        // balance, so the account must start with none of item 1014.
        game.Equal(($"{coins}", $"{gems + 3}"), (Balance(game, 1014), Balance(game, 1009)));
    }

    [Journey("MonsterRun")]
    private static void Clears_a_room_while_the_server_is_out_of_reach(Driver game)
    {
        Arrive(game);
        Enter(game);
        Spin(game);
        game.Host.CloseRequested!();
        game.Run(0.1f);
        // The close request raises a question, during which the tick must stand still; Escape
        // answers it and the tick rises again.
        var tick = game.Room.Tick;
        game.Run(1);
        game.Equal(tick, game.Room.Tick);
        game.Key(Key.Escape);
        game.Run(1);
        game.Check(game.Room.Tick > tick, "the fight goes on after the question");
        Clear();
        game.Server.Network.IsDown = false;
        game.Click("LAUNCHER_RETRY");
        game.ClearRoom();
        game.TakeStairs();
        Clear();
        game.Key(Key.Escape);
        game.UntilStage(StageEnum.kLaunch, atMost: 1);

        void Clear()
        {
            // Down is set before the cut, so the client can't connect again in between.
            game.Server.Network.IsDown = true;
            game.Server.Network.Cut();
            game.Until(() =>
            {
                // Loops over a copy, because a monster's death may change the room's list.
                foreach (var monster in game.Room.Monsters.ToArray())
                {
                    monster.ApplyDamage(new(monster.HP, EDamageType.kNormal));
                    monster.Position = game.Hero.Position;
                }
                return game.IsShown("EC_SERVER_CONNECTION_FAIL");
            }, atMost: 60);
        }
    }

    [Journey("MonsterRun")]
    private static void Plays_to_the_result_while_the_disk_refuses(Driver game)
    {
        Arrive(game, static account => account.Inventory.Take(1009, account.Inventory.Count(1009) - 5));
        // A folder with this name stands where the file would be written, so writing it fails
        // until the folder is deleted at the end.
        var obstacle = Directory.CreateDirectory(Path.Combine(game.UserFolder, "preferences.json.new"));
        Enter(game);
        game.Fall();
        game.See(kMMRevive_Popup);
        game.Run(1);
        game.Check(!game.Find("ReviveButton").Object.Get<JOVButton>()!.Interactable, "the player has too few gems");
        game.Click("Revive_Popup/QuitGame");
        game.Click("MMResult_Popup/Okay");
        game.UntilStage(StageEnum.kMMLobby);
        obstacle.Delete();
    }
}
