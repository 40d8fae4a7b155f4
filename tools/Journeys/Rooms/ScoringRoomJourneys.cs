/*
 * Plays through the rooms between the lobby and a match as a user would, with a client and a
 * server that the same code can reach. A journey logs an account in through the Driver, enters a
 * room and presses widgets by name. It then waits, within a time limit, until the room's slots,
 * the account data or the server show the effect. Waiting matters because a choice reaches MyRoom
 * only some time after the click. Journeys that visit several rooms in one login must be back in
 * the lobby before each new entry, which FallThrough does for two of them.
 */
using Kiv.Client.Figures;
using Kiv.Client.Match;
using Kiv.Client.Models;
using Kiv.Client.Net;
using Kiv.Client.Rooms;
using Kiv.Client.Stages;
using Kiv.Client.Ui;
using Kiv.Engine.Input;
using Kiv.Engine.Ui;
using Kiv.Journeys.Lobby;
using Kiv.Journeys.Online;
using Kiv.Journeys.Widgets;
using Kiv.Protocol;
using Kiv.Server;
using Kiv.Tables.Items;
using static Kiv.Journeys.Rooms.Visit;

namespace Kiv.Journeys.Rooms;

internal static class ScoringRoomJourneys
{
    /// <summary>
    /// Times the way from the Play button to an activated match, once with Ready pressed (under 16
    /// s) and once without (under 24 s). The wait allows 40 s, more than either limit, so a slow
    /// start fails at the check that reports the measured time.
    /// </summary>
    [Journey("Lobby")]
    private static void Nobody_waits_long_for_computer_players(Driver game)
    {
        game.EnterLobby();
        foreach (var (isReady, seconds) in new[] { (true, 16), (false, 24) })
        {
            // Taken before the click on Play, so the search for a match counts towards the limit
            // as well as the time in the room.
            var start = game.Host.Clock.UnscaledTime;
            game.Click("Lobby/Play");
            game.UntilStage(StageEnum.kScoringMatchingRoom);
            if (isReady)
                game.Click("Button_Ready");
            game.Until(static () => ServedMatch.Shown?.Presentation.IsActivated == true, atMost: 40);
            game.Check(game.Host.Clock.UnscaledTime - start < seconds, $"the match starts after {game.Host.Clock.UnscaledTime - start:0.0} s");
            // Both passes share one login, so the first has to end in the lobby, where the second
            // can find Lobby/Play again.
            game.Relaunch();
            KivGameServerManager.Instance.SendCSQuitMatch();
            ServedMatch.ReturnToLobby(game);
        }
    }


    [Journey("Lobby")]
    private static void Room_lets_them_choose_and_get_ready(Driver game)
    {
        game.LogInAsVeteran();
        game.EnterRoom(GameMode.GM_21_BOUNTY_4V4);
        game.Shot("room");
        game.Click("Character");
        game.ShotAtRest("characters");
        game.Row(0, "Characters").Click("Figure");
        // Relies on the account entering with character 1: any other id means that the pick has
        // arrived in the slot.
        game.Until(() => MyRoom.MySlot!.Character.Id != 1, atMost: 2);
        game.Click("SuperSkill");
        // Keeps the skills from before either pick. The wait further down needs both SuperSkill
        // and Slot1 to differ from them, so one pick that arrives alone is not enough.
        var before = MyRoom.MySlot!.Skill;
        game.Row(1, "Skills").Click("Skill");
        game.Click("Skill1");
        game.ShotAtRest("skills");
        game.Row(2, "Skills").Click("Skill");
        game.Until(() => MyRoom.MySlot.Skill.SuperSkill != before.SuperSkill && MyRoom.MySlot.Skill.Slot1 != before.Slot1, atMost: 2);
        // The room slot and the account data hold the character separately; the pick has to reach
        // both.
        game.Equal(MyRoom.MySlot.Character.Id, DataManager.Characters.ServerData.CurrentCharacterID.Value);
        game.Click("Button_Ready");
        game.Run(1.6f);
        game.Check(!game.IsShown("ChatLog"), "the chat makes way for the countdown");
        // Tab is pressed while the countdown runs, and nothing may take the focus from it.
        game.Key(Key.Tab);
        game.Check(game.Focused == null, "no explanation opens in the last seconds");
        game.Shot("last seconds");
        game.UntilStage(StageEnum.kGamePlay, atMost: 5);
    }

