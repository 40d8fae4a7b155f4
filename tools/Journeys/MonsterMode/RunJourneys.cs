/*
 * Plays Monster Mode runs through the driver, which feeds in keys, pointer and focus events, and
 * checks the room's state and what the interface shows. Each journey logs in first and then calls
 * StartTestRun, which returns once the level transition is gone; the hero, the room and the
 * launcher are looked up from that run. To reach a situation quickly, journeys set positions,
 * items, experience and damage directly on the simulation. Launcher, Room and Hero are looked up
 * anew at each use, so a journey that changes rooms must keep the old room in a local to compare
 * with it.
 */
using System.Numerics;
using Kiv.Client.Models;
using Kiv.Client.Stages;
using Kiv.Client.Util;
using Kiv.Engine.Input;
using Kiv.Engine.Ui;
using Kiv.Simulation.MonsterMode;
using Kiv.Tables.Monster;
using static Kiv.Client.Ui.UISlotType;
using static Kiv.Protocol.MMObjectType;

namespace Kiv.Journeys.MonsterMode;

/// <summary>Tests runs on the test stage, without a server.</summary>
internal static class RunJourneys
{
    /// <summary>
    /// The order of the two pickups matters: the wave item comes first and the turret second. X
    /// then places the turret, and the button Item0 uses the wave and empties GameItem1.
    /// </summary>
    [Journey("MonsterRun")]
    private static void Uses_skill_wave_and_turret(Driver game)
    {
        game.LogIn();
        game.StartTestRun(1, 4);
        game.Hero.AddAbnormality(new(EAbnormalityType.kInvincible, 60));
        game.Hero.TakeItem(EGameItemType.kHaeil);
        game.Hero.TakeItem(EGameItemType.kTurret);
        game.See("MM_INGAME:WORD_ITEM_TURRET");
        game.Key(Key.X);
        game.Until(() => game.Room.Things.OfType<MMTurret>().Any(), 1);
        game.Run(0.3f);
        game.Shot("turret");
        // The walk ends by the room's time and not by arrival, so the goal only gives a direction.
        game.WalkTo(game.Hero.Position + new Vector2(0, 2), () => game.Room.Time > 1.2f);
        game.Until(() => game.Hero.Skill!.IsReady);
        game.Shot("ready");
        game.Key(Key.Space);
        game.Until(() => game.Hero.Skill!.ChargeCount == 0, 0.1f);
        // The skill was a dash.
        game.Run(0.5f);
        game.Shot("used up");
        // Read only after the dash has had its half second, since a hero still in motion would
        // fail the comparison below.
        var place = game.Hero.Position;
        game.Press("Item0");
        // The item is used while the pointer is still down; the release follows later, so the hero
        // has time to walk off if the press also counted as a click on the floor.
        game.Until(() => game.Hero.GameItem1 == EGameItemType.kNone, 1);
        game.Run(0.2f);
        game.Release();
        game.Until(() => game.Room.Things.OfType<MMHaeil>().Any(wave => wave.Position.X > 5), 3);
        game.Shot("wave");
        game.Equal(place, game.Hero.Position, "the place of the hero, because the press was meant for the button");
        game.Check(!game.View.Shows("MM_INGAME:WORD_ITEM_WAVE"));
    }

    [Journey("MonsterRun")]
    private static void Keys_use_no_item_under_the_choice_of_an_ability(Driver game)
    {
        game.LogIn();
        game.StartTestRun(1, 4);
        game.Hero.AddAbnormality(new(EAbnormalityType.kInvincible, 60));
        game.Hero.TakeItem(EGameItemType.kTurret);
        // Brings up the choice of an ability, which the hero must make before play goes on.
        game.Hero.AddExp(50);
        game.ShootsNewScreens = false;
        game.See(kMMIngame_LevelUp);
        // Must have no effect while the choice is open: the turret is still in GameItem1 below.
        // The same key places it at the end, once the choice is made.
        game.Key(Key.Z);
        // Press and release fall into one frame, as in a quick click during play, and must not
        // pick the offer that has just appeared.
        game.ClickInOneFrame(game.Find("Offer0/Button"));
        game.Run(1);
        game.Check(game.IsShown(kMMIngame_LevelUp), "that click was meant for the board");
        game.Equal(EGameItemType.kTurret, game.Hero.GameItem1);
        game.Click("PauseButton");
        game.Run(0.3f);
        game.Shot("pause during the choice");
        game.Click("BackToGame");
        game.Until(() => !game.IsShown(kMMPause_Popup));
        // The experience may be worth more than one level, so offers are taken until no choice is
        // waiting.
        while (game.Hero.IsWaitingLevelup)
        {
            game.Check(game.Focused == null, "for a player with a mouse, no ability is marked");
            game.Click("Offer0/Button");
            game.Run(2);
        }
        game.Key(Key.Z);
        game.Until(() => game.Room.Things.OfType<MMTurret>().Any(), 1);
    }

