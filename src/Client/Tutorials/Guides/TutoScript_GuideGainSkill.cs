using System.Collections;
using Kiv.Client.Growth;
using Kiv.Engine.Ui;

namespace Kiv.Client.Tutorials;

/// <summary>
/// Teaches how to get the skill Shockwave from pieces and how to equip it. Then it opens the training for this skill. The guide is cleared
/// at the end of the training.
/// </summary>
[TutorialOrder(ETutorialType.kGuideGainSkillAndTrainingMenu, 0, StageEnum.kLobby)]
internal sealed class TutoScript_GuideGainSkill_Lobby : GuideScript
{
    private const int Shockwave = 1003011;
    private const float SecondsToEnjoy = 2;

    private static bool HasSkill => DataManager.Inventory.HasSuperSkill(Shockwave);

    protected override IEnumerator MainRoutine()
    {
        UICon.UnblockTouch();
        using (UICon.SayMeanwhile("GUIDE:MSG_SKILL_GET_01"))
            yield return UICon.Click("Button_Skill");
        yield return SetTargetRow("SuperSkillScrollView", Shockwave);
        yield return UICon.ClickForPlayer();
        if (!HasSkill && new DetailSkillItemData(Shockwave, isSuper: true).IsUpgradable)
            yield return Obtain();
        if (!HasSkill)
        {
            yield return ReportClear();
            yield return ClickBack();
            yield break;
        }
        using (UICon.SayMeanwhile("GUIDE:MISSION_TRAINING_01", "GUIDE:MISSION_TRAINING_02"))
            yield return UICon.Click("GoTrainingRoomBtn_Money");
    }

    private IEnumerator Obtain()
    {
        using (UICon.SayMeanwhile("GUIDE:MSG_SKILL_GET_02", "GUIDE:MSG_SKILL_GET_03"))
            yield return UICon.Click("UpgradeBtn");
        yield return UICon.SetTargetButton("ButtonGet");
        yield return UICon.ClickForPlayer();
        yield return Pause(4);
        yield return Await(static () => HasSkill);
        if (!HasSkill)
            yield break;
        var (armed, isAnswered) = (DataManager.Inventory.CustomData.AccountEquippedSkill.Value, false);
        var request = new CSSkillUpdate { skills = new() { super_skill = Shockwave, skills = { armed.BasicSkill1, armed.BasicSkill2 } } };
        KivGameServerManager.Instance.SendCSSCSkillUpdate(request, _ => isAnswered = true);
        yield return Await(() => isAnswered);
        Track("A06. Guide_SKILL_GET_Shockwave");
        yield return UICon.SetTargetButton("Button_OK_UpgradeResult");
        yield return UICon.ClickForPlayer(SecondsToEnjoy);
    }
}

[TutorialOrder(ETutorialType.kGuideGainSkillAndTrainingMenu, 1, StageEnum.kLobby)]
internal sealed class TutoScript_GuideGainSkill_TrainingMenu : GuideScript
{
    private const float SecondsToSeeTheMenu = 2.5f;

    protected override IEnumerator MainRoutine()
    {
        if (Manager.IsTutorialCleared(TutorialType))
            yield break;
        using (UICon.ShowGuideTextbox("GUIDE:MISSION_TRAINING_03", isSpoken: true))
        {
            yield return UICon.SetTargetButton("TrainingBtn_Money", new() { AllowOriginalLogic = false });
            yield return UICon.ClickForPlayer(SecondsToSeeTheMenu);
        }
        // A training can't start while a guide is running, so the guide must be stopped before the button is pressed.
        Manager.StopCurrentTutorial();
        TutorialController_UI.Find("TrainingBtn_Money")?.Get<Button>()!.OnSubmit();
    }
}
