using System.Numerics;
using Kiv.Client.Hud;
using Kiv.Client.Input;
using Kiv.Client.Ui.Framework.Root;
using Kiv.Client.Util.Sound;
using Kiv.Client.View.Map;
using Kiv.Client.View.Overlays;
using Kiv.Common;
using Kiv.Engine.Scene;
using Kiv.Engine.Ui;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Simulation.Referee;
using Kiv.Tables.Match;
using Kiv.Tables.Texts;
using static Kiv.Client.Ui.Framework.Binding.ProxyData.JOVRectTransformField;

namespace Kiv.Client.Match;

/// <summary>One match on this machine, from its start to its result. Each part needs those that are made before it.</summary>
public sealed class LocalMatchStage : IDisposable
{
    /// <summary>After a long frame the match runs a little slower rather than jump.</summary>
    private const float LongestTick = 1 / 20f;

    // Heights in the table of results.
    private const float Frame = 220, Row = 54;
    private const int MostRows = 8;

    private readonly Host _host;
    private readonly ProxyData_InGameInfo _info;
    private readonly LocalMatch _match;
    private readonly IReadOnlyDictionary<uint, string> _names;
    private readonly MatchHud _hud;
    private readonly StartShow _start;
    private readonly PlayerStatsView _stats;
    private readonly OwnDeeds _deeds;
    private readonly GameSoundPlayer _sounds;
    private readonly MatchEnding _ending;
    private readonly ObserverInputController _observer;
    private readonly LeaveMenu _menu;
    private readonly SceneObject? _map;
    private readonly IDisposable _update;
    private Player? _decider;
    private Routine? _end;
    private bool _hasStarted;
    private bool _isOut;

    public LocalMatchStage(Host host, MatchPlan plan)
    {
        _host = host;
        _info = KivUIs.Instance.LoadUI<ProxyData_InGameInfo>(UISlotType.kInGame_InGameInfo)!;
        KivUIs.Instance.UpdateProxyAndControls(_info);
        _match = new LocalMatch(new LocalMatchSettings
        {
            Mode = plan.Mode, MapID = plan.Map, Duration = plan.Duration,
            Seed = plan.Seed ?? (ulong)Random.Shared.NextInt64(),
            Players = [.. plan.Players.Select((player, i) => player.ToMatchPlayer(isMe: i == plan.Me))],
            Log = (message, error) => Debug.LogError(error == null ? message : $"{message}: {error}"),
        });
        _names = NamePlayers(plan);
        View = new MatchView(host, _match.Core, new MatchViewOptions { Names = _names, StartsHidden = true });
        _map = Minimap.CreateFor(View);
        if (_map != null)
            KivUIs.Instance.AttachObjectToSlot(UISlotType.kInGame_InGameInfo, _map);
        var token = new HudToken(_match.Core, View) { NameByUID = _names };
        if (_match.Core.MyPlayer is { } me)
            Controls = new UserControls(host, View, me, _info, plan.Keys, new LocalSuperSkillChoice(_match.Core, plan.SuperSkills));
        _hud = new MatchHud(token);
        _info.PlayerStatsViewHolder.Load();
        _stats = new PlayerStatsView(_info.PlayerStatsViewHolder.GetProxyData<ProxyData_IngameStatsView>()!, () =>
            View.Focus ?? _match.Core.GetMyPlayerOrFirstPlayer());
        _deeds = new OwnDeeds(token, _info);
        _sounds = new GameSoundPlayer(_match.Core, View.Camera.Camera);
        _ending = new MatchEnding(host, token, _info);
        _match.Core.Events.RegisterEventCallback<PlayerDeathEventData>(OnDeath);
        SoundClipController.Instance.PlayBGM(MapsTable.GetTableRow(plan.Map)?.BGM ?? "");
        _start = new StartShow(token, _info);
        _start.Started += Start;
        _observer = new ObserverInputController(host, View);
        _menu = new LeaveMenu(host, () => EndWith(again: false));
        EventSystem.Current?.UsesKeys = false;
        _update = host.On(FramePhase.Match, Update);
    }

    /// <summary>The player wants another match, or none.</summary>
    public event Action<bool>? Ended;

    public LocalMatch Match => _match;
    public MatchView View { get; }

    /// <summary>Null when the user only watches.</summary>
    public UserControls? Controls { get; }

    /// <summary>The table of ranks is there, with the choice of another match.</summary>
    public bool IsResultShown { get; private set; }

    public void EndWith(bool again) => Ended?.Invoke(again);

    public void Dispose()
    {
        _update.Dispose();
        _menu.Dispose();
        EventSystem.Current?.UsesKeys = true;
        _end?.Stop();
        _ending.Dispose();
        _match.Dispose();
        _map?.Destroy();
        View.Dispose();
        _sounds.Dispose();
        _deeds.Dispose();
        Controls?.Dispose();
        _hud.Dispose();
        KivUIs.Instance.UnloadUI(UISlotType.kScoreResult_Main);
        KivUIs.Instance.UnloadUI(UISlotType.kInGame_InGameInfo);
    }

