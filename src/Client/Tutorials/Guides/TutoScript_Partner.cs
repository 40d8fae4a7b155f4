using System.Collections;

namespace Kiv.Client.Tutorials;

/// <summary>Explains the tab for the player's partner. The player's profile must be open when this guide starts.</summary>
[TutorialOrder(ETutorialType.kGuidePartner, 0, StageEnum.kLobby)]
internal sealed class TutoScript_Partner : GuideScript
{
    private static bool IsProfileOpened => KivUIs.Instance.GetSlotStatus(UISlotType.kProfile_FrameWnd) == UISlotStatus.kLoadedAndActive;

    protected override IEnumerator MainRoutine()
    {
        var friends = DataManager.Friend.CustomData;
        if (DataManager.Maintenance.IsAvailableContent(MaintenanceContent.MC_PROFILE) && friends.PartnerInfo.Value == null)
        {
            yield return Await(static () => IsProfileOpened);
            if (!IsProfileOpened)
                yield break;
            yield return UICon.Click("ToggleBtn_03", new() { OnClick = static () => SoundClipController.Instance.PlayFXClip("btn_positive") });
            // The text is below the control, so that it doesn't cover the tabs.
            yield return Read(UICon.FocusToUI("PROFILE_PARTNER", "GUIDE:MSG_PARTNER_CONTENTS_02",
                new() { TouchMsgDelay = 5, BoxPosition = EHelpBoxPosition.kCenter, BoxOffset = new(0, -130), WithSound = false }));
            if (!friends.HasAnyProposeSent)
                yield return Read(UICon.FocusToUI("PROFILE_PARTNER_REQUEST", "GUIDE:MSG_PARTNER_CONTENTS_03", new() { WithTouchMsg = false }));
        }
        yield return ReportClear();
    }
}
