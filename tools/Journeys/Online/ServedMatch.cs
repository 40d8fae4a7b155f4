using Kiv.Client.Match;
using Kiv.Client.Models;
using Kiv.Client.Net;
using Kiv.Client.Stages;
using Kiv.Client.Widgets;
using Kiv.Protocol;
using Kiv.Server;
using Kiv.Simulation.Players;
using Kiv.Simulation.Referee;
using Kiv.Simulation.World;
using Kiv.Tables.Characters;
using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Guides;
using Kiv.Tables.Match;
using Kiv.Tables.Skills;
using Kiv.Tables.Texts;

namespace Kiv.Journeys.Online;

/// <summary>A match that the server starts for the user, without a room before it. Computer players take the other seats.</summary>
internal sealed class ServedMatch
{
    private readonly Driver _game;
    private readonly string _openId;

    /// <param name="player">The id of the player in slot 0. Without it, the user plays there. Otherwise the user only watches.</param>
    /// <param name="friend">A second person, who gets the last slot of the same team, or else the last slot of all.</param>
    public ServedMatch(Driver game, GameMode mode, float seconds = 20, string? player = null, ProtocolClient? friend = null, bool isIsland = false,
        HottimeBuffInfo? buffs = null, bool isBreak = false, int firstSkill = 2002011)
    {
        (_game, _openId) = (game, player ?? DataManager.User.ServerData.LoginID);
        var order = Order(mode, _openId, friend?.OpenId, firstSkill) with { Duration = seconds, IsBreaktime = isBreak };
        (order.Room.is_treasure_island, order.Room.hottime_buff_info) = (isIsland, buffs);
        game.Server.Server.Run(call =>
        {
            foreach (var seat in order.Seats.Where(static seat => !seat.IsBot))
                call.Find(seat.OpenId)!.Push(order.Room);
            Matches.Start(call, order);
        });
        // The lobby enters the island's match by itself.
        if (player != null || isIsland)
            return;
        game.Until(static () => DataManager.Match.CustomData.State == MatchData.EStageID.kGamePlaying && KivGameServerManager.Instance.Flavor == "pvp");
        Enter();
    }

    public static OnlineMatch? Shown => (GameStageContainer.Instance.CurrentStageComponent as GameStageGamePlay)?.Match;

    public static GameCore Core => Shown!.Core;

    /// <summary>The question to a player who leaves while the team still plays.</summary>
    public static string LeaveQuestion(int place) =>
        I18N.Format("GAMEMODE:WORD_SURVIVAL_DESC_5", I18N.Format("COMMON:WORD_RESULT_ORDER", place));

    public LocalMatch Judge => Matches.JudgeOf(_game.Server.Server, _openId)!;

    /// <summary>Logs in and marks all loading guides as read, so that each match begins with its versus screen.</summary>
    public static void LogIn(Driver game, Action<Account>? build = null)
    {
        game.ShootsNewScreens = false;
        game.LogIn(build);
        SkipGuides(game);
    }

    /// <summary>The loading guides count as read.</summary>
    public static void SkipGuides(Driver game)
    {
        foreach (var page in LoadingTutorialsTable.Get()!.Rows)
            game.Host.Preferences.Set($"LoadingTutorial_{page.ID}", 1);
    }

    public static void Enter() => UISceneManager.MoveNext(StageEnum.kGamePlay, new MatchingInfo());

    /// <summary>Accepts the match that the player searches for, presses Ready, and waits until the match has begun.</summary>
    public static void WaitForSearched(Driver game)
    {
        game.UntilStage(StageEnum.kGamePlay);
        game.Until(static () => Shown is { Core.HasStarted: true });
    }

    public void WaitForStart() => _game.Until(static () => Shown?.Presentation.IsActivated == true, atMost: 20);

    /// <param name="killer">Null if nobody popped the player, as in the tide.</param>
    public void Pop(uint uid, uint? killer)
    {
        var core = Judge.Core;
        core.ChangePlayerStateForcibly<Player.PlayerDeadState>(core.GetPlayerByUID(uid)!);
        core.ReportDeath(core.GetPlayerByUID(uid)!, killer is { } other ? core.GetPlayerByUID(other) : null);
        _game.Run(0.3f);
    }

