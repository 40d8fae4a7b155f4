using System.Collections;
using Kiv.Client.Growth;
using Kiv.Client.Platform;
using Kiv.Tables.Characters;

namespace Kiv.Client.Tutorials;

/// <summary>Teaches how to get a second character from pieces. The characters' screen must be open when this guide starts.</summary>
[TutorialOrder(ETutorialType.kGuideChangeCharacter, 0, StageEnum.kLobby)]
internal sealed class TutoScript_GuideChangeCharacter : GuideScript
{
    private const int Pemmo = (int)ECharacterIds.kPemmo, Vop = (int)ECharacterIds.kVop;

    private static bool IsChangeCharacterOpened => Lobby.GetStageImpl<StageImplChangeCharacter>() is { IsVisible: true };

    protected override IEnumerator MainRoutine()
    {
        if (DataManager.Characters.IsAvailableCharacter(Vop))
        {
            yield return ReportClear();
            yield break;
        }
        yield return Await(static () => IsChangeCharacterOpened);
        if (!IsChangeCharacterOpened)
            yield break;
        yield return Read(UICon.ShowGuideTextbox("GUIDE:MISSION_CHARACTER_02", blockTouch: true));
        if (DataManager.Characters.GetCharacterInfo(Vop) is { IsAcquirable: true })
        {
            yield return Obtain();
            yield return Choose();
        }
        yield return ClickBack();
        yield return ReportClear();
    }

    private IEnumerator Obtain()
    {
        yield return ClickRow("CharacterScrollView", Vop);
        yield return UICon.Click("UpgradeBtn");
        yield return UICon.Click("ButtonGet");
        QdAdsWrapper.TrackingEvent("03_Tutorial");
        yield return Pause(1.25f);
        yield return UICon.Click("OkButton");
    }

    private IEnumerator Choose()
    {
        yield return Read(UICon.FocusToUI("CHARACTER_STAT_INFO", "GUIDE:MISSION_CHARACTER_04", new() { WithTouchMsg = false, WithSound = false }));
        yield return Read(UICon.FocusToUI("CHARACTER_SCROLLVIEW", "GUIDE:MISSION_CHARACTER_05", new() { WithTouchMsg = false }));
        using var text = UICon.ShowGuideTextbox("GUIDE:MISSION_CHARACTER_06", isSpoken: true);
        yield return SetTargetRow("CharacterScrollView", Pemmo, new() { IsArrow = true });
        yield return SetTargetRow("CharacterScrollView", Vop, new() { IsArrow = true });
        yield return UICon.WaitForTargetButtonClicked();
        // The screen can't be closed until the server has accepted the new character.
        yield return Await(static () => !Net.KivGameServerManager.Instance.IsWaitingReply);
    }
}
