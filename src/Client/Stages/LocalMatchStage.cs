using Kiv.Client.Hud;
using Kiv.Client.Input;
using Kiv.Client.Ui.Framework.Root;
using Kiv.Client.Util.Sound;
using Kiv.Client.View.Map;
using Kiv.Common;
using Kiv.Engine.Scene;
using Kiv.Simulation.Referee;
using Kiv.Simulation.World;
using Kiv.Tables.Characters;
using Kiv.Tables.Match;
using Kiv.Tables.Texts;

namespace Kiv.Client.Stages;

/// <summary>One match on this machine, from its start to its result. The order in which its parts are made matters.</summary>
public sealed class LocalMatchStage : IDisposable
{
    /// <summary>After a long frame the match runs a little slower rather than jump.</summary>
    private const float LongestTick = 1 / 20f;

    private readonly Host _host;
    private readonly LocalMatch _match;
    private readonly MatchView _view;
    private readonly MatchHud _hud;
    private readonly GameSoundPlayer _sounds;
    private readonly SkillAim _aim;
    private readonly PlayerStatsView _stats;
    private readonly GamePadView? _pad;
    private readonly GameKeyboardView? _keyboard;
    private readonly IDisposable _update;
    private readonly IReadOnlyDictionary<uint, string> _names;
    private bool _isResultShown;

    public LocalMatchStage(Host host, MatchPlan plan)
    {
        _host = host;
        var info = KivUIs.Instance.LoadUI<ProxyData_InGameInfo>(UISlotType.kInGame_InGameInfo)!;
        KivUIs.Instance.UpdateProxyAndControls(info);
        _match = new LocalMatch(new LocalMatchSettings
        {
            Mode = plan.Mode, MapID = plan.Map, Duration = plan.Duration,
            Seed = plan.Seed ?? (ulong)Random.Shared.NextInt64(),
            Players = [.. plan.Players.Select((player, i) => CreatePlayer(player, i == plan.Me))],
            Log = (message, error) => Debug.LogError(error == null ? message : $"{message}: {error}"),
        });
        _names = NamePlayers(plan);
        _view = new MatchView(host, _match.Core, new MatchViewOptions { Names = _names });
        var camera = _view.Camera.Camera;
        _aim = new SkillAim(host, camera);
        if (_match.Core.MyPlayer is { } me)
        {
            var keys = new GameKeys();
            _keyboard = new GameKeyboardView(_match.Core, me, host.Input, keys, _aim);
            _pad = new GamePadView(_match.Core, me, keys) { IsActivated = true };
            _keyboard.Unlock();
            _pad.Unlock();
        }
        _hud = new MatchHud(new HudToken(_match.Core, _view) { NameByUID = _names }) { IsActivated = true };
        info.PlayerStatsViewHolder.Load();
        _stats = new PlayerStatsView(info.PlayerStatsViewHolder.GetProxyData<ProxyData_IngameStatsView>()!, () => _match.Core.GetMyPlayerOrFirstPlayer());
        _sounds = new GameSoundPlayer(_match.Core, camera);
        SoundClipController.Instance.PlayBGM(MapsTable.GetTableRow(plan.Map)?.BGM ?? "");
        _update = host.On(FramePhase.Match, Update);
    }

    /// <summary>The player wants another match, or none.</summary>
    public event Action<bool>? Ended;

    public LocalMatch Match => _match;

    public void Dispose()
    {
        _update.Dispose();
        _match.Dispose();
        _view.Dispose();
        _sounds.Dispose();
        _pad?.Dispose();
        _hud.Dispose();
        KivUIs.Instance.UnloadUI(UISlotType.kScoreResult_Main);
        KivUIs.Instance.UnloadUI(UISlotType.kInGame_InGameInfo);
    }

    private static MatchPlayer CreatePlayer(PlayerPlan plan, bool isMe)
    {
        var super = plan.SuperSkill > 0 ? plan.SuperSkill : CharacterTable.GetTableRow(plan.Character)?.CharacterSkillId ?? 0;
        return new MatchPlayer(plan.Character, plan.Team)
        {
            IsMe = isMe,
            AI = !isMe && plan is { AILevel: > 0, AIType: > 0 } ? new AIPattern((uint)plan.AIType, 0, (uint)plan.AILevel) : null,
            Skills = GameCore.StSkillConfig.CreateTableBased(super, plan.Skill1, plan.Skill2, 0),
            PetID = plan.Pet > 0 ? plan.Pet : null,
        };
    }

    private static Dictionary<uint, string> NamePlayers(MatchPlan plan)
    {
        var names = AIFakeUserAsiaTable.Get()?.Rows.Select(row => I18N.Get(row.Nickname)).ToList() ?? [];
        return Enumerable.Range(0, plan.Players.Count)
            .ToDictionary(i => (uint)i, i => i == plan.Me ? I18N.Get("INGAMEUI:WORD_YOU") : names.Count == 0 ? $"{i + 1}" : names[i % names.Count]);
    }

    private void Update()
    {
        var delta = MathF.Min(_host.Clock.Delta, LongestTick);
        _aim.Update();
        _keyboard?.Update();
        _pad?.Update();
        _match.Update(delta);
        _hud.Update(delta);
        _stats.Update();
        if (_match.IsOver && !_isResultShown)
            ShowResult();
    }

    private void ShowResult()
    {
        _isResultShown = true;
        _keyboard?.Lock();
        _pad?.IsActivated = false;
        var mine = _match.Ranks.FirstOrDefault(rank => rank.Player.IsMe) ?? _match.Ranks[0];
        var (title, sound) = mine.Outcome switch
        {
            MatchOutcome.Win => ("RESULT:WORD_WIN", "result_win"),
            MatchOutcome.Draw => ("RESULT:WORD_DRAW", "result_draw"),
            _ => ("RESULT:WORD_LOSE", "result_lose"),
        };
        SoundClipController.Instance.StopBGM();
        SoundClipController.Instance.PlayFXClip(sound);
        var result = KivUIs.Instance.LoadUI<ProxyData_MatchResult>(UISlotType.kScoreResult_Main)!;
        KivUIs.Instance.UpdateProxyAndControls(result);
        result.Title.Value = I18N.Get(title);
        result.Ranks.Value = [.. _match.Ranks.Select(rank => new MatchRankData(rank, _names[rank.Player.UID]))];
        result.Again.Value = () => Ended?.Invoke(true);
        result.Quit.Value = () => Ended?.Invoke(false);
    }
}