    /// <summary>Waits for the end of the match, and returns to the lobby through all screens that follow.</summary>
    public void Finish(string? picture = null)
    {
        _game.Until(static () => Shown?.End != null, atMost: 90);
        _game.Until(static () => !Shown!.Presentation.IsActivated);
        _game.Run(1.5f);
        if (picture != null)
            _game.Shot(picture);
        _game.Until(static () => Shown == null);
        ReturnToLobby(_game);
    }

    /// <summary>Confirms everything that the result shows before its last page, which has the players and their figures.</summary>
    public static void ShowLastPage(Driver game)
    {
        while (!game.IsShown("Okay"))
        {
            game.Key(Engine.Input.Key.Return);
            game.Run(0.2f);
        }
    }

    /// <summary>Confirms everything that the result shows until the player has left it.</summary>
    public static void PassResult(Driver game)
    {
        for (var presses = 0; GameStageContainer.Instance.CurrentStage == StageEnum.kGameScoreResult; presses++)
        {
            game.Check(presses < 30, $"Enter leads out of the result; the focus is on {game.Focused?.Object}");
            game.Key(Engine.Input.Key.Home);
            game.Key(Engine.Input.Key.Return);
            game.Run(0.5f);
        }
    }

    public static void ReturnToLobby(Driver game)
    {
        PassResult(game);
        if (GameStageContainer.Instance.CurrentStage != StageEnum.kLobby)
        {
            KivGameServerManager.Instance.SendCSQuitMatch();
            game.Until(static () => KivGameServerManager.Instance.Flavor == "game");
            UISceneManager.Rewind(StageEnum.kLobby);
        }
        game.UntilStage(StageEnum.kLobby);
    }

    private static MatchOrder Order(GameMode mode, string openId, string? friend, int firstSkill)
    {
        var (count, teams) = (mode.PlayerCount(), mode.TeamCount());
        var map = MapsTable.Get()!.Rows.First(row => row.EnableGameMode.Contains((int)mode) && LocalMatch.CountStarts(row.ID) >= count).ID;
        var room = new SCMatchRoomJoined
        {
            game_mode = mode, map_id = map, map_hash = MatchMaps.HashOf(map), match_id = $"{mode}", scoring_match_type = ModeRules.Get(mode, count).MatchType,
        };
        var friendSlot = mode.TeamMemberCount() > 1 ? mode.TeamMemberCount() - 1 : count - 1;
        var seats = new List<MatchSeat>();
        for (var slot = 0; slot < count; slot++)
        {
            var person = slot == 0 ? openId : slot == friendSlot ? friend : null;
            var row = CharacterTable.GetTableRow(slot % 12 + 1)!;
            var player = new MatchPlayer(row.ID, teams == 0 ? slot : slot / mode.TeamMemberCount())
            {
                AI = person == null ? new AIPattern(1, 0, 3) : null,
                Skills = new(row.OwnSuperSkillId, firstSkill, 2003011, row.CharacterSkillId),
                SkillLevels = DataTableWrapper.GetSkillDescriptionTableData(ESkillClassType.kSuperSkill).ToDictionary(static skill => skill.ID, _ => 1),
                Cores = [(CoreTable.Get()!.Rows[slot].ID, 3)],
                PetID = slot % 4 == 0 ? PetTable.Get()!.Rows[0].ID : null,
            };
            seats.Add(new MatchSeat(slot, person ?? $"bot{slot}", player));
            room.slots.Add(new MatchSlotState());
            room.users.Add(Describe(seats[^1], slot == 0 ? Driver.Nickname : person != null ? "Ann" : I18N.Get(row.DispName)));
        }
        return new MatchOrder(room, seats);
    }

    private static MatchSlot Describe(MatchSeat seat, string nickname) => new()
    {
        uid = seat.Slot, character_id = (uint)seat.Player.CharacterType, team = seat.Player.Team, nickname = nickname, platform_id = seat.OpenId,
        platform_nickname = "", platform_picture = "", uploaded_picture_url = "", user_level = 3 + seat.Slot, profile_image_idx = seat.Slot + 1,
        ladder_tier = 1, ladder_rating = 40 * seat.Slot, pet_id = seat.Player.PetID ?? 0, club_name = seat.Slot == 1 ? "Splashers" : "",
        type = seat.IsBot ? MatchSlotUserType.MUT_FAKE : MatchSlotUserType.MUT_USER,
        parts = { 120001 + seat.Slot },
        skills = new() { super_skill = seat.Player.Skills!.SuperSkillId, skills = { seat.Player.Skills.BasicSkillId01, seat.Player.Skills.BasicSkillId02 } },
    };
}