    [Journey("MonsterRun")]
    private static void Is_told_the_controls_when_they_are_needed(Driver game)
    {
        game.LogIn();
        game.StartTestRun(1, 3);
        game.Hero.AddAbnormality(new(EAbnormalityType.kInvincible, 60));
        game.See("INGAMEUI:WORD_HOW_MOVE");
        game.Shot("how to move");
        // The message ends the walk, whether or not the hero has arrived by then.
        game.WalkTo(new(2.5f, 0.5f), () => game.View.Shows("MM_INGAME:MSG_HOW_SHOOT"));
        game.See("MM_INGAME:MSG_HOW_POP", atMost: 60);
        game.Check(game.Room.Monsters.All(static monster => monster.IsInBalloon), "the player would only wait");
        game.Shot("last bubble");
        game.ClearRoom();
        game.See("MM_INGAME:MSG_HOW_LEAVE");
    }

    [Journey("MonsterRun")]
    private static void Walks_to_where_the_mouse_clicks_and_out_of_the_room(Driver game)
    {
        game.LogIn();
        game.StartTestRun(1, 4);
        game.Hero.AddAbnormality(new(EAbnormalityType.kInvincible, 60));
        // The reachable cell farthest to the upper right: a cell at (3, 7) with the sum 10 wins
        // over one at (5, 4) with 9. It must be reachable, or the hero could not arrive in time.
        var goal = game.Room.Board.GetReachable(new(game.Hero.Position), game.Hero.Passage).MaxBy(cell => cell.X + cell.Y).Center;
        game.Run(1);
        Click(goal, seconds: 0);
        game.Until(() => Vector2.Distance(game.Hero.Position, goal) < 0.3f, 10);
        game.Run(0.5f);
        game.Check(!game.Hero.IsMoving, "the hero stands at the clicked place");
        game.Key(Key.Escape);
        game.Click("BackToGame");
        // The pointer is still where it clicked BackToGame, so this press falls on the room that
        // the closed popup had covered.
        game.PressPointer();
        game.Release();
        game.Run(0.5f);
        game.Check(!game.Hero.IsMoving, "the second half of a double click sends the hero nowhere");
        game.Shot("buttons for the mouse");
        game.Check(!game.View.Shows("DEVICE:WORD_SPACE"), "no keys are named to a player who uses the mouse");
        // The charge must be there first, or the count of 0 below would prove nothing about the
        // right click.
        game.Until(() => game.Hero.Skill!.IsReady);
        game.RightClick();
        game.Until(() => game.Hero.Skill!.ChargeCount == 0, 0.1f);
        // The hero also walks round a block to a place before the wall, or before the locked gate.
        var (room, board, gate) = (game.Room, game.Room.Board, game.Room.Board.Corridor);
        // An impassable cell with a free cell on its left, in the row nearest to the gate's. With
        // the gate in row 4, a block in row 5 wins over one in row 2. The hero is put on the free
        // cell, so the block stands in the straight way to the right.
        var block = board.Cells.Where(cell => !board.IsPassable(cell, game.Hero.Passage) && board.IsPassable(cell.Offset(-1, 0), game.Hero.Passage))
            .MinBy(cell => Math.Abs(cell.Y - gate.Y));
        // Lets the skill's movement end before the hero is placed by hand.
        game.Run(0.5f);
        game.Hero.Position = block.Offset(-1, 0).Center;
        Click(new(gate.Center.X, block.Center.Y), seconds: 0);
        // The click was in the gate's own column, which is closed, so the hero has to stop one
        // column before it. Cells are compared, as the exact point within the cell doesn't matter.
        game.Until(() => new StMMCellCord(game.Hero.Position) == new StMMCellCord(gate.X - 1, block.Y), 8);
        game.ClearRoom();
        game.Run(0.2f);
        Click(gate.Offset(-1, 0).Center, seconds: 0.1f);
        // The click was on the cell before the gate, yet with the gate open the hero goes on into
        // the next room.
        game.Until(() => game.Room != room, 20);

        // Turns a place in the room into a pixel with the camera as it is now, so it must be
        // called at the moment of the click. With 0 seconds, press and release are told together;
        // otherwise time runs between them.
        void Click(Vector2 place, float seconds)
        {
            var pixel = game.Launcher.View!.Camera.Camera.ToPixels(place);
            var (press, release) = (new PointerButtonEvent(PointerButton.Left, true, pixel), new PointerButtonEvent(PointerButton.Left, false, pixel));
            game.Tell(new PointerMoveEvent(pixel));
            if (seconds == 0)
            {
                game.Tell(press, release);
                return;
            }
            game.Tell(press);
            game.Run(seconds);
            game.Tell(release);
        }
    }

