using System.Text.Json;
using Kiv.Client.Match;
using Kiv.Tables.Guides;
using static Kiv.Client.Tutorials.GameTipEvent.EType;

namespace Kiv.Client.Tutorials;

/// <summary>
/// Shows hints during a player's first matches, one after the other. Each kind of hint is shown only once on this computer.
/// </summary>
[HudSystem(EGameUISystemType.kBeginnerTips)]
public sealed class BeginnerTipsUISystem : GameUISystem
{
    public const string PLAYERPREF_KEY = "BeginnerTips";

    private readonly Queue<(string Key, float Seconds, GameTipEvent Tip)> _messages = [];
    private Dictionary<int, int> _tipsCount = [];
    private GameTipEventProvider? _provider;
    private ProxyData_BeginnerTip _box = null!;
    private float _left;

    public override void Update(float delta)
    {
        if (_provider == null)
            return;
        _provider.Update();
        // The place may be taken by a hint of the match, by the text about a skill, or by the window for an eliminated player.
        var isWaiting = Info.HintActive || Info.SkillInfoPopupActive || Token.AsksToWatch || !IsActivated || Token.View.Sight.IsOver
            || Token.PadView?.ShowsTip == true;
        _left -= isWaiting ? 0 : delta;
        // The box is hidden for one frame between two hints, so that its opening animation plays again.
        if (_left <= 0 && !isWaiting && !_box.EnableTextBoxRoot && _messages.TryDequeue(out var next))
        {
            if (IsOver(next.Tip))
                _tipsCount.Remove((int)next.Tip.Type);
            else
                (_box.GuideText.Value, _left) = (TutorialKeys.Text(next.Key), next.Seconds);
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

    private void PlayGameTip(GameTipEvent tip)
    {
        if (tip.Type is kGameCompanionInBubble or kGameEnemyInBubble or kGameSpawnDumplingByDeath or kGameBountyRaised
            && !Token.View.Camera.ContainsPoint(tip.Player!.Position))
            return;
        if (BeginnerInGameTipsTable.GetTableRow((int)tip.Type) is not { } row || !_tipsCount.TryAdd(row.ID, Math.Clamp(row.Count, 0, 1)))
            return;
        foreach (var key in row.Count > 0 ? row.TipTexts : [])
            _messages.Enqueue((key, row.Second, tip));
    }

    /// <summary>
    /// Whether the trapped player whom the hint is about is free or popped by now. The next trapped player then brings the hint again.
    /// </summary>
    private static bool IsOver(GameTipEvent tip) => tip is { Type: kGameCompanionInBubble or kGameEnemyInBubble, Player.IsInBalloonState: false };
}

public sealed class ProxyData_BeginnerTip : ProxyData
{
    public readonly BoolField EnableTextBoxRoot = new();
    public readonly StringField GuideText = new();
}
