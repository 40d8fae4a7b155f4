/*
 * Walks the player through the plaza, with its chat, board games, invitations and connection
 * losses, while Ann and Ben act as bare protocol clients on the same server. Journeys log in, call
 * Enter and then read the state from View, which finds the current stage anew each time. WalkTo
 * and ClickCell turn cells into pointer clicks, so movement goes through the same input as a
 * player's. One journey does without a server and fills the plaza through TestPlazaLauncher.
 */
using System.Numerics;
using Kiv.Client.Match;
using Kiv.Client.Models;
using Kiv.Client.Plaza;
using Kiv.Client.Stages;
using Kiv.Client.Widgets;
using Kiv.Common;
using Kiv.Engine.Input;
using Kiv.Engine.Ui;
using Kiv.Protocol;
using Kiv.Server;
using Kiv.Tables.Menus;

namespace Kiv.Journeys.Plaza;

internal static class PlazaJourneys
{
    /// <summary>
    /// Enclosed is the cell just left of ReversiCell, so a stone on (25, 9) can turn the one on
    /// (24, 9).
    /// </summary>
    private static readonly StCellCoord GoCell = new(10, 8), ReversiCell = new(25, 9), Enclosed = new(24, 9);

    /// <summary>
    /// Throws unless the plaza is the current stage. Since it isn't cached, it also works after a
    /// relaunch.
    /// </summary>
    private static PlazaView View => ((GameStagePlaza)GameStageContainer.Instance.CurrentStageComponent!).View!;

    [Journey("Plaza")]
    private static void Strolls_talks_and_plays_at_the_boards(Driver game)
    {
        game.LogIn(static account => account.AtLevel(11));
        Enter(game);
        var ann = game.Server.AddPlayer("Ann");
        ann.Succeed<SCPlazaJoin>(new CSPlazaJoin());
        // NaN needs a case of its own, because every ordered comparison with it is false and a
        // plain range check can let it through.
        foreach (var x in (float[])[float.NaN, -1, 15.5f])
            game.Equal(ErrorCode.EC_PLAZA_INVALID_COORD,
                ann.Ask<SCPlazaAction>(new CSPlazaAction { action = new() { type = PlazaActionType.PAT_MOVE, pos_x = x, pos_y = 10.5f } }).result);
        game.Key(Key.Return);
        game.Run(0.5f);
        // Remembered to show that Left moves nobody while the chat, and later the profile, has the
        // keys.
        var standing = View.MyPlayer!.Position;
        game.Key(Key.Left);
        game.Equal(standing, View.MyPlayer.Position);
        game.Type("Nice day %21");
        game.Key(Key.Return);
        ann.Send(new CSChatMessage { chat_type = ChatType.CT_PLAZA, chat_msg = new() { msg = "Good morning!" } });
        game.Until(() => game.Find("Lines").Shows("Good morning!"));
        game.Shot("window");
        game.Click("ChatWindow/Close");
        game.Until(() => game.Find("ChatLog").Shows("PLAZA:WORD_PLAZA"), what: "the tag of the plaza's lines");
        game.Until(() => ann.Inbox.OfType<SCChatMessage>().Any());
        game.Click("People");
        game.Shot("people");
        // Rows count from 0. Enter waits for 7 people, so Ann, who joins after them, is the eighth
        // and stands in row 7.
        game.Check(game.Row(7, "PlazaPlayerList").Shows("Ann"), "visitors are listed in the order of their arrival");
        game.Row(7, "PlazaPlayerList").Click("Profile");
        game.Click("UserInfoMiniPopup/Profile");
        game.Run(1);
        game.Key(Key.Left);
        game.Equal(standing, View.MyPlayer.Position);
        game.Shot("profile");
        // Several windows lie on each other and Escape closes them one by one. The loop stops as
        // soon as the list is gone, so a further Escape can't leave the plaza.
        while (game.IsShown("PlazaPlayerList"))
        {
            game.Key(Key.Escape);
            game.Run(0.5f);
        }
        game.Check(GameStageContainer.Instance.CurrentStage == StageEnum.kPlaza, "Escape closes the list before it leaves");
        game.Key(Key.Left);
        game.Check(View.MyPlayer.Position.X < standing.X, "keys walk");

        WalkTo(game, GoCell);
        game.Run(0.5f);
        // The player already stands on the cell, so this click places a stone instead of starting
        // a walk.
        ClickCell(game, GoCell);
        game.Find("Clear");
        game.Until(static () => View.Boards[PlazaMap.GoID].Count(PlazaMap.White) == 1, atMost: 15, what: "an answer to the stone");
        game.Shot("go");
        WalkTo(game, new StCellCoord(13, 10));
        // If two people are at a board, they play against each other.
        ann.Send(new CSPlazaAction { action = new() { type = PlazaActionType.PAT_MOVE, pos_x = 21.5f, pos_y = 7.5f } });
        WalkTo(game, new StCellCoord(20, 9));
        game.Check(!game.Find("BlackButton").Object.Get<Selectable>()!.Interactable, "a stone that closes nothing in is refused");
        WalkTo(game, ReversiCell);
        game.Shot("reversi");
        game.Key(Key.Space);
        // The stone on ReversiCell closes in its neighbour, which turns black. Flip then turns the
        // stone where the player stands to white.
        game.Until(static () => View.StoneAt(Enclosed)!.Value == PlazaMap.Black);
        game.Click("Flip");
        game.Until(static () => View.StoneAt(ReversiCell)!.Value == PlazaMap.White);
        WalkTo(game, new StCellCoord(26, 7));
        game.Shot("flipped");
        ann.Succeed<SCPairingInvite>(new CSPairingInvite { invitee_id = DataManager.User.ServerData.LoginID });
        game.See("Ann invites you to a party.");
        // Ann's invitation is dismissed by hand, whereas Ben's is left alone until the note says
        // that it waits in the lobby.
        game.Key(Key.Escape);
        game.Run(0.5f);
        game.Server.AddPlayer("Ben").Succeed<SCPairingInvite>(new CSPairingInvite { invitee_id = DataManager.User.ServerData.LoginID });
        game.See("Ben invites you to a party.");
        game.See("INVITATION:MSG_WAITS_IN_LOBBY", atMost: 6);
        game.Click("Exit");
        game.UntilStage(StageEnum.kLobby);
        game.Until(() => ann.Inbox.OfType<SCPlazaUpdate>().Any(static update => update.exits.Count == 1));
        game.Shot("lobby");
        game.Relaunch();
        Enter(game);
        // The client is new after the relaunch, so both stones must have come back from the
        // server.
        game.Equal((PlazaMap.Black, PlazaMap.White), (View.StoneAt(GoCell)!.Value, View.StoneAt(ReversiCell)!.Value));
    }

