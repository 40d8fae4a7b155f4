using System.Numerics;
using System.Text.Json;
using Kiv.Client.Match;
using Kiv.Simulation.Players;
using Kiv.Tables.Guides;
using static Kiv.Client.Tutorials.GameTipEvent.EType;

namespace Kiv.Client.Tutorials;

/// <summary>Hints during a player's first matches, one after another. The device shows each kind once.</summary>
[HudSystem(EGameUISystemType.kBeginnerTips)]
public sealed class BeginnerTipsUISystem : GameUISystem
{
    public const string PLAYERPREF_KEY = "BeginnerTips";

    private readonly Queue<(string Key, float Seconds)> _messages = [];
    private Dictionary<int, int> _tipsCount = [];
    private GameTipEventProvider? _provider;
    private ProxyData_BeginnerTip _box = null!;
    private float _left;

    public override void Update(float delta)
    {
        if (_provider == null)
            return;
        _provider.Update();
        _left -= delta;
        // The box is hidden for a frame between two hints, so that the next one plays its opening animation too.
        if (_left <= 0 && !_box.EnableTextBoxRoot && _messages.TryDequeue(out var next))
            (_box.GuideText.Value, _left) = (TutorialKeys.Text(next.Key), next.Seconds);
        _box.EnableTextBoxRoot.Value = Info.HasTutorialTip = IsActivated && _left > 0;
    }

    public override void Dispose()
    {
        base.Dispose();
        // An empty record would end the hints before the first was seen.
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
        Hold(new SceneObject("Marks", Token.View.Root).Add<BoardMarks>().AddArrow(FindHeadToPop));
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

    /// <summary>Until the player's first pop an arrow points at the nearest trapped rival.</summary>
    private Vector2? FindHeadToPop()
    {
        if (!IsActivated || _tipsCount.ContainsKey((int)kGameKilledEnemy) || Core.MyPlayer is not { State: Player.PlayerNeutralState } me)
            return null;
        var rival = Core.Players.Where(player => player.IsInBalloonState && player.Team != me.Team)
            .MinBy(player => Vector2.Distance(player.Position, me.Position));
        return rival == null ? null : Token.View.Players.Find(rival.UID)?.Head;
    }

    private void PlayGameTip(GameTipEvent tip)
    {
        var isUnseen = tip.Type is kGameCompanionInBubble or kGameEnemyInBubble or kGameSpawnDumplingByDeath
            && !Token.View.Camera.ContainsPoint(tip.Player!.Position);
        var isOutOfReach = tip.Type is kGameCompanionInBubble or kGameEnemyInBubble
            && Core.MyPlayer?.State is Player.PlayerInBalloonState or Player.PlayerDeadState;
        // By the time that it came up, such a moment would be over. The next one brings the hint.
        var isTooLate = (_left > 0 || _messages.Count > 0)
            && tip.Type is kGameCompanionInBubble or kGameEnemyInBubble or kGameCanUseNeedle or kGameMyPlayerRespawned or kGameAirplaneStarted;
        if (isUnseen || isOutOfReach || isTooLate)
            return;
        if (BeginnerInGameTipsTable.GetTableRow((int)tip.Type) is not { } row || !_tipsCount.TryAdd(row.ID, Math.Clamp(row.Count, 0, 1)))
            return;
        foreach (var key in row.Count > 0 ? row.TipTexts : [])
            _messages.Enqueue((key, row.Second));
    }
}

public sealed class ProxyData_BeginnerTip : ProxyData
{
    public readonly BoolField EnableTextBoxRoot = new();
    public readonly StringField GuideText = new();
}