    [Journey("MonsterRun")]
    private static void The_camera_moves_away_while_the_hero_is_at_the_upper_wall(Driver game)
    {
        game.LogIn();
        game.StartTestRun(1, 2);
        game.ClearRoom();
        var camera = game.Launcher.View!.Camera;
        // Popping monsters can start a zoom, which must be over before the magnification is
        // measured.
        game.Until(() => !camera.IsZooming);
        game.Run(1);
        game.Hero.Position = new(2.5f, 8.5f);
        game.Run(0.2f);
        // After 0.2 seconds the value lies between its two ends, which shows that the camera
        // glides and doesn't jump. Half a second later it is below 0.81.
        game.Check(camera.Magnification is > 0.82f and < 0.98f, "it moves slowly");
        game.Run(0.5f);
        game.Check(camera.Magnification < 0.81f);
        game.Shot("at the upper wall");
        game.Hero.Position = new(2.5f, 4.5f);
        game.Run(0.5f);
        game.Check(camera.Magnification > 0.99f);
    }

    [Journey("MonsterRun")]
    private static void Left_handed_players_have_the_buttons_on_the_left(Driver game)
    {
        game.LogIn();
        // Set before the run starts, so the buttons are already on the left when the room appears.
        DevicePreferences.Instance.InterfaceHandedType = DevicePreferences.EHandedType.kLeftHanded;
        game.StartTestRun(1, 4);
        game.Hero.TakeItem(EGameItemType.kTurret);
        game.Run(0.5f);
        game.Shot("buttons on the left");
        foreach (var button in (string[])["Skill", "Item0", "Item1"])
            game.Check(game.Find(button).Object.Transform.WorldPosition.X < 0, button);
    }

    [Journey("MonsterRun")]
    private static void Meets_angel_boss_and_devil(Driver game)
    {
        game.LogIn();
        game.StartTestRun(1, 5);
        game.ClearRoom();
        game.Meet(MMO_ANGEL, kMMIngame_Angel);
        game.Run(1);
        game.Click("Offer1/Button");
        // Also deals with visitors who are left, then waits for the next room, so the boss below
        // is read from that new room.
        game.TakeStairs();
        game.Hero.AddAbnormality(new(EAbnormalityType.kInvincible, 20));
        var boss = game.Room.BossMonster!;
        game.Until(() => boss.HP < boss.MaxHP);
        game.See($"{boss.HP}/{boss.MaxHP}");
        game.Shot("boss");
        // The boss is put 3.5 below the upper edge: in a room 11 high, at 7.5.
        boss.Position = boss.Position with { Y = game.Room.Board.Height - 3.5f };
        game.Run(0.6f);
        game.Check(game.Launcher.View!.Camera.Magnification < 0.9f, "the whole room, so that the boss isn't behind its health bar");
        game.Shot("boss at the top");
        // The hero is moved behind the boss for one check and is put back here afterwards.
        var place = game.Hero.Position;
        (game.Hero.Position, boss.Position) = (new(5, 5), new(5.3f, 4.5f));
        game.Run(0.3f);
        game.Check(game.Launcher.View!.Find(boss)!.Mesh.Alpha < 0.6f, "the hero behind the boss is visible");
        game.Shot("boss in front");
        game.Hero.Position = place;
        // Leaves 20 health: at 500, the damage is 480. The next hit reads the health again and
        // takes the rest.
        boss.ApplyDamage(new(boss.HP - 20, EDamageType.kNormal));
        game.Shot("boss nearly beaten");
        boss.ApplyDamage(new(boss.HP, EDamageType.kNormal));
        game.Run(1);
        game.See("MM_INGAME:MSG_HOW_POP");
        game.Shot("boss trapped");
        // A boss without health is only trapped; it dies when the hero touches it.
        game.WalkTo(boss.Position, () => boss.IsDead);
        game.Run(0.6f);
        game.Check(game.Host.Clock.Scale < 1 && game.Launcher.View!.Camera.IsZooming);
        game.Shot("boss popped");
        game.ClearRoom();
        game.Equal(1, game.Host.Clock.Scale);
        game.Meet(MMO_DEVIL, kMMIngame_Devil);
        // Read before the deal, which costs a fifth of it: 600 becomes 600 - 120 = 480.
        var maxHP = game.Hero.MaxHP;
        game.Run(0.6f);
        game.Shot("devil");
        game.Key(Key.Right);
        game.Key(Key.Return);
        game.See($"/{maxHP - maxHP / 5}");
    }

