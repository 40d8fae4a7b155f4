/*
 * Opens the four kinds of boxes that lessons use and writes each fitting text into them, in each
 * language on offer, looking for flaws after every change. The texts of the speech table go to the
 * speech box; the rest are sorted to their boxes by patterns on their keys. Try does the work for
 * one box and returns its flaws.
 */
using System.Text.RegularExpressions;
using Kiv.Client.Tutorials;
using Kiv.Client.Ui;
using Kiv.Tables.Guides;
using Kiv.Tables.Texts;

namespace Kiv.Journeys.Tutorials;

/// <summary>Shows each text of the lessons in its box in every language, since lessons are played only in English.</summary>
internal static partial class LessonTextJourneys
{
    [Journey("Tutorials", Width = 1280, Height = 960)]
    private static void Every_line_task_and_page_fits_its_box_in_every_language(Driver game)
    {
        game.Prepare();
        game.ShootsNewScreens = false;
        var spoken = SpeechTableTable.Get()!.Rows.Select(static row => row.I18NKEY).ToList();
        // Spoken lines are taken out here, so that no pattern below sends them to a second box.
        var others = I18NAllTable.Get()!.Rows.Select(static row => row.Key).Except(spoken).ToList();
        List<string> flaws =
        [
            .. Try<ProxyData_SpeechUI>(UISlotType.kGuide_SpeechUI, spoken, static box => box.SpeechContent),
            .. Try<ProxyData_GuidePopupBase>(UISlotType.kGuide_GuidePopup, others.Where(key => Page().IsMatch(key)), static box => box.GuideContent),
            .. Try<ProxyData_TutorialUI>(UISlotType.kTutorial_Main, others.Where(key => Task().IsMatch(key)), static box =>
            {
                // The text sits in a part that has to be switched on before it can be looked at.
                // The guide's text box below needs the same.
                box.ObjectiveActive.Value = true;
                return box.Objective;
            }),
            .. Try<ProxyData_GuideTextbox>(UISlotType.kGuide_GuideTextbox, others.Where(key => GuideTask().IsMatch(key)), static box =>
            {
                box.EnableTextBoxRoot.Value = true;
                return box.GuideText;
            }),
        ];
        // All flaws are joined into one text, so a single failure lists every one of them.
        game.Equal("", string.Join('\n', flaws));

        // The box is opened once and reused. Each text gets a frame to be laid out before it is
        // examined, and the former language is put back before the next box is tried.
        List<string> Try<T>(UISlotType slot, IEnumerable<string> keys, Func<T, ProxyData.StringField> open) where T : ProxyData, new()
        {
            var box = KivUIs.Instance.Open<T>(slot);
            var (words, before, found) = (open(box), I18N.Locale, new List<string>());
            game.Run(1);
            foreach (var locale in Enum.GetValues<I18N.Localization>().Where(IsOffered))
            {
                I18N.Locale = locale;
                foreach (var key in keys)
                {
                    words.Value = TutorialKeys.Text(key);
                    game.Run();
                    found.AddRange(Looks.FindTextFlaws(KivUIs.Instance.GetSlotFromAllBones(slot)!.Object).Select(flaw => $"{key}, {locale}: {flaw}"));
                }
            }
            I18N.Locale = before;
            KivUIs.Instance.UnloadUI(box);
            return found;
        }
    }

    private static bool IsOffered(I18N.Localization locale) => locale != I18N.Localization.kMaxLocal && !I18N.IsDeprecated(locale);

    /// <summary>
    /// TUTORIAL_1:POPUP_1_TITLE doesn't match, because DESC or SCRIPT must follow POPUP_.
    /// </summary>
    [GeneratedRegex(@"^TUTORIAL\w*:POPUP_.*(DESC|SCRIPT)")]
    private static partial Regex Page();

    [GeneratedRegex(@"^(TRAINING:MSG|TUTORIAL\w*:(MISSION|SCRIPT)|BEGINNER:MSG)_")]
    private static partial Regex Task();

    /// <summary>
    /// Overlaps with Task: TUTORIAL:MISSION_MOVE matches both and is tried in both boxes.
    /// </summary>
    [GeneratedRegex(@"^(TUTORIAL|GUIDE\w*):(MISSION|MSG_NARATION|MSG_MATCHROOM)_")]
    private static partial Regex GuideTask();
}
