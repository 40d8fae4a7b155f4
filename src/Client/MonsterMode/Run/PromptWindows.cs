using Kiv.Client.Widgets;
using Kiv.Simulation.MonsterMode;
using Kiv.Tables;
using Kiv.Tables.Monster;

namespace Kiv.Client.MonsterMode;

/// <summary>Opens the window for the choice that the run waits for, and returns the player's answer to the run.</summary>
internal sealed class PromptWindows(MMRun run, Action<EMoneyType> openShop) : IDisposable
{
    private MMPrompt? _shown;
    private PartialPanelImpl? _window;

    /// <summary>Shows why the server has refused, and asks whether to try again or to leave.</summary>
    public static void OfferRetry(ErrorCode error, Action retry, Action leave) => SharedOkCancelMessagebox.Instance.Add(
        I18N.Get("MM_INGAME:WORD_REFUSED"), error.ConvertToI18N(), retry, leave,
        new() { ConfirmButtonString = I18N.Get("MM_INGAME:WORD_RETRY"), CancelButtonString = I18N.Get("MM_POPUP:WORD_QUIT"), CanClosePopup = false });

    /// <summary>Says what the player loses by ending the run. Empty if the run was free.</summary>
    public static string WarnOfEnd(MMRun run)
    {
        var tickets = run.IsStandAlone ? 0 : MMChaptersTable.GetTableRow(run.Level.Map.Stage.ChapterID)?.RequiredKey ?? 0;
        return tickets > 0 ? I18N.Format("MM_POPUP:MSG_QUIT", tickets) : "";
    }

    public void Update()
    {
        if (_window is { AlreadyUnloaded: false })
            _window.Update();
        if (run.Prompt == _shown)
            return;
        Dispose();
        _shown = run.Prompt;
        _window = _shown == null ? null : Open(_shown);
    }

    public void Dispose()
    {
        if (_window is { AlreadyUnloaded: false })
            _window.Unload();
    }

    private PartialPanelImpl? Open(MMPrompt prompt)
    {
        switch (prompt)
        {
            case MMLevelUpPrompt choice:
                return new MMLevelUpPopup(choice.Level, choice.AddOnIDs, Answer);
            case MMAngelPrompt angel:
                return new MMAngelPopup(angel.AddOnIDs, Answer);
            case MMDevilPrompt devil:
                return new MMDevilPopup(devil.AddOnID, devil.Price, Answer);
            case MMRoulettePrompt wheel:
                return new MMRoulettePopup(wheel, () => Answer(0));
            case MMBlackMarketPrompt:
                return new MMBlackMarketPopup(openShop, () => Answer(0));
            case MMRevivePrompt revive:
                return new MMGameRevivePopup(revive.ReviveCountLeft, run.IsStandAlone, WarnOfEnd(run), () => Answer(0), () => Answer(1));
            case MMRefusalPrompt { CanRetry: true } refusal:
                OfferRetry(refusal.Error, () => Answer(1), () => Answer(0));
                break;
            case MMRefusalPrompt refusal:
                SharedOkMessageBox.Instance.Add(refusal.Error.ConvertToI18N(), () => Answer(0));
                break;
        }
        return null;

        // The window closes itself after the answer. The wheel of prizes stays open a little longer.
        void Answer(int index)
        {
            _shown = null;
            if (run.Prompt == prompt)
                run.Answer(index);
        }
    }
}
