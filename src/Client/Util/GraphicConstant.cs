using System.Text.Json;
using System.Text.Json.Serialization;
using Kiv.Engine.Content;
using Kiv.Engine.Drawing;

namespace Kiv.Client.Util;

/// <summary>Colours and sizes that all parts of the game share. They are read from the text "Configs/GraphicConstant".</summary>
public sealed class GraphicConstant
{
    public const int DEFAULT_MAX_TEAM = 16;
    public const string BOUNTY_ICON_PATH_PREFIX = "UI/JOVScenes/InGame/image/slice/deathmatch_point_icon_team_";

    private static readonly JsonSerializerOptions Format = new() { Converters = { new ColorFormat(), new CurveFormat(), new JsonStringEnumConverter() } };
    private static readonly JsonSerializerOptions StrictFormat = new(Format) { UnmappedMemberHandling = JsonUnmappedMemberHandling.Disallow };
    private static GraphicConstant? _instance;

    public enum EPaymentColor
    {
        kNormal,
        kLackOfItem,
        kNormalDimmed,
        kLackOfItemDimmed,
        kMax,
    }

    public enum ELeagueColor
    {
        kRevival,
        kSurvival,
        kCasual,
        kExperimental,
        kMax,
    }

    public static GraphicConstant Instance
    {
        get
        {
            if (_instance != null)
                return _instance;
            var text = JOVResources.Load<TextResource>("Configs/GraphicConstant") ?? throw new FileNotFoundException("Configs/GraphicConstant is missing");
            _instance = Read(text.Text);
            Singletons.OnReset(() => _instance = null);
            return _instance;
        }
    }

    // The texts for the team colours, by colour index from 0 to 15.
    public string[] TeamNameKey { get; init; } = [];
    public Color[] TeamTextColor { get; init; } = [];
    public Color[] TeamTextOutlineColor { get; init; } = [];
    public Color[] TeamBgColors { get; init; } = [];
    public Color[] TeamTotalKillScoreLabelColors { get; init; } = [];
    public Color[] InGameUITeamColors { get; init; } = [];
    public CharacterMeshColor[] TeamCharacterMeshColors { get; init; } = [];

    public PlayerNickNameColor CommonNicknameColor { get; init; } = new();
    public PlayerNickNameColor AllyNicknameColor { get; init; } = new();
    public PlayerNickNameColor EnemyNicknameColor { get; init; } = new();
    public StSpecialTeamColorSet ZombieTeamColorSet { get; init; } = new();
    public Color ZombieInBubbleColor { get; init; } = new(0, 1, 0);
    public Color MagneticFieldColor { get; init; } = new(51 / 255f, 106 / 255f, 212 / 255f);

    /// <summary>Colours that highlight a player. Game modes and tasks choose one by its index.</summary>
    public Color[] EmphasizeColorPreset { get; init; } = [];
    /// <summary>The speed of the game during the slow motion after the last hit, written as a <see cref="Curve"/>.</summary>
    public Curve MonsterModeFinalShotTimeScaler { get; init; } = new((0, 1), (1, 1));

    public InGameBuffEffect BuffEffectConfig { get; init; } = new();

    /// <summary>How much larger a board is drawn if the view shows only a part of it.</summary>
    public float ViewScaleScrollMap { get; init; } = 1;

    public MatchResultColorSet MatchResultTextColor { get; init; } = new();
    public ChatColorsPredefinition ChatColors { get; init; } = new();
    public SkillCountTextColor SkillColor { get; init; } = new();
    public PlayerStateTextColor PlayerStatusColor { get; init; } = new();
    public LadderMarkBGColor LadderColor { get; init; } = new();

    // The colours of item grades from 0 to 5.
    public Color[] GradeItemColors { get; init; } = [];
    public Color[] GradeItemBGColors { get; init; } = [];

    public Color LobbyMainQuestNotificationProgressLabelColorBeforeComplete { get; init; } = Color.White;
    public Color LobbyMainQuestNotificationProgressLabelColorAfterComplete { get; init; } = new(1, 0.9254902f, 0.11372549f);
    public Color LobbyDailyQuestNotificationProgressLabelColorBeforeComplete { get; init; } = Color.White;
    public Color LobbyDailyQuestNotificationProgressLabelColorAfterComplete { get; init; } = new(1, 0.9254902f, 0.11372549f);

    /// <summary>The text colours of prices. The index is an <see cref="EPaymentColor"/>.</summary>
    public TextColorSet[] PaymentColorSet { get; init; } = [];

    /// <summary>The colours of leagues. The index is an <see cref="ELeagueColor"/>.</summary>
    public MatchingRoomColorSet[] MatchingRoomColorSets { get; init; } = [];
    public Color[] BingoDifficultyColor { get; init; } = [];
    public Color[] BingoCellColor { get; init; } = [];

    /// <summary>Forgets the values, so that those of a new patch are read.</summary>
    public static void Purge() => _instance = null;

    /// <param name="refusesUnknownNames">True throws an exception at a name that means nothing here. The game ignores it.</param>
    public static GraphicConstant Read(string json, bool refusesUnknownNames = false) =>
        JsonSerializer.Deserialize<GraphicConstant>(json, refusesUnknownNames ? StrictFormat : Format)
            ?? throw new JsonException("Configs/GraphicConstant must be an object");

