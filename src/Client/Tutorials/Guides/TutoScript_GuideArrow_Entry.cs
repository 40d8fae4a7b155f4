using System.Collections;

namespace Kiv.Client.Tutorials;

/// <summary>Explains the skill that can reach trapped players from a distance.</summary>
[TutorialOrder(ETutorialType.kGuideArrow, 0, StageEnum.kLobby)]
internal sealed class TutoScript_GuideArrow_Entry : GuideScript
{
    protected override IEnumerator MainRoutine()
    {
        UICon.UnblockTouch();
        yield return Speak("GUIDE:MSG_GAME_ITEM_01");
        yield return UICon.ShowGuidePopup(new StGuidePopupContents("TUTORIAL:POPUP_TITLE_ARROW", "TUTORIAL:POPUP_DESC_ARROW", "Skillitem_arrow", 1.5f));
        yield return ReportClear();
    }
}