    [Journey("MonsterRun")]
    private static void A_panel_shows_the_monster_behind_it(Driver game)
    {
        game.LogIn();
        game.StartTestRun(1, 3);
        game.Hero.AddAbnormality(new(EAbnormalityType.kInvincible, 20));
        game.Until(() => game.Room.Monsters.Count > 0);
        var room = game.Room.Board;
        game.Hero.Position = new Vector2(9.5f, 1);
        game.Run(1);
        var panel = game.Find("HpSlider").Object.Parent!;
        game.Check(panel.GetOrAdd<Fade>().Alpha > 0.9f);
        // The monster is put back at each test of the condition, because it would otherwise walk
        // away before the panel has faded.
        game.Until(() =>
        {
            game.Room.Monsters[0].Position = new Vector2(2.5f, room.Height - 0.6f);
            return panel.GetOrAdd<Fade>().Alpha < 0.6f;
        }, atMost: 2);
        game.Shot("monster behind the panel");
    }

    [Journey("MonsterRun")]
    private static void Falls_revives_and_falls_again(Driver game)
    {
        game.LogIn();
        game.StartTestRun(1, 3);
        // The hero falls while running. Neither the arrow key that is still held nor a fast Enter may answer the question.
        game.Tell(new KeyEvent(Key.Right, true));
        game.Fall();
        game.See(kMMRevive_Popup);
        game.Tell(new KeyEvent(Key.Return, true), new KeyEvent(Key.Return, false));
        game.Run(1);
        // Without this release, the next press of the same key would not be a new one.
        game.Tell(new KeyEvent(Key.Right, false));
        game.Shot("fallen");
        game.Check(game.IsShown(kMMRevive_Popup));
        game.Key(Key.Right);
        game.Key(Key.Return);
        game.Run(0.3f);
        game.Check(game.Hero.IsAlive && game.Hero.HP == game.Hero.MaxHP);
        game.Shot("revived");
        // The second fall leads straight to the result, with no further offer to revive.
        game.Fall();
        game.See(kMMResult_Popup);
        game.See("MM_POPUP:WORD_NEW_RECORD");
        game.Equal("1", game.Find("StageLevelLabel").Text);
        game.Click("Okay");
        game.UntilStage(StageEnum.kLobby);
        game.Check(!game.Host.Clock.IsPaused && DataManager.MMUser.ServerData.MMExp == 0);
    }

    [Journey("MonsterRun")]
    private static void Pauses_and_leaves(Driver game)
    {
        game.LogIn();
        // The window loses the focus while the room is still covered.
        game.Tell(new FocusEvent(false));
        game.StartTestRun(2, 2);
        game.See(kMMPause_Popup);
        // The focus alone must not resume the run: the tick stays the same until BackToGame is
        // clicked.
        game.Tell(new FocusEvent(true));
        var tick = game.Room.Tick;
        game.Run(0.5f);
        game.Equal(tick, game.Room.Tick);
        game.Click("BackToGame");
        game.Until(() => game.Room.Tick > tick);
        foreach (var addOn in MMAddOnTable.Get()!.Rows.Where(row => row.PlayerInspectable).Take(9))
            game.Hero.AddNewAddOn(addOn.ID);
        game.Key(Key.Escape);
        game.Shot("abilities");
        game.Click("SoundBgmOnOffToggle");
        game.Check(!SoundClipController.Instance.BgmEnabled);
        game.Click("QuitGame");
        game.UntilStage(StageEnum.kLobby);
        game.Check(!game.Host.Clock.IsPaused);
    }
}
