using System.Numerics;
using System.Text.Json;
using Kiv.Client.Match;
using Kiv.Simulation.Players;
using Kiv.Tables.Guides;
using Kiv.Tables.Match;
using static Kiv.Client.Tutorials.GameTipEvent.EType;

namespace Kiv.Client.Tutorials;

/// <summary>
/// Shows hints during a player's first matches, one after the other. Each kind of hint is shown only once on this computer.
/// </summary>
[HudSystem(EGameUISystemType.kBeginnerTips)]
public sealed class BeginnerTipsUISystem : GameUISystem
{
    public const string PLAYERPREF_KEY = "BeginnerTips";

    /// <summary>The tip of the arrow is above the name of a trapped player and the number of points.</summary>
    private static readonly Vector2 AboveSigns = new(0, 1);

    private readonly Queue<(string Key, float Seconds, GameTipEvent Tip)> _messages = [];
    private Dictionary<int, int> _tipsCount = [];
    private GameTipEventProvider? _provider;
    private ProxyData_BeginnerTip _box = null!;
    private float _left;

    /// <summary>The event behind the hint on the screen.</summary>
    private GameTipEvent? _shown;

    private bool IsOut => Core.MyPlayer?.State is Player.PlayerInBalloonState or Player.PlayerDeadState;

    public override void Update(float delta)
    {
        if (_provider == null)
            return;
        _provider.Update();
        // While the player is trapped or aims, only the hint about that matters. The place may also be taken by the text about a skill.
        var isWaiting = Info.HintActive || Info.SkillInfoPopupActive || !IsActivated || Token.View.Sight.IsOver || Token.PadView?.ShowsTip == true;
        _left -= isWaiting ? 0 : delta;
        // The box is hidden for one frame between two hints, so that its opening animation plays again.
        if (_left <= 0 && !isWaiting && !_box.EnableTextBoxRoot && _messages.TryDequeue(out var next))
            (_box.GuideText.Value, _left, _shown) = (TutorialKeys.Text(next.Key), next.Seconds, next.Tip);
        var isUnread = _shown != null && _left > BeginnerInGameTipsTable.GetTableRow((int)_shown.Type)?.Second / 2;
        var isOver = _shown switch
        {
            { Type: kGameCompanionInBubble or kGameEnemyInBubble } call => IsOut || !call.Player!.IsInBalloonState,
            // Praise for a deed doesn't fit a player who is out. The text about a freed friend says that the player is faster now.
            { Type: kGameKilledEnemy } => IsOut,
            { Type: kGameSavedCompanion } => IsOut || (isUnread && !Core.MyPlayer!.IsSaveBonusActive),
            // How the player was trapped is worth reading also while they are out.
            null or { Type: kGameMyPlayerInBubble or kGameInOwnWater } => false,
            _ => Core.MyPlayer?.State is Player.PlayerDeadState,
        };
        if (_left > 0 && isOver)
        {
            // The player can no longer do what the hint says, or the skill's effect is over. If there was no time to read the hint, it comes again.
            if (isUnread)
                _tipsCount.Remove((int)_shown!.Type);
            _left = 0;
        }
        _box.EnableTextBoxRoot.Value = Info.HasTutorialTip = _left > 0 && !isWaiting;
    }

    public override void Dispose()
    {
        base.Dispose();
        // Saves the hints that were shown. An empty list isn't saved, because it would count as if all hints had been shown.
        if (_provider != null && _tipsCount.Count > 0)
            PlayerPreferences.Set(PLAYERPREF_KEY, JsonSerializer.Serialize(_tipsCount));
        _provider = null;
    }

    protected override void OnInitialize(GamePlayUITable.GamePlayUIData row)
    {
        var stored = LoadTips();
        if (stored != null && !stored.Any(static tip => tip.Value < BeginnerInGameTipsTable.GetTableRow(tip.Key)?.Count))
            return;
        _tipsCount = stored ?? [];
        _box = Info.TutorialTipHolder.Open<ProxyData_BeginnerTip>();
        Hold(_provider = new GameTipEventProvider(Core));
        _provider.OnGameTipEvent += PlayGameTip;
        Hold(Token.View.Guides.AddArrow(FindAim));
    }