    [Journey("Plaza")]
    private static void Sees_emotions_and_steers_by_the_stick_until_the_connection_breaks(Driver game)
    {
        game.Hands = Hands.Mouse;
        game.LogIn(static account => account.AtLevel(11));
        Enter(game);
        var ann = game.Server.AddPlayer("Ann");
        ann.Succeed<SCPlazaJoin>(new CSPlazaJoin());
        ann.Send(new CSPlazaAction { action = new() { type = PlazaActionType.PAT_MOVE, pos_x = 21.5f, pos_y = 7.5f } });
        game.Run(2);
        // The line is long so that its last words show whether the speech bubble cuts anything
        // off.
        Say("Who wants to play a round of checkers with me? I have been practising all day, right to the end %23");
        game.Click("Macros");
        game.Row(1, "Emotions").Click();
        game.See("WARDROBE:EMOJI_LAUGH");
        game.Run(0.5f);
        game.Check(game.Find("SpeechCanvas").Shows("right to the end"), "the bubble holds the whole line");
        game.Shot("talk");
        Say("»emoji«1:1");
        game.See("CHATTING:MACRO_HELLO");
        game.Check(!game.Find("SpeechCanvas").Shows("right to the end"), "her emotion takes the place of her line");

        // The touch starts in a corner, at shares of the view's size: in a view of 1000 by 500 at
        // (120, 150). The finger then moves 80 to the right, and the player must follow.
        var (from, stick) = (View.MyPlayer!.Position, new Vector2(0.12f * game.Host.Screen.View.Width, 0.3f * game.Host.Screen.View.Height));
        game.Tell(new TouchEvent(1, TouchPhase.Began, stick));
        game.Tell(new TouchEvent(1, TouchPhase.Moved, stick + new Vector2(80, 0)));
        game.Run(0.3f);
        game.Shot("stick");
        game.Tell(new TouchEvent(1, TouchPhase.Ended, stick));
        game.Check(View.MyPlayer.Position.X > from.X, "the stick leads away from the finger's corner");

        SharedOkMessageBox.Instance.Add("A box");
        game.See("A box");
        from = View.MyPlayer.Position;
        game.Key(Key.Left);
        // Return has to close the box without also opening the chat, and Left must not move the
        // player.
        game.Key(Key.Return);
        game.Run(0.5f);
        game.Check(View.MyPlayer.Position == from && !game.IsShown("A box") && !game.IsShown("ChatText"), "the keys belong to what lies over the plaza");

        Say("A line goes away.");
        game.Run(0.5f);
        game.Check(game.Find("SpeechCanvas").Shows("A line goes away."));
        game.Run(5);
        game.Check(!game.Find("SpeechCanvas").Shows("A line goes away."), "a line doesn't stay for ever");

        // Takes effect on Ann's next line. Half a second was enough for her line to appear above,
        // so its absence after the same time means that it is hidden.
        DataManager.Preferences.ServerData.ChatUserBlacklist.Value[ann.OpenId] = new();
        Say("Boo!");
        game.Run(0.5f);
        game.Check(!game.Find("SpeechCanvas").Shows("Boo!"), "messages of blocked players are hidden here too");
        // Ann goes without taking leave, so she disappears only when the server notices, which may
        // take up to 13 seconds.
        ann.Dispose();
        game.Until(() => !View.Players.ContainsKey(ann.OpenId), atMost: 13);
        game.Server.Network.IsDown = true;
        // The network is down long enough for the client to give the plaza up. It must then be
        // able to enter again.
        game.Run(12);
        game.Server.Network.IsDown = false;
        game.UntilStage(StageEnum.kLobby);
        Enter(game);
        game.Pad(PadButton.East);
        game.UntilStage(StageEnum.kLobby);

        void Say(string text) => ann.Send(new CSChatMessage { chat_type = ChatType.CT_PLAZA, chat_msg = new() { msg = text } });
    }

