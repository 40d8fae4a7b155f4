using System.Text.Json;
using System.Text.Json.Serialization;
using System.Text.Json.Serialization.Metadata;
using Kiv.Tables.Match;

namespace Kiv.Client.Models;

/// <summary>What the replay list shows about a replay. It is stored as JSON beside the replay file.</summary>
public struct StReplayInfo()
{
    public const int CAPACITY_FOR_REPLAYS = 5;

    private static readonly JsonSerializerOptions Json = new()
    {
        IncludeFields = true, TypeInfoResolver = new DefaultJsonTypeInfoResolver { Modifiers = { FitToMessages } },
    };

    /// <summary>Set only in the server's list, like the address in <see cref="BinaryUrl"/>.</summary>
    public int ReplayID { get; set; } = -1;
    public int OwnerPlayerSlotIndex { get; set; }
    public string BinaryUrl { get; set; } = "";
    public int BuiltKivProtocolVersion { get; set; }
    public int MapId { get; set; }
    public GameMode GameMode { get; set; }
    public EGameModeType GameType { get; set; }
    public ScoringMatchType ScoringMatchType { get; set; }
    public List<PlayerSlotData> SlotDatas { get; set; } = [];
    public int PlayerTeamColorIndex { get; set; }
    public int OpponentTeamColorIndex { get; set; }

    /// <summary>Local time.</summary>
    public DateTime PlayDateTime { get; set; }
    public MatchResult.MatchResultType ResultType { get; set; }
    public int PlayerTeamScore { get; set; }
    public int OpponentTeamScore { get; set; }
    public int? SurvivalRanking { get; set; }
    public SCMatchResult? MatchResultToken { get; set; }

    /// <exception cref="JsonException">The text doesn't describe a replay. It comes from another player and can contain anything.</exception>
    public static StReplayInfo FromJson(string json)
    {
        try
        {
            return JsonSerializer.Deserialize<StReplayInfo>(json, Json);
        }
        catch (InvalidOperationException error)
        {
            // The serializer throws this if a list of a message is null.
            throw new JsonException(error.Message, error);
        }
    }

    public readonly string ToJson() => JsonSerializer.Serialize(this, Json);

    /// <summary>
    /// Leaves out the computed properties of slots and the absent fields of messages. Fills the lists of messages, which have no setters.
    /// </summary>
    private static void FitToMessages(JsonTypeInfo type)
    {
        foreach (var field in type.Properties)
        {
            if (type.Type.Assembly != typeof(SCMatchResult).Assembly)
                field.ShouldSerialize = (_, _) => field.Set != null;
            else if (type.Type.GetMethod($"ShouldSerialize{field.Name}") is { } isPresent)
                field.ShouldSerialize = (message, _) => (bool)isPresent.Invoke(message, null)!;
            else if (field.Set == null)
                field.ObjectCreationHandling = JsonObjectCreationHandling.Populate;
        }
    }
}
