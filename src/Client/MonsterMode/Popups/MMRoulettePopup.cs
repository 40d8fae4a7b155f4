/*
 * Shows six prizes on a wheel and turns it to a prize that the caller has already chosen. The
 * constructor fills the slots and the prize text, and the button starts the Spin routine. Spin
 * runs on the host, not on the window, so it can outlive the window and checks for that before it
 * goes on. When the animation reports its end, Spin calls the caller's callback, reveals the text
 * and closes the window after a pause.
 */
using System.Collections;
using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using Kiv.Simulation.MonsterMode;
using Kiv.Tables;
using Kiv.Tables.Items;
using Kiv.Tables.Monster;

namespace Kiv.Client.MonsterMode;

/// <summary>The wheel with six prizes. The prize is already decided before the wheel turns.</summary>
public sealed class MMRoulettePopup : FrozenPopup
{
    private const int Slots = ProxyData_MMRewardRoulette.REWARDS_COUNT;
    private const float PrizeSeconds = 1;

    private readonly ProxyData_MMRewardRoulette _view;

    /// <param name="onStopped">Runs when the wheel stops, which is the moment to grant the prize. The window then names it for a second.</param>
    public MMRoulettePopup(MMRoulettePrompt wheel, Action onStopped) : base(UISlotType.kMMIngame_RewardRoulette)
    {
        _view = Open<ProxyData_MMRewardRoulette>();
        // Zip stops at the shorter list, so surplus entries are not shown and surplus slots stay
        // unfilled.
        foreach (var (slot, prize) in _view.RewardSlots.Zip(wheel.Entries))
            Show(slot.GetProxyData<ProxyData_MMRewardRoulette_SlotEntry>()!, prize);
        _view.ShowSpinButton.Value = true;
        // The text names the prize before the wheel has turned, so it must stay hidden until Spin
        // sets ShowPrize.
        _view.PrizeText.Value = I18N.Format("COMMON:MSG_RECEIVED_LATE", Describe(wheel.Entries[wheel.TargetIndex]));
        _view.SpinRoulette.Value = () => Host.Current.StartRoutine(Spin(wheel.TargetRotationCount, onStopped));
    }

    private static void Show(ProxyData_MMRewardRoulette_SlotEntry slot, StMMRouletteEntry prize)
    {
        slot.RewardText.Value = $"{prize.RewardValue}";
        slot.WithExp.Value = prize.RewardType == ERouletteRewardType.kRedVirirAndExp;
        // An ability or a heal replaces the amount with its name and icon. For money AddOnOf gives
        // 0, and without a row for that the amount stays.
        if (MMAddOnTable.GetTableRow(AddOnOf(prize)) is { } row)
        {
            slot.RewardText.Value = I18N.Get(row.Name);
            slot.RewardIcon.Value = JOVResources.Load<Sprite>(row.IconPath);
        }
    }

    private static string Describe(StMMRouletteEntry prize)
    {
        return prize.RewardType switch
        {
            ERouletteRewardType.kRedVirir => Count(EMoneyType.kRedVirir),
            ERouletteRewardType.kRedVirirAndExp => $"{Count(EMoneyType.kRedVirir)}, {Count(EMoneyType.kExp)}",
            _ => MMAddOnTable.GetTableRow(AddOnOf(prize)) is { } row ? $"{I18N.Get(row.Name)}\n{I18N.Get(row.InGameDescription)}" : "",
        };

        // Money with experience uses the same RewardValue for both: a value of 50 names 50 of
        // each.
        string Count(EMoneyType money) => LateAnswers.NameOf(ItemTable.GetTableRow(money.ToItemID())!, prize.RewardValue);
    }

    private static int AddOnOf(StMMRouletteEntry prize) =>
        prize.RewardType switch { ERouletteRewardType.kAddOn => prize.RewardValue, ERouletteRewardType.kHeal => MMOffers.RouletteHealID, _ => 0 };

    private IEnumerator Spin(float turns, Action onStopped)
    {
        var isTurning = true;
        // Hidden first, so that a second press can't start a second routine on the same wheel.
        _view.ShowSpinButton.Value = false;
        // Set before Play, because the loop below ends only through this callback or when the
        // window is unloaded.
        _view.Animator.OnFinished = () => isTurning = false;
        _view.Animator.SetRotationCount(turns);
        _view.Animator.Play?.Invoke();
        _view.PinAnimator.Play?.Invoke();
        for (var (age, ticks) = (0f, 0); isTurning; age += Host.Current.Clock.UnscaledDelta)
        {
            // If the window goes while the wheel turns, onStopped is not called.
            if (AlreadyUnloaded)
                yield break;
            // Play a tick whenever a border between two prizes passes the pin. The formula is the same as that of the wheel's animation.
            var part = MathF.Min(1, age / _view.Animator.Value);
            // Eases from 0 to 1, and the half makes ticks fall midway between slot centres. With
            // 2.5 turns at half time: 0.5 * 2.5 * 6 + 0.5 = 8 borders passed. Several borders in
            // one frame give one tick.
            var passed = (int)(part * part * (3 - 2 * part) * turns * Slots + 0.5f);
            if (passed > ticks)
                SoundClipController.Instance.PlayFXClip("mm-tick");
            ticks = passed;
            yield return null;
        }
        SoundClipController.Instance.PlayFXClip("jingle-reward");
        onStopped();
        _view.ShowPrize.Value = true;
        yield return Wait.RealSeconds(PrizeSeconds);
        // The answer given by onStopped may already have led to another prompt, whose window
        // replaces this one during the pause.
        if (!AlreadyUnloaded)
            ClosePopup();
    }
}

public sealed class ProxyData_MMRewardRoulette : ProxyData
{
    public const int REWARDS_COUNT = 6;

    [FieldCapacity(REWARDS_COUNT)] public readonly GameControlHolderField[] RewardSlots = Populate<GameControlHolderField>(REWARDS_COUNT);
    public readonly RectTransformAnimatorField Animator = new(), PinAnimator = new();
    public readonly ButtonField SpinRoulette = new();
    public readonly BoolField ShowSpinButton = new(), ShowPrize = new();
    public readonly StringField PrizeText = new();
}

public sealed class ProxyData_MMRewardRoulette_SlotEntry : ProxyData
{
    public readonly SpriteField RewardIcon = new();
    public readonly StringField RewardText = new();
    public readonly BoolField WithExp = new();
}