    /// <summary>Returns the text colours of a price: red if the player can't afford it, and pale on a disabled button.</summary>
    public TextColorSet GetPaymentLook(bool canPay, bool isEnabled = true) => PaymentColorSet[(int)((isEnabled, canPay) switch
    {
        (true, true) => EPaymentColor.kNormal,
        (true, false) => EPaymentColor.kLackOfItem,
        (false, true) => EPaymentColor.kNormalDimmed,
        _ => EPaymentColor.kLackOfItemDimmed,
    })];

    /// <summary>
    /// Returns the colour of a ladder tier. The number is a LadderTierType value. The leagues up to diamond have several tiers each.
    /// </summary>
    public Color GetLadderBGColor(int ladderTier) => ladderTier switch
    {
        >= 0 and <= 3 => LadderColor.Bronze,
        >= 4 and <= 6 => LadderColor.Silver,
        >= 7 and <= 9 => LadderColor.Gold,
        >= 10 and <= 12 => LadderColor.Platinum,
        >= 13 and <= 15 => LadderColor.Diamond,
        16 => LadderColor.Master,
        17 => LadderColor.Challenger,
        _ => Color.White,
    };

    /// <summary>Returns an empty text if no team has this colour.</summary>
    public string GetTeamName(int index) => TeamNameKey.ElementAtOrDefault(index) is { } key ? I18N.Get(key) : "";

    public Color GetTeamColor(int index) => TeamBgColors.GetOrDefault(index, Color.White);

    public Color GetBingoDifficultyColor(int level) => BingoDifficultyColor.GetOrDefault(level, Color.Black);

    public Color GetBingoCellColor(int id) => BingoCellColor.GetOrDefault(id, Color.White);

    public sealed record LadderMarkBGColor(Color Bronze = default, Color Silver = default, Color Gold = default, Color Platinum = default,
        Color Diamond = default, Color Master = default, Color Challenger = default);

    public sealed record MatchResultColorSet(Color WinColor = default, Color DrawColor = default, Color LoseColor = default);

    public sealed record SkillCountTextColor(Color CountColor = default, Color NoCountColor = default)
    {
        public Color Of(int count) => count > 0 ? CountColor : NoCountColor;
    }

    public sealed record PlayerStateTextColor(Color OnlineColor = default, Color OfflineColor = default, Color GamePlayColor = default);

    public sealed record PlayerNickNameColor(Color FontColor = default, Color OutlineColor = default, Color ProfileBorderColor = default);

    public sealed record CharacterMeshColor(Color MainColor = default, Color Overlay = default);

    public sealed record StSpecialTeamColorSet(CharacterMeshColor? MeshColor = null, Color TeamTextColor = default, Color TeamTextOutlineColor = default,
        Color TeamUIColor = default, Color TeamUIBgColor = default);

    public sealed record TextColorSet(Color TextColor = default, Color OutlineColor = default, Color GradientStartColor = default,
        Color GradientEndColor = default, Color ShadowColor = default);

    /// <param name="DebuffIconSize">In hundredths of a cell.</param>
    public sealed record InGameBuffEffect(float BuffIconScaleSize = 0.5f, float BuffAroundInterval = 3, float BuffAroundRadius = 0.6f,
        float DebuffIconSize = 25, bool IsUseColorChange = true);

    public sealed record MatchingRoomColorSet(
        Color TitleTextColor = default, Color TitleTextOutlineColor = default, Color TitleDividerColor = default,
        Color LeagueIconOutlineColor = default, Color LeagueTextOutlineColor = default, Color ModeNameTextOutlineColor = default,
        Color DividerColor = default, Color TitleBgColor = default, Color BgColor = default);

    public sealed record ChatColorsPredefinition(
        Color ChatColorSystem = default, Color ChatColorSystem_Outline = default, Color ChatColorChannel = default, Color ChatColorChannel_Outline = default,
        Color ChatColorMatchroom = default, Color ChatColorMatchroom_Outline = default, Color ChatColorFriend = default,
            Color ChatColorFriend_Outline = default,
        Color ChatColorMegaphone_GradientStart = default, Color ChatColorMegaphone_GradientEnd = default, Color ChatColorMegaphone_Outline = default,
        Color TagColorSystem = default, Color TagColorChannel = default, Color TagColorMatchroom = default, Color TagColorFriend = default);

    private sealed class CurveFormat : JsonConverter<Curve>
    {
        public override Curve Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options) => Curve.Parse(reader.GetString() ?? "");

        public override void Write(Utf8JsonWriter writer, Curve value, JsonSerializerOptions options) => throw new NotSupportedException();
    }

    private sealed class ColorFormat : JsonConverter<Color>
    {
        public override Color Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options) =>
            Color.TryParse(reader.GetString(), out var color) ? color
                : throw new JsonException($"\"{reader.GetString()}\" is no colour; write one like #FF8800");

        public override void Write(Utf8JsonWriter writer, Color value, JsonSerializerOptions options) => writer.WriteStringValue(value.ToString());
    }
}