    /// <summary>
    /// Follows character 13 through the places that keep their own idea of who is played: the
    /// lobby's mesh, the room slot and the player in the match core. A loss on the way shows up at
    /// the first place that disagrees.
    /// </summary>
    [Journey("Lobby")]
    private static void A_guest_star_plays_from_the_lobby_to_the_result(Driver game)
    {
        const int nova = 13;
        game.LogIn(account =>
        {
            // The account must own both the character and the crown, since the loadout and the
            // outfit below refer to them by id.
            account.AtLevel(20).WithTutorialsDone().WithCharacter(nova).With(Crown).Get<Loadout>().Character = nova;
            account.Get<Loadout>().Outfits[nova] = new Outfit { Worn = { [SlotType.ST_HAT] = Crown } };
        });
        game.Equal(nova, game.Host.Root.Find<JOVMeshCharacter>()!.ID);
        game.ShotAtRest("guest in the lobby");
        game.EnterRoom(GameMode.GM_21_BOUNTY_4V4);
        game.Equal(nova, MyRoom.MySlot!.Character.Id);
        game.ShotAtRest("guest in the room");
        game.Click("Button_Ready");
        game.UntilStage(StageEnum.kGamePlay);
        game.Run(5);
        game.Shot("guest in the versus screen");
        // The stage changes before the match is under way, so the player in the core is read only
        // after the presentation is activated.
        game.Until(static () => ServedMatch.Shown?.Presentation.IsActivated == true, atMost: 20);
        game.Run(1);
        game.Equal(nova, ServedMatch.Core.MyPlayer!.CharacterType);
        game.Shot("guest in the match");
        // The long limit covers a whole match, which is left to run to its end without input.
        game.UntilStage(StageEnum.kGameScoreResult, atMost: 240);
        game.Run(1.5f);
        game.Shot("guest in the result");
        ServedMatch.PassResult(game);
        game.UntilStage(StageEnum.kLobby);
    }

    [Journey("Lobby")]
    private static void Free_for_all_on_a_map_for_four_is_played_by_four(Driver game)
    {
        game.LogInAsVeteran();
        // Enters rooms until one has four seats. The loop has no condition of its own: it ends at
        // the break, or at the check when tries reaches 20, which is the 21st room without four
        // seats.
        for (var tries = 0; ; tries++)
        {
            game.EnterRoom(GameMode.GM_SCORING_INDIV);
            // Counts the seats in the server's room, so the choice does not depend on what the
            // client draws.
            if (game.WithAccount(account => Server.Room.Of(account)!.Seats.Count) == 4)
                break;
            game.Check(tries < 20);
            game.Relaunch();
        }
        game.Shot("room");
        game.Click("Button_Ready");
        game.UntilStage(StageEnum.kGamePlay);
        game.Run(9);
        game.Shot("match");
    }

    [Journey("Lobby")]
    private static void Room_and_match_mark_skills_that_the_mode_forbids(Driver game)
    {
        const int mine = 1027011, banana = 2014011, remote = 2005011;
        game.LogIn(static account =>
        {
            account.AtLevel(20).Rich().WithTutorialsDone();
            // Gives the account each item of the skill piece type at grade 1, so the three skills
            // equipped below are among those it holds.
            foreach (var piece in ItemTable.Get()!.Rows.Where(static item => item.Type1 == (int)EItemType1.kSkillPiece))
                account.Inventory.Edit(piece.ID).Grade = 1;
            (account.Get<Loadout>().SuperSkill, account.Get<Loadout>().Skills) = (mine, [banana, remote]);
        });
        ServedMatch.SkipGuides(game);
        game.EnterRoom(GameMode.GM_ZOREVURO_COOP);
        game.Shot("forbidden skills in the room");
        game.Click("SuperSkill");
        game.ShotAtRest("forbidden super skills");
        // Goes straight from the super skills to the basic ones without closing the window, and a
        // single Escape follows for both.
        game.Click("Skill1");
        game.ShotAtRest("forbidden basic skills");
        game.Key(Key.Escape);
        game.Click("Button_Ready");
        game.Until(static () => ServedMatch.Shown?.Presentation.IsActivated == true, atMost: 40);
        game.Run(1);
        game.Shot("forbidden skills in the match");
        // In the match, a forbidden skill has to be marked as banned and also must not be ready
        // for use.
        game.Check(ServedMatch.Shown!.Presentation.Pad!.PadController.Model.Skills.All(static skill => skill.Banned && !skill.Ready));
    }

