using Kiv.Engine.Drawing;
using Kiv.Simulation.Board;
using Kiv.Simulation.Players;
using Kiv.Tables.Skills;
using static Kiv.Client.Match.ProxyData_IngameStatsView;

namespace Kiv.Client.Match;

/// <summary>Shows the portrait and the stats of one player and keeps them up to date.</summary>
public sealed class PlayerStatsView(ProxyData_IngameStatsView model, Func<Player?> getTarget, MatchView view) : IDisposable
{
    private const string KICK_SPRITE_PATH = "UI/JOVScenes/InGame/image/slice/ingame_icon_kick";
    private const string THROW_SPIRTE_PATH = "UI/JOVScenes/InGame/image/slice/ingame_icon_throw";

    private readonly int?[] _shown = new int?[3];
    private readonly List<string> _abilities = [];
    private readonly OrderedDictionary<int, (int Skill, float Left)> _badEffects = [];
    private (Player Player, int Character, int Color, bool IsHunter) _portrait;
    private (Player Player, uint Stamp) _iconsOf;
    private (int Pet, int Left, int Most) _pet;
    private DressedHead? _head;

    public Sprite? Portrait => model.Portrait;

    /// <summary>Call this once a frame, after the match has been updated.</summary>
    public void Update()
    {
        if (getTarget() is not { } player)
            return;
        ShowPortrait(player);
        ShowIcons(player);
        // A player who comes back has all levels for a few seconds, too. The rows don't show these, because nothing would explain why they fall.
        ShowStat(EStatType.kBubbleCount, player.BubbleStatLevel, player.MaxBubbleLevel, player.IsFixed(EBuffType.kFixBubbleMinOrMax, toMaximum: true));
        ShowStat(EStatType.kBubblePower, player.PowerStatLevel, player.MaxPowerLevel, player.IsFixed(EBuffType.kFixPowerMinOrMax, toMaximum: true));
        ShowStat(EStatType.kSpeed, player.SpeedStatLevel, player.MaxSpeedLevel, player.IsFixed(EBuffType.kFixSpeedMinOrMax, toMaximum: true));
        ShowAbilities(player);
        ShowBadEffects(player);
        ShowPet(player);
    }

    public void Dispose() => _head?.Dispose();

    private void ShowAbilities(Player player)
    {
        Note(player.CanKick, KICK_SPRITE_PATH);
        Note(player.CanThrow, THROW_SPIRTE_PATH);
        for (var i = 0; i < model.Abilities.Length; i++)
        {
            var view = model.Abilities[i];
            view.Shown.Value = i < _abilities.Count;
            view.Locked.Value = player.Riding is not EmptyVehicle;
            if (view.Shown)
                view.Icon.Value = JOVResources.Load<Sprite>(_abilities[i]);
        }

        void Note(bool has, string icon)
        {
            if (!has)
                _abilities.Remove(icon);
            else if (!_abilities.Contains(icon))
                _abilities.Add(icon);
        }
    }

    /// <summary>
    /// Shows each kind of bad effect once. If a kind affects the player several times, the longest remaining time counts.
    /// </summary>
    private void ShowBadEffects(Player player)
    {
        _badEffects.Clear();
        foreach (var container in player.AbnormalityContainers)
        {
            var description = SkillTable.GetTableRow(container.FromSkillId)?.SkillDescriptionID ?? 0;
            var left = container.ExpireTimestamp * 0.001f - player.CoreLogic!.CurrentTime;
            if (container.FromSkillBuffGoodness == EBuffGoodness.kBad && left > 0 && description > 0)
                _badEffects[description] = (container.FromSkillId, Math.Max(left, _badEffects.GetValueOrDefault(description).Left));
        }
        for (var i = 0; i < model.DebuffViews.Length; i++)
        {
            var view = model.DebuffViews[i];
            view.Shown.Value = i < _badEffects.Count;
            if (!view.Shown)
                continue;
            var (skill, left) = _badEffects.GetAt(i).Value;
            view.Icon.Value = Pictures.Skill(skill);
            view.Seconds.Value = $"{MathF.Ceiling(left)}";
        }
    }

    private void ShowPet(Player player)
    {
        model.PetShown.Value = player.PetID != null;
        if (player.PetID is not { } pet || _pet == (pet, player.PetSkillCountLeft, player.PetSkillCountMax))
            return;
        _pet = (pet, player.PetSkillCountLeft, player.PetSkillCountMax);
        model.PetIcon.Value = Pictures.Pet(pet);
        Light(model.PetSkills, _pet.Left, _pet.Most);
    }

    /// <summary>Shows the portrait of the player's character. A player who became a hunter wears the crab suit there too.</summary>
    private void ShowPortrait(Player player)
    {
        var portrait = (player, player.CharacterType, view.ColorOf(player), player.HasZombiePolymorphBuff);
        if (portrait == _portrait)
            return;
        if (player != _portrait.Player)
        {
            Array.Clear(_shown);
            _abilities.Clear();
        }
        _portrait = portrait;
        model.Frame.Value = Pictures.PortraitFrame(_portrait.Color);
        _head?.Dispose();
        _head = _portrait.IsHunter
            ? DressedHead.DrawHunter(view.Host, _portrait.Character, _portrait.Color)
            : DressedHead.Draw(view.Host, _portrait.Character, view.FindSlot(player.UID)?.PartIDs ?? [], _portrait.Color);
        model.Portrait.Value = _head?.Picture ?? Pictures.Head(_portrait.Character, _portrait.Color);
        model.TeamSign.Value = Pictures.TeamSign(_portrait.Color);
    }

    private void ShowIcons(Player player)
    {
        if (_iconsOf == (player, player.LastRefreshedAbnormalityTimestamp))
            return;
        _iconsOf = (player, player.LastRefreshedAbnormalityTimestamp);
        var icons = player.GetStatIcons();
        foreach (var (stat, icon) in model.Stats.Zip([icons.Bubble, icons.Power, icons.Speed]))
        {
            stat.Icon.Value = Pictures.StatIcon(icon.Name) ?? stat.Icon.Value;
            stat.BuffAnimator.SendCondition("StatsView_Icon_Buff", icon.IsAnimated);
        }
    }

    /// <summary>A new maximum appears with the next change of the level.</summary>
    private void ShowStat(EStatType type, int level, int highest, bool isFull)
    {
        level = isFull ? highest : Math.Min(level, highest);
        ref var shown = ref _shown[(int)type];
        if (shown == level)
            return;
        var stat = model.Stats[(int)type];
        Light(stat.Lamps, level, highest);
        stat.IsMax.Value = level == highest;
        stat.Animator.SendTriggerCondition("Changed");
        shown = level;
    }

    private static void Light(ProxyData_IngameStatsView.Lamp[] lamps, int lit, int most)
    {
        for (var i = 0; i < lamps.Length; i++)
            (lamps[i].Shown.Value, lamps[i].Lit.Value) = (i < most, i < lit);
    }
}
