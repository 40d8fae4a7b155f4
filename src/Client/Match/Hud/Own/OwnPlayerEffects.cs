using Kiv.Engine.Input;
using Kiv.Engine.Sound;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Tables.Skills;

namespace Kiv.Client.Match;

/// <summary>
/// Effects for the user's own player. The sound is muffled inside a bubble, and the screen turns red when a hunter has caught the player.
/// </summary>
public sealed class OwnPlayerEffects(HudToken token)
{
    private const float Muffled = 0.25f;
    private const int PictureSize = 22;

    private static readonly (EInputType Input, GamepadComponentType Button)[] Buttons =
    [
        (EInputType.kNormalSkill01Button, GamepadComponentType.kSkill1), (EInputType.kNormalSkill02Button, GamepadComponentType.kSkill2),
        (EInputType.kSuperSkillButton, GamepadComponentType.kSuperSkill),
    ];

    private readonly GameKeys _keys = token.PadView?.Config.Keys ?? new();
    private AudioSource? _sound;
    private int _music;
    private int _effects;
    private bool _isTrapped;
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
        if (player != null && _isTrapped)
            Info.Hint.Value = FindWayOut(player) ?? I18N.Get("INGAMEUI:MSG_TRAPPED");
    }

    /// <summary>Whether somebody of the team is there who could free the player.</summary>
    public static bool HasHelpers(Player player) =>
        player.CoreLogic!.Players.Exists(other => other != player && other.Team == player.Team && other.State is not Player.PlayerDeadState);

    /// <summary>Returns a hint with the key of a skill that can free the trapped player now. Null if there is none.</summary>
    private string? FindWayOut(Player player)
    {
        foreach (var (input, button) in Buttons)
        {
            var skill = player.GetSkillIdFromInputType(input);
            if (SkillTable.GetTableRow(skill)?.GetSkillConditionType() != ESkillConditionType.kSelfInBubble
                || !player.TryGetSkillAvailability(skill, out var wait, out _) || wait > 0)
                continue;
            // The buttons of basic skills look alike, so a player who has to click one sees its picture.
            var (device, name) = (SteeringDevice.Current, I18N.Get(SkillDescriptionTable.GetTableRow(skill)!.Name));
            return DeviceWords.Get(device, "INGAMEUI:MSG_TRAPPED_SKILL", _keys.NameOf(input, device == Device.Pad),
                device == Device.Mouse ? $"{ButtonText.TagOf(button, PictureSize)} {name}" : name);
        }
        return null;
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
            _sound = sounds.PlayAlarm("held");
            _music = sounds.AddBgmVolumeMultiplier(Muffled);
            _effects = sounds.AddEffectVolumeMultiplier(Muffled);
            return;
        }
        _sound?.Stop();
        sounds.RemoveBgmVolumeMultiplier(_music);
        sounds.RemoveEffectVolumeMultiplier(_effects);
    }
}