    [Journey("Lobby")]
    private static void A_beginner_sees_the_same_skills_in_the_room_and_on_the_way_to_the_match(Driver game)
    {
        game.EnterLobby(level: 2);
        ServedMatch.SkipGuides(game);
        game.EnterRoom(GameMode.GM_SCORING_INDIV);
        // The account is at level 2, so the second skill is still locked and its button names the
        // level that opens it.
        game.Check(game.Find("Skill2").Text.Contains("4"), "the second skill opens at level 4");
        game.Shot("beginner in the room");
        game.Click("Button_Ready");
        game.Until(() => game.IsShown(UISlotType.kInGame_MatchingInfo_Front));
        game.Run(0.5f);
        game.Shot("beginner on the way");
        // The player's own place is read as the last in the list. Of its three skills only the
        // last may be locked, in line with the Skill2 button seen in the room.
        var me = KivUIs.Instance.GetProxyBySlotType<ProxyData_MatchingInfoUI>(UISlotType.kInGame_MatchingInfo_Front)!.CharacterPlaces[^1];
        game.Equal("False, False, True", string.Join(", ", me.Skills.Select(static skill => skill.Locked.Value)));
    }

    [Journey("Lobby")]
    private static void Room_shows_pets_cores_and_emoji(Driver game)
    {
        game.LogInAsVeteran();
        var (me, core) = (DataManager.User.ServerData.LoginID.Value, Tables.Economy.Growth.CoreTable.Get()!.Rows[0].ID);
        // Changes the account on the server. The client's pet data is then set by hand to the same
        // level 2, while the core page is fetched by a forced request; the room is entered after
        // all three.
        game.Server.Server.Run(call => call.Find(me)!.Inventory.Edit(Tables.Characters.PetTable.GetTableRow(1)!.PieceId).Grade = 2);
        DataManager.Pet.CustomData.PetById.Value[1] = new PbPet { level = 2 };
        game.Server.Server.Run(call => call.Find(me)!.Get<CoreLab>().Pages[1][1] = core);
        Client.Net.KivGameServerManager.Instance.SendRequestShowCoreLab(forceUpdate: true);
        game.EnterRoom(GameMode.GM_21_BOUNTY_4V4);
        // Hover needs a mouse, so the kind of input is set before the pet row is used.
        game.Hands = Hands.Mouse;
        game.Click("Pet");
        game.ShotAtRest("pets");
        game.Row(0, "Pets").Hover("Pet");
        game.See("PET:SKILL_NAME_TREASURE_NOSE");
        game.Row(0, "Pets").Click("Pet");
        game.See("PET:MSG_NOT_ENOUGH_FOOD_WARNING_ABILITY");
        // The warning about food does not block the choice: the pet still has to arrive in the
        // slot.
        game.Until(() => MyRoom.MySlot!.Character.PetID == 1, atMost: 1);
        game.Click("Cores");
        game.Click("CorePages/PagekPage1");
        game.See("10%");
        game.ShotAtRest("cores");
        game.Key(Key.Escape);
        var room = (GameStageBaseMatching)GameStageContainer.GetScene(StageEnum.kScoringMatchingRoom)!;
        room.ShowChatBubble(me, "", isTeamChat: false, new ChatActing(JOVMeshCharacter.EState.kReadyStart, "emo_hello_tiko", 2, WithBubble: true));
        game.See("Ha ha ha!");
        game.Shot("emoji");
        // The acting names the clip emo_laugh, but the check expects emo_laugh_tiko, so the hero's
        // own suffix has to be added on the way to the sound player.
        room.ShowChatBubble(me, "haha", isTeamChat: false, new ChatActing(JOVMeshCharacter.EState.kHappy, "emo_laugh", 2, WithBubble: false));
        game.Check(Client.Util.SoundClipController.Instance.IsPlaying("emo_laugh_tiko"), "the hero laughs in a voice of its own");
    }

