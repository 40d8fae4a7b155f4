/*
 * Keeps the hero's and the boss's values on the run's UI up to date. The constructor opens the UI
 * slot and fills in the pause button and the portrait, Update copies the current state of the
 * level, and Dispose releases the drawn head and unloads the slot. Labels are rewritten only when
 * the values remembered in _hero and _boss change, while the experience slider moves step by step.
 */
using Kiv.Client.Figures;
using Kiv.Client.Match;
using Kiv.Engine.Drawing;
using Kiv.Simulation.MonsterMode;
using Kiv.Tables.Characters;

namespace Kiv.Client.MonsterMode;

/// <summary>Shows the health, the level and the money of the run, and the boss's health.</summary>
public sealed class MMInfoBar : IDisposable
{
    /// <summary>How fast the bar grows, in bar lengths per second.</summary>
    private const float ExpSpeed = 0.5125f;

    private readonly DressedHead? _head;
    /// <summary>
    /// These start values match no living hero, so the first Update fills in the labels.
    /// </summary>
    private (int HP, int MaxHP, int Level, int Virir) _hero = (-1, 0, 0, 0);
    private (MMMonster? Monster, int HP) _boss;

    public MMInfoBar(Host host, MMPlayer hero, Action pause)
    {
        View = KivUIs.Instance.Open<ProxyData_MMInGameInfoUI>(UISlotType.kMMIngameInfoUI);
        View.PauseButton.Value = pause;
        View.PauseButtonActivation.Value = true;
        View.ActiveLevelInfo.Value = true;
        var paint = HeroView.GetPaint(hero) ?? JOVPartedMesh.SYMBOL_ORIGIN_COLOR;
        _head = DressedHead.Draw(host, hero.CharacterID, hero.CharacterDecorations, paint);
        View.PlayerImage.Value = _head?.Picture ?? Pictures.Head(hero.CharacterID, paint);
    }

    public ProxyData_MMInGameInfoUI View { get; }

    public void Update(float delta, MMGameLevel level)
    {
        var hero = level.Player;
        // The slider climbs slowly but falls at once: from 0.2, a delta of 0.1 takes it to
        // 0.25125, but if the ratio drops to 0.1, it jumps there.
        View.ExpSlider.Value = MathF.Min(View.ExpSlider + delta * ExpSpeed, hero.ExpInRatio);
        if (_hero != (_hero = (hero.HP, hero.MaxHP, hero.Level, level.Run.Context.RedVirir)))
        {
            View.HpSlider.Value = MMOverHeadView.ShareOf(hero.HP, hero.MaxHP);
            View.HpSliderLabel.Value = $"{hero.HP}/{hero.MaxHP}";
            View.ExpSliderLabel.Value = I18N.Format("MM:WORD_LEVEL", _hero.Level);
            View.Virir.Value = $"{_hero.Virir}";
        }
        ShowBoss(level.BossMonster);
    }

    public void Dispose()
    {
        _head?.Dispose();
        KivUIs.Instance.UnloadUI(UISlotType.kMMIngameInfoUI);
    }

    private void ShowBoss(MMMonster? boss)
    {
        View.ActiveBossInfo.Value = boss != null;
        if (boss == null || _boss == (boss, boss.HP))
            return;
        // A hit changes only the HP, so the portrait is loaded again only for another monster.
        if (boss != _boss.Monster)
            View.BossImage.Value = JOVResources.Load<Sprite>($"MonsterMode/Portraits/{ModelsTable.GetTableRow(boss.Row.ModelID)?.Name}");
        _boss = (boss, boss.HP);
        View.BossHpSlider.Value = MMOverHeadView.ShareOf(boss.HP, boss.MaxHP);
        View.BossHpLabel.Value = $"{boss.HP}/{boss.MaxHP}";
    }
}
