using Kiv.Client.Input;
using Kiv.Client.Plaza;
using Kiv.Client.Stages;
using Kiv.Common;
using Kiv.Engine.Input;
using Kiv.Protocol;
using Kiv.Tables.Menus;

namespace Kiv.Journeys.Plaza;

internal static class PlazaJourneys
{
    private static readonly StCellCoord GoCell = new(10, 8), CheckerCell = new(20, 9);

    private static PlazaView View => ((GameStagePlaza)GameStageContainer.Instance.CurrentStageComponent!).View!;

    [Journey("Plaza")]
    private static void Strolls_talks_and_plays_at_the_boards(Driver game)
    {
        game.LogIn();
        Enter(game);
        var ann = game.Server.AddPlayer("Ann");
        ann.Succeed<SCPlazaJoin>(new CSPlazaJoin());
        foreach (var x in (float[])[float.NaN, -1, 15.5f])
            game.Equal(ErrorCode.EC_PLAZA_INVALID_COORD,
                ann.Ask<SCPlazaAction>(new CSPlazaAction { action = new() { type = PlazaActionType.PAT_MOVE, pos_x = x, pos_y = 10.5f } }).result);
        game.Key(Key.Return);
        game.Run(0.5f);
        var standing = View.MyPlayer!.Position;
        game.Key(Key.Left);
        game.Equal(standing, View.MyPlayer.Position);
        game.Type("Nice day %21");
        game.Key(Key.Return);
        game.Click("ChatWindow/Close");
        game.Until(() => ann.Inbox.OfType<SCChatMessage>().Any());
        game.Click("People");
        game.Check(game.Row(7, "PlazaPlayerList").Shows("Ann"), "the newcomer is listed");
        game.Shot("people");
        game.Click("People");
        game.Key(Key.Left);
        game.Check(View.MyPlayer.Position.X < standing.X, "keys walk");

        WalkTo(game, GoCell);
        game.Click("Black");
        game.Find("Clear");
        WalkTo(game, new StCellCoord(13, 10));
        WalkTo(game, CheckerCell);
        game.Click("Black");
        game.Click("Flip");
        game.Until(static () => View.StoneAt(CheckerCell)!.Value == PlazaMap.White);
        game.Shot("checkers");
        game.Click("Exit");
        game.UntilStage(StageEnum.kLobby);
        game.Until(() => ann.Inbox.OfType<SCPlazaUpdate>().Any(static update => update.exits.Count == 1));
        game.Shot("lobby");
        game.Relaunch();
        Enter(game);
        game.Equal((PlazaMap.Black, PlazaMap.White), (View.StoneAt(GoCell)!.Value, View.StoneAt(CheckerCell)!.Value));
    }

    private static void Enter(Driver game)
    {
        game.Click("Lobby/Plaza");
        game.UntilStage(StageEnum.kPlaza);
        game.Until(static () => View.Players.Count == 7);
    }

    private static void WalkTo(Driver game, StCellCoord cell)
    {
        game.MovePointer(InputHelper.ToCanvas(View.Camera.ToPixels(PlazaView.ToWorld(cell.Center).ToVector2())));
        game.PressPointer();
        game.Release();
        game.Until(() => View.MyPlayer!.HasArrived || !View.Map.CanPass(View.MyPlayer.VisualGlobalPosition));
        game.Equal(cell, new StCellCoord(View.MyPlayer!.VisualGlobalPosition));
    }
}