    [Journey("Lobby")]
    private static void Room_shows_a_heart_between_partners_until_one_leaves(Driver game)
    {
        const int ring = 10020001;
        game.LogInAsVeteran();
        var me = DataManager.User.ServerData.LoginID.Value;
        // Ann's account is joined to the player's through the same server call, so the player must
        // be logged in before she is added.
        var ann = game.Server.AddPlayer("Ann", account => Partners.Join(account, account.Call.Find(me)!, ring));
        // Raises the found match directly instead of searching, which puts exactly these two
        // accounts into it.
        game.Server.Server.Run(call => call.Raise(new MatchFound((int)GameMode.GM_21_BOUNTY_4V4, [new(me, 0), new(ann.OpenId, 0)], 0)));
        game.UntilStage(StageEnum.kScoringMatchingRoom);
        game.Until(HasHeart, atMost: 2);
        // The level is padded to two digits, so level 3 would give partner_level_03. The sound is
        // checked as soon as the heart shows, while it can still be playing.
        var sound = $"partner_level_{MyRoom.PartnerInfo![0].partner_level:D2}";
        game.Check(Client.Util.SoundClipController.Instance.IsPlaying(sound), sound);
        game.Run(1.2f);
        game.Shot("partners");
        ann.Send(new CSQuitMatch());
        game.Until(() => !game.IsShown("Ann") && !HasHeart(), atMost: 2);

        // Looks through the character slots on screen for any pair mark that is active. It serves
        // both waits, once for the heart to appear and once for it to go.
        bool HasHeart() => game.ShownSlots.Select(static slot => slot.RuntimeProxy).OfType<ProxyData_MatchingRoom_Scoring_CharacterSlot>()
            .Any(static places => places.Pairs.Any(static pair => pair.ActiveSelf));
    }

    [Journey("Lobby")]
    private static void Room_is_played_with_keys_or_a_pad(Driver game)
    {
        game.LogInAsVeteran();
        var other = game.Server.AddPlayer("Ann");
        game.EnterRoom(GameMode.GM_21_BOUNTY_4V4, others: other);
        game.Key(Key.Return);
        // Return works as a switch: the first press makes the player ready and the second takes it
        // back. Each state is awaited so that the presses are not taken as one.
        game.Until(() => MyRoom.MySlot!.State.Ready, atMost: 1);
        game.Run(0.3f);
        game.Key(Key.Return);
        game.Until(() => !MyRoom.MySlot!.State.Ready, atMost: 1);
        // Steps left until the Character button is selected, at most 8 times. With nothing
        // selected the name is null, which also differs, so the stepping goes on.
        for (var i = 0; i < 8 && EventSystem.Current?.Selected?.Name != "Character"; i++)
            game.Pad(PadButton.Left);
        game.Pad(PadButton.South);
        game.Find("CharacterList");
        game.Run(0.3f);
        game.Pad(PadButton.East);
        game.Run(0.3f);
        game.Check(!game.IsShown("CharacterList"));
        // South opens the list again without any steps in between, so closing it must have
        // returned the selection to the Character button. The next South picks the figure that is
        // selected in the list.
        game.Pad(PadButton.South);
        game.Run(0.3f);
        game.Pad(PadButton.South);
        game.Until(() => MyRoom.MySlot!.Character.Id != 1, atMost: 2);
    }

    [Journey("Lobby")]
    private static void Room_fits_every_size_of_match(Driver game)
    {
        game.Hands = Hands.Mouse;
        // Must be set before a room is entered; of the modes below, only 309 is expected to open a
        // guide.
        game.ShowsModeGuides = true;
        game.LogInAsVeteran();
        foreach (var mode in new[] { 102, 2001, 2002, 309, 2203, 2101, 2102 })
        {
            game.EnterRoom((GameMode)mode);
            game.Equal(mode == 309, game.IsShown(UISlotType.kGameMode_GuidePopup));
            if (mode == 309)
            {
                game.Shot("guide");
                // The guide is closed first so that it does not cover the room in the pictures
                // that follow.
                game.Click("OkButton");
            }
            game.Shot($"mode {mode}");
            foreach (var player in MyRoom.Slots.Where(slot => !slot.IsEmptySlot()))
                game.See(player.Name);
            var room = (GameStageBaseMatching)GameStageContainer.GetScene(StageEnum.kScoringMatchingRoom)!;
            // Lets each occupied slot say a long line at the same moment, the hardest case for
            // bubbles that must fit beside one another.
            foreach (var player in MyRoom.Slots.Where(slot => !slot.IsEmptySlot()))
                room.ShowChatBubble(player.OpenId, "Good luck! I have been practising all day, right to the end", isTeamChat: false);
            game.Run(0.3f);
            game.Shot($"talk in mode {mode}");
            game.Click("Write");
            game.Run(0.3f);
            game.Shot($"writing in mode {mode}");
            game.Click("Emoji");
            game.Run(0.3f);
            game.Shot($"emoji in mode {mode}");
            // Emoji and Macros open and close with the same button, and Escape ends the writing in
            // between, so each picture shows one panel.
            game.Click("Emoji");
            game.Key(Key.Escape);
            game.Click("Macros");
            game.Run(0.3f);
            game.Shot($"phrases in mode {mode}");
            game.Click("Macros");
            FallThrough(game);
        }
    }

