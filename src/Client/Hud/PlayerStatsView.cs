/*
 * Copies the state of one player into the stats view every frame. Update asks getTarget whom to
 * show; when that is another player, Show redraws portrait and colours and forgets the remembered
 * levels. The stats are compared with what was last shown, so that text and animation change only
 * when needed, while abilities, bad effects and pet are simply written again.
 */
using Kiv.Common;
using Kiv.Simulation.Board;
using Kiv.Simulation.Players;
using Kiv.Tables.Skills;

namespace Kiv.Client.Hud;

/// <summary>Keeps the portrait and the values beside it in step with one player.</summary>
public sealed class PlayerStatsView
{
    private static readonly Color Normal = Color.Parse("#22304D");
    private static readonly Color Highest = Color.Parse("#D9730D");

    private readonly ProxyData_IngameStatsView _model;
    private readonly Func<Player?> _getTarget;
    /// <summary>
    /// Indexed by EStatType, so the kinds shown must have the values 0 to 2. The default (0, 0)
    /// means nothing shown yet.
    /// </summary>
    private readonly (int Level, int Highest)[] _shown = new (int, int)[3];
    /// <summary>
    /// Keyed by description and kept between frames only to be reused. It holds the order in which
    /// kinds were first met, which decides their places in the view.
    /// </summary>
    private readonly OrderedDictionary<int, (int Skill, float Left)> _badEffects = [];
    private Player? _player;

    public PlayerStatsView(ProxyData_IngameStatsView model, Func<Player?> getTarget) => (_model, _getTarget) = (model, getTarget);

    /// <summary>Once a frame, after the match.</summary>
    public void Update()
    {
        // Without a target the view keeps showing the last player.
        if (_getTarget() is not { } player)
            return;
        if (player != _player)
            Show(player);
        ShowStat(ProxyData_IngameStatsView.EStatType.kBubbleCount, player.BubbleStatLevel, player.MaxBubbleLevel);
        ShowStat(ProxyData_IngameStatsView.EStatType.kBubblePower, player.PowerStatLevel, player.MaxPowerLevel);
        ShowStat(ProxyData_IngameStatsView.EStatType.kSpeed, player.SpeedStatLevel, player.MaxSpeedLevel);
        ShowAbility(0, player.CanKick, player);
        ShowAbility(1, player.CanThrow, player);
        ShowBadEffects(player);
        ShowPet(player);
    }

    private void ShowAbility(int index, bool has, Player player)
    {
        _model.Abilities[index].Shown.Value = has;
        // Locked while riding: any vehicle but the EmptyVehicle.
        _model.Abilities[index].Locked.Value = player.Riding is not EmptyVehicle;
    }

    /// <summary>Each kind once, with the longest time it still lasts.</summary>
    private void ShowBadEffects(Player player)
    {
        _badEffects.Clear();
        foreach (var container in player.AbnormalityContainers)
        {
            var description = SkillTable.GetTableRow(container.FromSkillId)?.SkillDescriptionID ?? 0;
            var left = container.ExpireTimestamp * 0.001f - player.CoreLogic!.CurrentTime;
            // Two skills that share a description make one icon: with 2 and 5 seconds left it
            // shows 5. Skills without a row or description have 0 and are left out, as are effects
            // that have run out.
            if (container.FromSkillBuffGoodness == EBuffGoodness.kBad && left > 0 && description > 0)
                _badEffects[description] = (container.FromSkillId, Math.Max(left, _badEffects.GetValueOrDefault(description).Left));
        }
        // There are only as many places as views; further effects aren't shown.
        for (var i = 0; i < _model.DebuffViews.Length; i++)
        {
            var view = _model.DebuffViews[i];
            view.Shown.Value = i < _badEffects.Count;
            if (!view.Shown)
                continue;
            var (skill, left) = _badEffects.GetAt(i).Value;
            view.Icon.Value = Pictures.Skill(skill);
            // Rounded, not cut: 2.6 shows as 3.
            view.Seconds.Value = $"{left:F0}";
        }
    }

    private void ShowPet(Player player)
    {
        _model.PetShown.Value = player.PetID != null;
        if (player.PetID is not { } pet)
            return;
        _model.PetIcon.Value = Pictures.Pet(pet);
        // The count left is held to the maximum, so 4 of 3 reads 3/3. A pet without skill uses
        // gets an empty text.
        _model.PetSkills.Value = player.PetSkillCountMax > 0 ? $"{Math.Min(player.PetSkillCountLeft, player.PetSkillCountMax)}/{player.PetSkillCountMax}" : "";
    }

    private void Show(Player player)
    {
        _player = player;
        // Makes ShowStat write the new player's levels afresh, and without the animation, as
        // nobody gained anything.
        Array.Clear(_shown);
        var color = HudToken.GetColor(player.Team);
        _model.Frame.Value = Pictures.Hud($"portrait_{color}");
        _model.Portrait.Value = Pictures.Head(player.CharacterType, color);
        _model.TeamSign.Value = Pictures.Hud($"portrait_{color}_sign");
    }

    private void ShowStat(ProxyData_IngameStatsView.EStatType type, int level, int highest)
    {
        // A level above its maximum is shown as the maximum, and so in the Highest colour.
        level = Math.Min(level, highest);
        // By reference, so that the assignment at the end lands in the array.
        ref var shown = ref _shown[(int)type];
        if (shown == (level, highest))
            return;
        var stat = _model.Stats[(int)type];
        stat.Value.Value = $"{level}";
        stat.Value.ColorValue = level == highest ? Highest : Normal;
        // Going from (3, 7) to (4, 7) plays the animation. From (3, 7) to (3, 8) only text and
        // colour are written, and a first showing stays still.
        if (shown != default && shown.Level != level)
            stat.Animator.SendTriggerCondition("Changed");
        shown = (level, highest);
    }
}
