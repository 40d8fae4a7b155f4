using System.Collections;
using Kiv.Client.Growth;
using Kiv.Engine.Ui;

namespace Kiv.Client.Tutorials;

/// <summary>
/// Teaches how to get the skill Shockwave from pieces, and equips it. Then it opens the training for this skill. The guide is cleared at the
/// end of the training.
/// </summary>
[TutorialOrder(ETutorialType.kGuideGainSkillAndTrainingMenu, 0, StageEnum.kLobby)]
internal sealed class TutoScript_GuideGainSkill_Lobby : GuideScript
{
    private const int Shockwave = 1003011;

    private static bool HasSkill => DataManager.Inventory.HasSuperSkill(Shockwave);

    protected override IEnumerator MainRoutine()
    {
        UICon.UnblockTouch();
        if (Lobby.GetStageImpl<StageImplDetailedSkill>() is not { IsVisible: true })
        {
            yield return Speak("GUIDE:MSG_SKILL_GET_01");
            yield return UICon.Click("Button_Skill");
        }
        yield return Speak("GUIDE:MSG_SKILL_GET_02", "GUIDE:MSG_SKILL_GET_03");
        yield return ClickRow("SuperSkillScrollView", Shockwave);
        if (!HasSkill && new DetailSkillItemData(Shockwave, isSuper: true).IsUpgradable)
            yield return Obtain();
        if (!HasSkill)
        {
            yield return ReportClear();
            yield return ClickBack();
            yield break;
        }
        using (UICon.ShowGuideTextbox("GUIDE:MISSION_TRAINING_01"))
            yield return UICon.Click("GoTrainingRoomBtn_Money");
    }

    private IEnumerator Obtain()
    {
        yield return UICon.Click("UpgradeBtn");
        yield return UICon.Click("ButtonGet");
        // The show of the new skill has its own way to skip it.
        UISlotType.kGuide_Leave.inactivate();
        yield return Pause(4);
        UISlotType.kGuide_Leave.Activate();
        yield return Await(static () => HasSkill);
        if (!HasSkill)
            yield break;
        yield return Equip();
        Track("A06. Guide_SKILL_GET_Shockwave");
        yield return UICon.Click("Button_OK_UpgradeResult");
    }

    private IEnumerator Equip()
    {
        var (armed, isAnswered) = (DataManager.Inventory.CustomData.AccountEquippedSkill.Value, false);
        var request = new CSSkillUpdate { skills = new() { super_skill = Shockwave, skills = { armed.BasicSkill1, armed.BasicSkill2 } } };
        KivGameServerManager.Instance.SendCSSCSkillUpdate(request, _ => isAnswered = true);
        yield return Await(() => isAnswered);
    }
}

[TutorialOrder(ETutorialType.kGuideGainSkillAndTrainingMenu, 1, StageEnum.kLobby)]
internal sealed class TutoScript_GuideGainSkill_TrainingMenu : GuideScript
{
    protected override IEnumerator MainRoutine()
    {
        if (Manager.IsTutorialCleared(TutorialType))
            yield break;
        yield return Pause(1);
        yield return Read(UICon.ShowGuideTextbox("GUIDE:MISSION_TRAINING_02", blockTouch: true, isSpoken: true));
        yield return UICon.Prompt("GUIDE:MISSION_TRAINING_03", UICon.Click("TrainingBtn_Money", new() { AllowOriginalLogic = false }));
        // A training can't start while a guide is running, so the guide must be stopped before the button is pressed.
        Manager.StopCurrentTutorial();
        TutorialController_UI.Find("TrainingBtn_Money")?.Get<Button>()!.OnSubmit();
    }
}