    [Journey("Lobby")]
    private static void Room_outlasts_a_lost_connection_and_a_leaver(Driver game)
    {
        game.LogInAsVeteran();
        var other = game.Server.AddPlayer("Ann");
        game.EnterRoom(GameMode.GM_21_BOUNTY_4V4, others: other);
        const string Line = "Good luck! I have been practising all day, right to the end";
        other.Send(new CSChatMessage { chat_type = ChatType.CT_GAMEROOM, chat_msg = new() { msg = Line } });
        // Looks for the tail of the line, which is missing if the bubble cuts long text short.
        game.See("right to the end");
        game.Run(0.4f);
        game.Shot("talk");
        game.Key(Key.Escape);
        game.Check(!Client.Util.SoundClipController.Instance.IsPlaying("btn_negative"), "the back key does nothing here");
        game.Check(!game.IsShown("TopUserInfo/Back"), "the way leads only into the match");
        other.Send(new CSQuitMatch());
        // The count has to be 8 after Ann has gone, so her seat may not stay empty.
        game.Until(() => !game.IsShown("Ann") && MyRoom.PlayerCount == 8, atMost: 2);
        // After the cut, the Ready click still has to lead into the match, which it can do only if
        // the client has found its way back to the server.
        game.Server.Network.Cut();
        game.Run(4);
        game.Click("Button_Ready");
        game.UntilStage(StageEnum.kGamePlay, atMost: 10);
    }

    [Journey("Lobby")]
    private static void Room_shows_the_first_player_that_others_are_on_their_way(Driver game)
    {
        game.LogInAsVeteran();
        var late = game.Server.AddPlayer("Ann");
        // Ann's connection is closed, and the wait lasts until the server no longer knows her as a
        // client. Only then is she given a seat, which leaves the room waiting for someone absent.
        late.Dispose();
        game.Until(() => game.Server.Server.FindClient(late.OpenId) == null, atMost: 60);
        game.EnterRoom(GameMode.GM_21_BOUNTY_4V4, others: late);
        game.See("ROOM:MSG_WAITING");
        game.Click("Button_Ready");
        game.Until(static () => MyRoom.MySlot!.State.Ready, atMost: 2);
        game.Run(0.5f);
        // Being ready oneself must not remove the message while Ann is still missing.
        game.Check(game.IsShown("ROOM:MSG_WAITING"));
        game.Shot("waiting for players");
    }

    [Journey("Lobby")]
    private static void Rooms_that_no_search_leads_to(Driver game)
    {
        game.LogInAsVeteran();
        // Names the stage for each mode. Mode 102 is also visited in
        // Room_fits_every_size_of_match, where no stage is given; here it has to open in
        // kMatchingRoom.
        foreach (var (mode, stage) in new[] { (104, StageEnum.kMatchingRoom), (102, StageEnum.kMatchingRoom), (601, StageEnum.kSurvivalMatchingRoom) })
        {
            game.EnterRoom((GameMode)mode, stage);
            game.See("ROOM:WORD_READY");
            game.Shot($"{stage} {mode}");
            FallThrough(game);
        }
    }

    [Journey("Lobby")]
    private static void Room_can_list_its_survivors(Driver game)
    {
        game.LogInAsVeteran();
        game.EnterRoom(GameMode.GM_21_TEAM_SURVIVAL);
        // Puts the room's usual view away so that the list, opened by hand in the showcase, has
        // the screen to itself. The component is initialised before it is given the room.
        UISlotType.kMatchingRoom_Scoring_Main.inactivate();
        var list = new SurvivalPlayerComponent(Showcase.Open<ProxyData_SurvivalPlayers>("UI/Rooms/survivors"));
        list.Init();
        list.OnRefresh(MyRoom);
        game.ShotAtRest("survivors");
        game.Check(game.Find("Survivors").Shows("Team H"));
        // Single throws unless exactly one other slot shares the player's team, so this also holds
        // the mode to teams of two.
        game.Find($"Figure1/{MyRoom.Slots.Single(slot => slot.Team == MyRoom.MySlot!.Team && slot != MyRoom.MySlot).Name}");
    }