    private static Dictionary<int, int>? LoadTips()
    {
        try
        {
            return PlayerPreferences.GetString(PLAYERPREF_KEY) is { Length: > 0 } text ? JsonSerializer.Deserialize<Dictionary<int, int>>(text) : null;
        }
        catch (JsonException error)
        {
            Debug.LogWarning($"The record of hints can't be read: {error.Message}");
            return null;
        }
    }

    /// <summary>
    /// Returns the tip of the arrow, and what it points to: what the hint on the screen is about. While there is no hint, this is the nearest
    /// trapped rival, until the player has popped a rival for the first time.
    /// </summary>
    private (Vector2 Tip, Vector2? Place)? FindAim() =>
        !_box.EnableTextBoxRoot ? _tipsCount.ContainsKey((int)kGameKilledEnemy) ? null : FindTrapped(isFriend: false)
        : _shown switch
        {
            { Type: kGameCompanionInBubble or kGameEnemyInBubble } call => FindTrapped(isFriend: call.Type == kGameCompanionInBubble),
            _ => null,
        };

    /// <summary>Finds the nearest trapped friend or rival whom the user can see.</summary>
    private (Vector2 Tip, Vector2? Place)? FindTrapped(bool isFriend)
    {
        if (!IsActivated || Core.MyPlayer is not { State: Player.PlayerNeutralState } me)
            return null;
        var nearest = Core.Players.Where(player => player.IsInBalloonState && player.Team == me.Team == isFriend)
            .Select(player => Token.View.Players.Find(player.UID))
            .Where(static view => view is { IsVisible: true })
            .MinBy(view => Vector2.Distance(view!.Player.Position, me.Position));
        return nearest == null ? null : (nearest.Head + AboveSigns, nearest.Player.Position);
    }

    private void PlayGameTip(GameTipEvent tip)
    {
        var isUnseen = tip.Type is kGameCompanionInBubble or kGameEnemyInBubble or kGameSpawnDumplingByDeath or kGameBountyRaised
            && !Token.View.Camera.ContainsPoint(tip.Player!.Position);
        var isOutOfReach = tip.Type is kGameCompanionInBubble or kGameEnemyInBubble && IsOut;
        // These hints only make sense at once. If another hint is on the screen, the hint waits for the next such event.
        var isTooLate = (_left > 0 || _messages.Count > 0)
            && tip.Type is kGameCompanionInBubble or kGameEnemyInBubble or kGameCanUseNeedle or kGameMyPlayerRespawned or kGameAirplaneStarted;
        // This text speaks of rivals, and friends who hold out together have none.
        var isUntrue = tip.Type is kGameEatInvisibleCape && Core.Type == EGameModeType.kZoreVuroCoop;
        // A player who has popped a rival or freed a friend knows how.
        var isKnown = tip.Type switch
        {
            kGameEnemyInBubble => _tipsCount.ContainsKey((int)kGameKilledEnemy),
            kGameCompanionInBubble => _tipsCount.ContainsKey((int)kGameSavedCompanion),
            _ => false,
        };
        if (isUnseen || isOutOfReach || isTooLate || isUntrue || isKnown)
            return;
        if (BeginnerInGameTipsTable.GetTableRow((int)tip.Type) is not { } row || !_tipsCount.TryAdd(row.ID, Math.Clamp(row.Count, 0, 1)))
            return;
        foreach (var key in row.Count > 0 ? row.TipTexts : [])
            _messages.Enqueue((key, row.Second, tip));
    }
}

public sealed class ProxyData_BeginnerTip : ProxyData
{
    public readonly BoolField EnableTextBoxRoot = new();
    public readonly StringField GuideText = new();
}
