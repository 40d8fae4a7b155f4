/*
 * Readies an account and puts its player into a matching room without a search. EnterRoom raises a
 * MatchFound on the server for the logged-in player and the given clients, then runs the game
 * until the room's stage is reached. It reads the player's LoginID, so a login such as
 * LogInAsVeteran has to come first.
 */
using Kiv.Client.Models;
using Kiv.Client.Stages;
using Kiv.Protocol;
using Kiv.Server;

namespace Kiv.Journeys.Rooms;

/// <summary>Brings the player into a room without a search, as matchmaking does after everybody has confirmed.</summary>
internal static class Visit
{
    public const int Crown = 120002;

    public static MatchDataContainer MyRoom => DataManager.Match.CustomData.Data;

    public static void LogInAsVeteran(this Driver game) => game.LogIn(account =>
    {
        account.AtLevel(20).InClub().Rich().WithTutorialsDone().WithCharacter(2).WithCharacter(5, 3).With(Crown);
        account.Inventory.Edit(130002).Grade = 2;
        account.Get<Loadout>().Outfits[1] = new Outfit { Worn = { [SlotType.ST_HAT] = Crown } };
    });

    public static void EnterRoom(this Driver game, GameMode mode, StageEnum stage = StageEnum.kScoringMatchingRoom, params ProtocolClient[] others)
    {
        string[] people = [DataManager.User.ServerData.LoginID, .. others.Select(other => other.OpenId)];
        game.Server.Server.Run(call => call.Raise(new MatchFound((int)mode, [.. people.Select((id, party) => new FoundPlayer(id, party))], 0)));
        // These two rooms are reached by a detour: the match first leads to the scoring room, then
        // the stages are rewound to the lobby and moved on to the one asked for.
        if (stage is StageEnum.kMatchingRoom or StageEnum.kSurvivalMatchingRoom)
        {
            game.UntilStage(StageEnum.kScoringMatchingRoom);
            UISceneManager.Rewind(StageEnum.kLobby);
            UISceneManager.MoveNext(stage);
        }
        game.UntilStage(stage);
        game.Run(1.2f);
    }

    public static void EnterCustomRoom(this Driver game) => game.EnterRoom(GameMode.GM_STANDARD_CUSTOM, StageEnum.kCustomMatchingRoom);
}
