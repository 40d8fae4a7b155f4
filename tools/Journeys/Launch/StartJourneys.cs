using Kiv.Client.Lobby;
using Kiv.Client.Models;
using Kiv.Client.Stages;
using Kiv.Client.Ui.Framework.Root;

namespace Kiv.Journeys.Launch;

internal static class StartJourneys
{
    [Journey("Launch")]
    private static void A_new_player_chooses_a_name_and_is_known_at_the_next_start(Driver game)
    {
        game.Server.AddPlayer("Taken");
        game.Launch();
        game.See(UISlotType.kLogin_SignUp);
        foreach (var (name, refusal) in new[] { ("", "COMMON:MSG_INFO_MISSING"), ("a b!", "EC_INVALID_TEXT_FILTER"),
            ("Taken", "EC_USER_NICKNAME_DUPLICATION") })
        {
            game.Type("SignUp/InputName", name);
            game.Click("OnSignup");
            game.See(refusal);
            game.Click("Confirm");
        }
        game.Type("SignUp/InputName", "Marina");
        game.Click("Female");
        game.Shot("name");
        game.Click("OnSignup");
        game.UntilStage(StageEnum.kLobby);
        game.See("Marina");
        var id = DataManager.User.ServerData.LoginID.Value;

        game.Days(1);
        game.Equal(id, DataManager.User.ServerData.LoginID.Value);
    }

    [Journey("Launch")]
    private static void A_match_is_played_from_the_lobby(Driver game)
    {
        game.LogIn();
        game.Click("Lobby/Play");
        game.UntilStage(StageEnum.kTestYRVO);
        var stage = (GameStageLocalMatch)GameStageContainer.Instance.CurrentStageComponent!;
        game.Run(8);
        game.Shot("match");
        game.Key(Engine.Input.Key.Escape);
        game.Run(1);
        game.Shot("leave");
        game.Click("Leave");
        game.UntilStage(StageEnum.kLobby);
        game.Check(stage.Game == null);
    }
}