    /// <summary>A character has the same name in every match; a second one of its kind has the next.</summary>
    private static Dictionary<uint, string> NamePlayers(MatchPlan plan)
    {
        var names = (AIFakeUserAsiaTable.Get()?.Rows ?? []).ToLookup(row => row.CharacterId, row => row.Nickname);
        var seen = new Dictionary<int, int>();
        var result = new Dictionary<uint, string>();
        for (var i = 0; i < plan.Players.Count; i++)
        {
            var character = plan.Players[i].Character;
            var number = seen[character] = seen.GetValueOrDefault(character) + 1;
            result[(uint)i] = i == plan.Me ? I18N.Get("INGAMEUI:WORD_YOU")
                : names[character].ElementAtOrDefault(number - 1) is { } name ? I18N.Get(name) : $"{i + 1}";
        }
        return result;
    }

    private void OnDeath(PlayerDeathEventData death)
    {
        _decider = death.IsFinaleDeathEvent ? death.PlayerWhoKilled : null;
        _isOut |= death is { DeadPlayer.IsMe: true, IsPermanentDeathEvent: true };
    }

    private void Start()
    {
        _hasStarted = true;
        _hud.IsActivated = true;
        Controls?.Unlock();
    }

    private void Update()
    {
        var delta = MathF.Min(_host.Clock.Delta, LongestTick);
        if (_end == null)
            _menu.Update();
        if (_menu.IsOpen)
            return;
        _start.Update();
        Controls?.UpdateInput();
        if (_hasStarted)
            _match.Update(delta);
        _hud.Update(delta);
        _stats.Update();
        Watch();
        _deeds.Update(delta);
        Controls?.Update(delta);
        if (_match.IsOver && _end == null)
            _end = _host.StartRoutine(End());
    }

    /// <summary>Who isn't in the match, or not any more, sees it through somebody else and may look around.</summary>
    private void Watch()
    {
        if (_match.Core.MyPlayer is { } me && (me.State is not Player.PlayerDeadState || !_isOut))
            return;
        _observer.Update();
        if (View.Focus is { State: not Player.PlayerDeadState }
            || _match.Core.Players.Find(static player => player.State is not Player.PlayerDeadState) is not { } other)
            return;
        View.Camera.IsSteered = false;
        View.Camera.Follow(other.UID);
        _observer.Clear();
    }

    private System.Collections.IEnumerator End()
    {
        Controls?.Lock();
        var ranks = _match.Ranks;
        var mine = ranks.FirstOrDefault(rank => rank.Player.IsMe) ?? ranks[0];
        yield return _ending.Run(mine.Outcome, ranks, _decider);
        ShowTable(mine.Outcome);
    }

    private void ShowTable(MatchOutcome outcome)
    {
        EventSystem.Current?.UsesKeys = true;
        var result = KivUIs.Instance.LoadUI<ProxyData_MatchResult>(UISlotType.kScoreResult_Main)!;
        KivUIs.Instance.UpdateProxyAndControls(result);
        var scores = _match.Ranks.DistinctBy(rank => rank.Player.Team).ToList();
        var mine = scores.Find(rank => rank.Player.Team == _match.Core.GetMyPlayerOrFirstPlayer()?.Team);
        if (scores.Count == 2 && mine != null)
        {
            var other = scores.Find(rank => rank != mine)!;
            result.Title.Value = I18N.Format("COMMON:WORD_SCORE_VS_SCORE", mine.TeamScore, other.TeamScore);
            result.OwnSign.Value = Pictures.Hud($"portrait_{HudToken.GetColor(mine.Player.Team)}_sign");
            result.OtherSign.Value = Pictures.Hud($"portrait_{HudToken.GetColor(other.Player.Team)}_sign");
        }
        else
            result.Title.Value = I18N.Get(outcome switch
            {
                MatchOutcome.Win => "RESULT:WORD_WIN",
                MatchOutcome.Draw => "RESULT:WORD_DRAW",
                _ => "RESULT:WORD_LOSE",
            });
        result.OwnSign.ColorValue = result.OtherSign.ColorValue = result.OwnSign.Value == null ? Color.Clear : Color.White;
        var height = Frame + Row * Math.Min(_match.Ranks.Count, MostRows);
        result.Window.SetValue(ERectTransformCommand.kSizeDelta, new Vector2(720, height));
        result.Ranks.Value = [.. _match.Ranks.Select(rank => new MatchRankData(rank, _names[rank.Player.UID]))];
        result.Again.Value = () => EndWith(again: true);
        result.Quit.Value = () => EndWith(again: false);
        IsResultShown = true;
    }
}