    [Journey("Lobby")]
    private static void Room_menu_changes_the_account_outside_a_room(Driver game)
    {
        game.LogInAsVeteran();
        UISlotType.kLobby_Main.inactivate();
        var view = Showcase.Open<ProxyData_MatchingRoom_Custom_QuickMenu>("UI/Rooms/menu");
        view.EnableRoot.Value = true;
        // The menu gets null in place of a room, so its picks have to go to the account itself.
        var menu = new TreasureIslandQuickSlotsComponent(view, null);
        menu.Init();
        var before = DataManager.Inventory.CustomData.AccountEquippedSkill.Value.BasicSkill1;
        game.Equal($"{DataManager.Inventory.GetSkillCount(before)}", view.CountSkill1.Value);
        game.Click("Character");
        game.Row(0, "Characters").Click("Figure");
        game.Until(() => view.SelectedCharacterGrade.Value == "3", atMost: 2);
        game.Click("Skill1");
        game.Row(2, "Skills").Click("Skill");
        game.Until(() => DataManager.Inventory.CustomData.AccountEquippedSkill.Value.BasicSkill1 != before, atMost: 2);
        // The menu is taken down before the relaunch. The character is then read from freshly
        // loaded data, which shows that the pick was kept outside the client.
        menu.OnDestory();
        game.Relaunch();
        game.Equal(5, DataManager.Characters.ServerData.CurrentCharacterID.Value);
    }

    [Journey("Lobby")]
    private static void Room_of_the_tutorial_follows_its_script(Driver game)
    {
        game.LogIn();
        UISceneManager.MoveNext(StageEnum.kGuideMatchingRoom);
        game.UntilStage(StageEnum.kGuideMatchingRoom);
        var room = (GameStageGuideMatchingRoom)GameStageContainer.GetScene(StageEnum.kGuideMatchingRoom)!;
        // Fills the room by hand, as no match stands behind it. Teams come from whole division:
        // indexes 0 to 3 give team 0 and 4 to 7 give team 1. Slot 0 stands for the player and gets
        // the quick slot, while the others are set ready.
        for (var index = 0; index < GameStageGuideMatchingRoom.PLAYER_COUNT; index++)
        {
            var player = new PlayerSlotData { Nickname = $"Pupil {index}", PlatformId = $"{index}", Team = index / 4, UserLevel = 1 };
            player.Character.Id = index + 1;
            player.Skill = new() { SuperSkill = 1101011, SuperSkillLevel = 1, Slot1 = 2001011, Slot2 = 2002011 };
            room.SetPlayer(player, index, JOVMeshCharacter.EState.kStand);
            if (index == 0)
                room.SetQuickSlot(player);
            else
                room.SetReady(index);
        }
        room.ShowChangeCharacterWindow();
        game.ShotAtRest("tutorial room");
        room.HideChangeCharacterWindow();
        // The countdown runs as a routine of the room, so the journey can go on and watch it pass
        // from 5 to the start word.
        room.StartRoutine(room.ShowStartGame());
        game.See("5");
        game.See("ROOM:WORD_GO", atMost: 6);
        game.Run(0.3f);
        game.Shot("start");
        UISceneManager.Rewind(StageEnum.kLobby);
        game.UntilStage(StageEnum.kLobby);
        game.Check(EventSystem.Current!.UsesKeys, "the keys work again after the countdown");
    }

    /// <summary>
    /// Leaves a room through the cancel message and ends in the lobby, ready for the next
    /// EnterRoom. The last check comes after Confirm, because a second box would still be showing
    /// then.
    /// </summary>
    private static void FallThrough(Driver game)
    {
        Client.Net.KivGameServerManager.Instance.SendCSQuitMatch();
        game.See("EC_MATCH_CANCEL_UNSTABLE_PLAYER");
        game.Click("Confirm");
        game.UntilStage(StageEnum.kLobby);
        game.Check(!game.IsShown("EC_MATCH_CANCEL_UNSTABLE_PLAYER"), "one box only");
    }
}
