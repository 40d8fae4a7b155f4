/*
 * Plays the opening of a box, then offers its rewards and the next box. Show fills the proxy and
 * starts Play, which runs again if the player skips. The popup owns heldRankUps from its creation
 * and releases it in Unload, so a way of closing that bypasses Unload would keep the rank-ups
 * held.
 */
using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using Kiv.Tables.Economy.Events;

namespace Kiv.Client.Events;

/// <summary>Shows how a box opens, and offers the next box of the same slot.</summary>
public sealed class StageImplBoxOpenPopup(
    BoxCenterTable.BoxCenterData row, List<PbAddedItem> rewards, bool isQuick, Action<StageImplBoxOpenPopup> openNext, IDisposable heldRankUps)
    : PopupImpl<AllowBackBtn>(UISlotType.kBoxManagement_BoxOpenPopUp)
{
    private static readonly string[] Sounds = ["boxopen_timetype", "boxopen_starttype", "boxopen_lvuptype"];

    private AudioPlayInfo? _sound;

    public override void Show()
    {
        Load();
        base.Show();
        var view = (ProxyDataBoxOpenPopUp)ProxyRef!;
        view.ClosedBox.Value = JOVResources.Load<Sprite>(row.CloseEyeSprite);
        view.OpenBox.Value = JOVResources.Load<Sprite>(row.OpenEyeSprite);
        view.ResultItemList.Value = [.. rewards.Select(added => MailRewardSlotScrollItemData.Create(added.item))];
        view.NextButtonActive.Value = DataManager.BoxCenter.GetBoxSlot(row.Id) is { BoxCount: > 0, OpenCondition.IsSatisfied: true };
        view.OKButton.Value = Unload;
        // This popup stays open and is handed on, so that OpenBox can close it when the next box's
        // reply arrives.
        view.NextButton.Value = () => openNext(this);
        view.SkipButton.Value = () => Play(view, skips: true);
        Play(view, isQuick);
    }

    public override void Unload()
    {
        _sound?.Stop();
        base.Unload();
        heldRankUps.Dispose();
    }

    private void Play(ProxyDataBoxOpenPopUp view, bool skips)
    {
        _sound?.Stop();
        // RenderingType counts from 1, so 2 plays boxopen_starttype. A type outside 1 to 3 gets no
        // sound name, while the animation below uses the nearest valid type, so 5 becomes 3.
        _sound = SoundClipController.Instance.PlayFXClip(skips ? "box_openskip" : Sounds.ElementAtOrDefault(row.RenderingType - 1));
        if (skips)
            view.Animator.SendTriggerCondition("NextBoxOpen");
        else
            view.Animator.SendCondition("BoxType", Math.Clamp(row.RenderingType, 1, Sounds.Length));
    }
}

public sealed class ProxyDataBoxOpenPopUp : ProxyData
{
    public readonly SpriteField ClosedBox = new(), OpenBox = new();
    public readonly ItemDataListField ResultItemList = new();
    public readonly ButtonField OKButton = new(), NextButton = new(), SkipButton = new();
    public readonly BoolField NextButtonActive = new();
    public readonly AnimatorField Animator = new();
}
