using System.Text.Json;
using System.Text.Json.Nodes;
using Kiv.Simulation.World;
using Kiv.Tables.Match;
using Kiv.Wire;

namespace Kiv.Client.Match;

/// <summary>
/// The recording of one match: the messages that one client received, and the data that another client needs to rebuild the board and the
/// players.
/// </summary>
public sealed partial class GameReplayContext
{
    /// <summary>The messages in the order in which they arrived. Playing the replay removes them from the front.</summary>
    public Queue<StMessage> Messages { get; init; } = new();

    public StMetaInfo MetaInfo { get; init; }

    public bool HasMessages => Messages.Count > 0;

    /// <summary>The first snapshot of the match, or null if the recording has none.</summary>
    public SCMatchInitData? InitializerToken => field ??=
        Messages.FirstOrDefault(record => record.MessageType == MessageType.sc_match_init_data).GetMessage() as SCMatchInitData;

    public bool IsValid => InitializerToken?.match_snapshot != null;

    /// <param name="Timestamp">The match time in milliseconds.</param>
    /// <param name="Body">The message in the same format in which it was sent over the network.</param>
    public readonly record struct StMessage(uint Timestamp, MessageType MessageType, byte[] Body)
    {
        public static StMessage Of(uint timestamp, MessageType type, object message) =>
            new(timestamp, type, (SessionEnvelope.Of(type, message) with { msgtype = null, msgtype2 = null }).ToBytes());

        /// <summary>Returns null if the message can't be read. This can happen because recordings come from other players.</summary>
        public object? GetMessage()
        {
            try
            {
                return SessionEnvelope.Read(Body) is var envelope && envelope.BodyType == MessageType && MessageTable.GetType(MessageType) is { } type
                    ? MessageFormat.Read(type, envelope.Body)
                    : null;
            }
            catch (Exception)
            {
                return null;
            }
        }
    }

    /// <summary>Information about the match. The names and the order of the members define the JSON in the replay file.</summary>
    public readonly record struct StMetaInfo(
        byte[] MapHash, string MapName, int MapID, StMatchConfig MatchConfig, GameMode GameMode, ScoringMatchType ScoringMatchType,
        int MyTeamID, int MySlotIndex, StMetaInfo.StPlayerInfo[] SlotInfos)
    {
        /// <param name="core">The core must have been set up before.</param>
        public static StMetaInfo Of(GameCore core, string mapName, byte[] mapHash, IEnumerable<PlayerSlotData> slots) => new(
            mapHash, mapName, core.MapID, StMatchConfig.Of(core), core.CurrentGameMode, core.ScoringMatchType, core.MyPlayer?.OriginTeamId ?? -1,
            (int)core.GetMyPlayerUID(), [.. slots.Select(slot => new StPlayerInfo(
                slot.SlotIndex, slot.Team, slot.OpenId, [.. slot.Character.Parts], slot.IsEmptySlot() ? StPlayerInfo.Nobody : slot.Character.Id))]);

        public readonly record struct StPlayerInfo(int UID, int TeamID, string OpenID, int[] Equipments, int CharacterID)
        {
            /// <summary>The value of the character id if the slot was empty.</summary>
            public const int Nobody = -1;

            public static explicit operator PlayerSlotData(StPlayerInfo info) => new()
            {
                UID = info.UID, SlotIndex = info.UID, Team = info.TeamID, PlatformId = info.OpenID ?? "", State = new() { Available = false, Detached = false },
                Character = new() { Id = info.CharacterID, Parts = [.. info.Equipments ?? []] },
            };
        }
    }

    /// <summary>The settings with which the match was started.</summary>
    /// <param name="Constants">The constants of the match, in the format of their table file. They are only stored: a replay is played with
    /// the current constants.</param>
    public readonly record struct StMatchConfig(
        JsonNode? Constants, float GameDuration, float SuperSkillChargeSpeedRatio, float BasicSkillChargeSpeedRatio, EGameModeType GameType,
        GameMode CurrentGameMode, ScoringMatchType ScoringMatchType)
    {
        public static StMatchConfig Of(GameCore core) => new(
            new JsonObject { ["in_game"] = JsonSerializer.SerializeToNode(core.InGame, TableJson) }, core.GameDuration,
            core.SuperSkillChargeTimeIncreasedSpeedRatio, core.BasicSkillChargeTimeIncreasedSpeedRatio, core.Type, core.CurrentGameMode, core.ScoringMatchType);
    }
}
