using System.Text.Json;
using System.Text.Json.Nodes;
using Kiv.Simulation.World;
using Kiv.Wire;

namespace Kiv.Client.Match;

/// <summary>One match as one client received it, and what another needs to rebuild its board and players.</summary>
public sealed partial class GameReplayContext
{
    /// <summary>In the order in which they came. Playing takes them from the front.</summary>
    public Queue<StMessage> Messages { get; init; } = new();

    public StMetaInfo MetaInfo { get; init; }

    public bool HasMessages => Messages.Count > 0;

    /// <summary>The first snapshot.</summary>
    public SCMatchInitData? InitializerToken => field ??=
        Messages.FirstOrDefault(record => record.MessageType == MessageType.sc_match_init_data).GetMessage() as SCMatchInitData;

    public bool IsValid => InitializerToken?.match_snapshot != null;

    /// <param name="Timestamp">Match time in milliseconds.</param>
    /// <param name="Body">The message in the envelope in which it travels.</param>
    public readonly record struct StMessage(uint Timestamp, MessageType MessageType, byte[] Body)
    {
        public static StMessage Of(uint timestamp, MessageType type, object message) =>
            new(timestamp, type, (SessionEnvelope.Of(type, message) with { msgtype = null, msgtype2 = null }).ToBytes());

        /// <summary>Null when it can't be read: recordings come from other players.</summary>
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

    /// <summary>The members are the keys of its JSON, in their order.</summary>
    public readonly record struct StMetaInfo(
        byte[] MapHash, string MapName, int MapID, StMatchConfig MatchConfig, GameMode GameMode, ScoringMatchType ScoringMatchType,
        int MyTeamID, int MySlotIndex, StMetaInfo.StPlayerInfo[] SlotInfos)
    {
        /// <param name="core">Set up already.</param>
        public static StMetaInfo Of(GameCore core, string mapName, byte[] mapHash, IEnumerable<PlayerSlotData> slots) => new(
            mapHash, mapName, core.MapID, StMatchConfig.Of(core), core.CurrentGameMode, core.ScoringMatchType, core.MyPlayer?.OriginTeamId ?? -1,
            (int)core.GetMyPlayerUID(), [.. slots.Select(slot => new StPlayerInfo(
                slot.SlotIndex, slot.Team, slot.OpenId, [.. slot.Character.Parts], slot.IsEmptySlot() ? StPlayerInfo.Nobody : slot.Character.Id))]);

        public readonly record struct StPlayerInfo(int UID, int TeamID, string OpenID, int[] Equipments, int CharacterID)
        {
            /// <summary>As the character: nobody sat in the slot.</summary>
            public const int Nobody = -1;

            public static explicit operator PlayerSlotData(StPlayerInfo info) => new()
            {
                UID = info.UID, SlotIndex = info.UID, Team = info.TeamID, PlatformId = info.OpenID ?? "", State = new() { Available = false, Detached = false },
                Character = new() { Id = info.CharacterID, Parts = [.. info.Equipments ?? []] },
            };
        }
    }

    /// <summary>What the match was started with.</summary>
    /// <param name="Constants">Its numbers, as their table's file has them. A replay is played with those of today.</param>
    public readonly record struct StMatchConfig(
        JsonNode? Constants, float GameDuration, float SuperSkillChargeSpeedRatio, float BasicSkillChargeSpeedRatio, EGameModeType GameType,
        GameMode CurrentGameMode, ScoringMatchType ScoringMatchType)
    {
        public static StMatchConfig Of(GameCore core) => new(
            new JsonObject { ["in_game"] = JsonSerializer.SerializeToNode(core.InGame, TableJson) }, core.GameDuration,
            core.SuperSkillChargeTimeIncreasedSpeedRatio, core.BasicSkillChargeTimeIncreasedSpeedRatio, core.Type, core.CurrentGameMode, core.ScoringMatchType);
    }
}