    [Journey("Plaza")]
    private static void Watches_a_crowd_without_a_server(Driver game)
    {
        game.Prepare();
        var launcher = new TestPlazaLauncher(game.Host) { Players = { new(1, HeadTop: "crown", HeadFront: "wings") }, RandomCharacterCount = 11 };
        launcher.Start();
        game.Click("AddCharacter");
        // One given player, 11 random ones and the one just added make 13.
        game.See("Characters: 13");
        game.Click("DisableShimmer");
        game.Check(!game.IsShown("DisableShimmer") && game.IsShown("EnableShimmer"));
        game.Equal(120002, launcher.View!.MyPlayer!.Profile.parts.Single());
        // Skips the player's own entry, whose single part is checked above.
        game.Check(launcher.View.Players.Values.Skip(1).All(static player => player.Profile.parts.Count >= 3), "the crowd is dressed from the shop");
        game.Run(3);
        game.Shot("crowd");
    }

    [Journey("Plaza")]
    private static void Reads_in_the_plaza_what_a_partner_writes_but_cannot_answer(Driver game)
    {
        game.LogIn(static account => account.AtLevel(11));
        var ann = game.Server.AddPlayer("Ann");
        // The party is formed in the lobby before entering. Ann stays outside the plaza, so her
        // line can come only through the party chat.
        ann.Succeed<SCPairingInvite>(new CSPairingInvite { invitee_id = DataManager.User.ServerData.LoginID });
        game.See("Ann invites you to a party.");
        game.Click("InvitePartyPopup/Accept");
        game.Until(() => game.Find("Lobby/Partner").Shows("Ann"));
        Enter(game);
        ann.Send(new CSChatMessage { chat_type = ChatType.CT_PARTY, chat_msg = new() { msg = "Where are you?" } });
        game.See("Where are you?");
        game.Click("ChatLog");
        game.Click("TeamTab");
        game.See("CHATTING:MSG_PARTY_IN_PLAZA");
        game.Shot("party chat in the plaza");
    }

    private static void Enter(Driver game)
    {
        game.Click("Lobby/Plaza");
        game.UntilStage(StageEnum.kPlaza);
        // Waits for the boards as well as the people, since callers may read stones right after
        // this.
        game.Until(static () => View.Players.Count == 7 && View.Boards.Count > 0);
    }

    /// <summary>
    /// The cell's centre goes through world, camera and canvas coordinates. The camera is asked at
    /// each click, because it may have moved since the last one.
    /// </summary>
    private static void ClickCell(Driver game, StCellCoord cell)
    {
        game.MovePointer(InputHelper.ToCanvas(View.Camera.ToPixels(PlazaView.ToWorld(cell.Center).ToVector2())));
        game.PressPointer();
        game.Release();
    }

    private static void WalkTo(Driver game, StCellCoord cell)
    {
        ClickCell(game, cell);
        // Besides an arrival, a stop on a spot that can't be passed ends the wait. The check below
        // then tells whether the player really is in the wanted cell.
        game.Until(() => View.MyPlayer!.HasArrived || !View.Map.CanPass(View.MyPlayer.VisualGlobalPosition));
        game.Equal(cell, new StCellCoord(View.MyPlayer!.VisualGlobalPosition));
    }
}
