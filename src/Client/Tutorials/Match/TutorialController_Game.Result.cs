using Kiv.Client.Results;
using Kiv.Simulation.Players;
using static Kiv.Protocol.MatchResult;
using static Kiv.Protocol.MatchResult.MatchResultCategory;

namespace Kiv.Client.Tutorials;

/// <summary>One player in the result of a match. If no score is given, the number of pops is used.</summary>
public readonly record struct StResultSlotData(string Name, Player Player, MatchResultType Result, int PlaceIndex, int Level, int? Score = null);

public sealed partial class TutorialController_Game
{
    /// <summary>
    /// Stores the result of the match in <see cref="TutorialManager.StepOverStorage"/>, where later steps can read it. The result of the
    /// first player decides whether the match was won.
    /// </summary>
    public void SaveMatchResult(IReadOnlyList<StResultSlotData> slots, string saveKey)
    {
        var result = new MatchResultData();
        (result.ResultCategory, result.OtherResult) = slots[0].Result switch
        {
            MatchResultType.MRT_WIN => (MRC_WIN, MRC_LOSE),
            MatchResultType.MRT_LOSE => (MRC_LOSE, MRC_WIN),
            _ => (MRC_DRAW, MRC_DRAW),
        };
        foreach (var (name, player, outcome, place, level, score) in slots)
        {
            var deeds = GameLogic.GetPlayerMatchResult(player.UID);
            result.PlayerInfos.Add(new()
            {
                UID = (int)player.UID, Team = player.Team, CharacterID = player.CharacterType, Nickname = name, PlatformID = $"{name}{player.UID}",
                Parts = SpriteView.Slots.First(slot => slot.UID == player.UID).PartIDs,
                ResultType = outcome, PlaceIndex = place, Level = level, Kills = deeds.Kills, Captures = deeds.Captures, Saves = deeds.Saves,
                ModeScore = score ?? KillsOf(player),
            });
            if (player.IsMe)
                result.MyPlayerInfo = result.PlayerInfos[^1];
        }
        TutorialManager.Instance.StepOverStorage[saveKey] = result;

        int KillsOf(Player player) => (int)GameLogic.GetPlayerMatchResult(player.UID).Kills;
    }
}
