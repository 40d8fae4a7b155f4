using Kiv.Engine.Input;
using Kiv.Engine.Sound;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Tables.Match;
using Kiv.Tables.Skills;

namespace Kiv.Client.Match;

/// <summary>
/// Effects for the user's own player. The sound is muffled inside a bubble, and the screen turns red when a hunter has caught the player.
/// </summary>
public sealed class OwnPlayerEffects(HudToken token)
{
    private const float Muffled = 0.25f;
    private const int PictureSize = 22;

    /// <summary>The first times in a bubble, the hint says what the bar below it means.</summary>
    private const int TimesWithBar = 2;

    private const string TRAPPED_COUNT_KEY = "TrappedCount";

    /// <summary>Frees all friends nearby, and the player too.</summary>
    private const int RescueCall = 1007011;

    /// <summary>The trapped player swims with them. In lessons, they are ready again at once.</summary>
    private const int Flippers = 2017011;

    private static readonly (EInputType Input, GamepadComponentType Button)[] Buttons =
    [
        (EInputType.kNormalSkill01Button, GamepadComponentType.kSkill1), (EInputType.kNormalSkill02Button, GamepadComponentType.kSkill2),
        (EInputType.kSuperSkillButton, GamepadComponentType.kSuperSkill),
    ];

    private readonly GameKeys _keys = token.PadView?.Config.Keys ?? new();
    private readonly HashSet<StCellCoord> _reached = [];
    private readonly Stack<StCellCoord> _waiting = [];
    private AudioSource? _sound;
    private int _music;
    private int _effects;
    private bool _isTrapped;
    private int _offered;
    private bool _explainsBar;

    private ProxyData_InGameInfo Info => token.Info;

    /// <summary>Call this once a frame, after the match has been updated.</summary>
    /// <param name="player">Null switches all effects off.</param>
    public void Update(Player? player)
    {
        SetTrapped(player is { IsDisposed: false, IsInBalloonState: true });
        Info.InZombieUIActive.Value = player is { IsDisposed: false, HasZombiePolymorphBuff: true };
        Info.ReversedActive.Value = player is { IsDisposed: false, HasReverseController: true };
        ShowHint(player);
    }

    private void ShowHint(Player? player)
    {
        var watched = player is { State: Player.PlayerDeadState } && token.Watched != player ? token.Watched : null;
        // The speech of a lesson would cover the hint, except for its lower edge.
        Info.HintActive.Value = _isTrapped && KivUIs.Instance.GetSlotStatus(UISlotType.kGuide_SpeechUI) == UISlotStatus.kUnloaded;
        Info.OutActive.Value = watched != null && !token.AsksToWatch;
        if (watched != null)
        {
            Info.Hint.Value = token.HasEscaped ? I18N.Get("WATCH:MSG_ESCAPED") : I18N.Format("INGAMEUI:MSG_OUT", token.GetName(watched));
            return;
        }
        if (player == null || !_isTrapped)
            return;
        var canBeFreed = CanBeFreed(player);
        Info.Hint.Value = FindWayOut(player, canBeFreed) ?? I18N.Get(
            GetsOutInTime(player) && (_explainsBar || !canBeFreed) ? "INGAMEUI:MSG_TRAPPED_TIME"
            : canBeFreed ? "INGAMEUI:MSG_TRAPPED_TEAM" : "INGAMEUI:MSG_TRAPPED");
    }

    /// <summary>Whether the bubble opens by itself. When friends hold out together, the player is popped instead.</summary>
    private static bool GetsOutInTime(Player player) => player.CoreLogic!.Type != EGameModeType.kZoreVuroCoop
        && player.Role is not SinglePlayerRole { IsAutoEscapeEnabled: false };

    /// <summary>Whether somebody of the team is there who could free the player.</summary>
    public static bool HasHelpers(Player player) =>
        player.CoreLogic!.Players.Exists(other => IsHelper(other, player));

    private static bool IsHelper(Player other, Player player) =>
        other != player && other.Team == player.Team && other.State is not Player.PlayerDeadState;

    /// <summary>
    /// Whether somebody of the team can walk to the player. Boxes may still close a corner near the start. Bubbles count as open, because they
    /// burst soon.
    /// </summary>
    private bool CanBeFreed(Player player)
    {
        if (!HasHelpers(player))
            return false;
        var core = player.CoreLogic!;
        _reached.Clear();
        _waiting.Push(new StCellCoord(player.Position));
        while (_waiting.TryPop(out var cell))
        {
            if (core.TileAt(cell)?.CanMoveThrough(inTheAir: false) != true || !_reached.Add(cell))
                continue;
            foreach (var direction in DirectionExtension.FourDirections)
                _waiting.Push(cell + direction.ToCellCoord());
        }
        return core.Players.Exists(other => IsHelper(other, player) && _reached.Contains(new StCellCoord(other.Position)));
    }

    /// <summary>
    /// Returns a hint about a skill that frees the trapped player. Null if there is none, or if it isn't ready and a friend can help.
    /// </summary>
    private string? FindWayOut(Player player, bool canBeFreed)
    {
        string? later = null;
        foreach (var (input, button) in Buttons)
        {
            var skill = player.GetSkillIdFromInputType(input);
            if (skill != RescueCall && SkillTable.GetTableRow(skill)?.GetSkillConditionType() != ESkillConditionType.kSelfInBubble
                || !player.TryGetSkillAvailability(skill, out var wait, out _) || (skill == Flippers && player.HasScubaBuff))
                continue;
            var (device, name) = (SteeringDevice.Current, I18N.Get(SkillDescriptionTable.GetTableRow(skill)!.Name));
            // The buttons of basic skills look alike, so a player who has to click one sees its picture.
            if (wait <= 0)
            {
                _offered = skill;
                return DeviceWords.Get(device, "INGAMEUI:MSG_TRAPPED_SKILL", _keys.NameOf(input, device == Device.Pad),
                    device == Device.Mouse ? $"{ButtonText.TagOf(button, PictureSize)} {name}" : name);
            }
            // A skill that the player has just used doesn't have to get ready.
            later = canBeFreed || skill == _offered ? null : I18N.Format("INGAMEUI:MSG_TRAPPED_WAIT", name);
        }
        return later;
    }

    private void SetTrapped(bool isTrapped)
    {
        if (isTrapped == _isTrapped)
            return;
        _isTrapped = isTrapped;
        Info.InBubbleUIActive.Value = isTrapped;
        var sounds = SoundClipController.Instance;
        if (isTrapped)
        {
            _offered = 0;
            _explainsBar = PlayerPreferences.GetInt(TRAPPED_COUNT_KEY) < TimesWithBar;
            _sound = sounds.PlayAlarm("held");
            _music = sounds.AddBgmVolumeMultiplier(Muffled);
            _effects = sounds.AddEffectVolumeMultiplier(Muffled);
            return;
        }
        // The hint may have been about a skill.
        if (_explainsBar && Info.Hint.Value == I18N.Get("INGAMEUI:MSG_TRAPPED_TIME"))
            PlayerPreferences.Set(TRAPPED_COUNT_KEY, PlayerPreferences.GetInt(TRAPPED_COUNT_KEY) + 1);
        _sound?.Stop();
        sounds.RemoveBgmVolumeMultiplier(_music);
        sounds.RemoveEffectVolumeMultiplier(_effects);
    }
}
