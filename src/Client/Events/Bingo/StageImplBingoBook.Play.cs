/*
 * Takes a chosen cell through its minigame, or through a clear ticket, and reports the outcome to
 * the server. For a played game, the start event requests the play and stores the server's token,
 * the finish event records the outcome, and OnOpened sends the report when the bingo screen opens
 * again. A clear ticket goes through the same request and report without leaving the screen. Both
 * ways share _cellIndex, _isCleared and _enterKey. While a report is under way the touch blocker
 * is on, so that no click can change the cell.
 */
using System.Collections;
using Kiv.Client.Minigames;
using Kiv.Client.Widgets;
using Kiv.Tables.Economy.Events;

namespace Kiv.Client.Events;

// Leads from a cell to its minigame and back.
public sealed partial class StageImplBingoBook
{
    /// <summary>
    /// Set by a click and still needed after the game, for the report, the retry and the stamp
    /// animation.
    /// </summary>
    private int _cellIndex;
    private bool _isCleared;

    /// <summary>The server's token for a game whose result hasn't been sent yet; null if there is none.</summary>
    private string? _enterKey;

    /// <summary>
    /// Depends on _cellIndex and on the chosen difficulty. It is null if the table has no such
    /// game, and a click on the cell then does nothing.
    /// </summary>
    private BingoGameTable.BingoGameData? Game => BingoGameTable.GetTableRow(CurrentBoard!.board[_cellIndex].game_id);

    /// <summary>
    /// Reading this has a side effect: without a key, it also tells the player so. Read it once per
    /// attempt.
    /// </summary>
    private bool HasKey
    {
        get
        {
            if (_info!.ticket_count < 1)
                Toast("BINGO:MSG_INSUFFICIENT_KEY");
            return _info.ticket_count > 0;
        }
    }

    private void OnClickBingoCell(int index)
    {
        // Must come first, because Game looks up the cell through this index.
        _cellIndex = index;
        if (CurrentBoard!.board[index] is { is_cleared: false } cell && Game is { } game)
            Own(new PopupImplBingoDetail(game, Difficulty, cell.bonus_factor, GotoMinigame, PlayThenClear)).Show();
    }

    private void GotoMinigame()
    {
        if (!HasKey)
            return;
        (_enterKey, _isCleared) = (null, false);
        // Removing a handler that isn't attached does nothing, so this is harmless on the first
        // try, and it keeps a repeated try from attaching the handlers twice.
        StopListening();
        GameStageMinigame.OnMinigameStart += OnMinigameStart;
        GameStageMinigame.OnMinigameFinished += OnMinigameFinished;
        UISceneManager.MoveNext(StageEnum.kMinigame,
            new GameStageMinigame.MinigameStageOption { MinigameType = (Minigame.EMinigameType)Game!.Minigame, Difficulty = (int)Difficulty });
    }

    /// <summary>A game that the connection has ended has no result. Without this, the next minigame would count for its cell.</summary>
    public override void EnterStage() => StopListening();

    protected override void OnDestroy() => StopListening();

    private void StopListening()
    {
        GameStageMinigame.OnMinigameStart -= OnMinigameStart;
        GameStageMinigame.OnMinigameFinished -= OnMinigameFinished;
    }

    /// <summary>
    /// The key is counted off here and not in GotoMinigame, so leaving before the game starts costs
    /// nothing.
    /// </summary>
    private void OnMinigameStart(Minigame.EMinigameType type) => RequestPlay(usesClearTicket: false, null);

    private void OnMinigameFinished(Minigame.EMinigameType type, Minigame.EFinishType finish)
    {
        // Any finish other than kCleared counts as a failure.
        _isCleared = finish == Minigame.EFinishType.kCleared;
        StopListening();
    }

    private void RequestPlay(bool usesClearTicket, Action<bool>? then) => Server.SendCSSCBingoPlay(
        new CSBingoPlay { level = (BingoDifficultyLevel)Difficulty, board_index = _cellIndex, use_clear_ticket = usesClearTicket }, reply =>
        {
            // A refused play leaves _enterKey null, so there is nothing to report on return. The
            // token is stored before the callback runs, because PlayThenClear reports from there
            // at once.
            if (reply.result == ErrorCode.EC_OK)
                (_enterKey, _info!.ticket_count) = (reply.enter_key, _info.ticket_count - 1);
            else
                Tell.Line(reply.result, 2, isModal: false);
            then?.Invoke(reply.result == ErrorCode.EC_OK);
        });

    private void PlayThenClear()
    {
        var (view, ticket) = (View!, BingoLines.TicketOf(Difficulty));
        if (!HasKey)
            return;
        if (DataManager.Inventory.GetBingoTicketCount(ticket) < 1)
        {
            Toast("BINGO:MSG_INSUFFICIENT_CLEAR_TICKET");
            return;
        }
        // Blocks input until the server has answered, so that a second click can't spend another
        // ticket.
        view.BoolTouchBlocker.Value = true;
        RequestPlay(usesClearTicket: true, isAccepted =>
        {
            // One value sets both: an accepted ticket counts as a cleared game and keeps the
            // screen blocked for the report, while a refusal unblocks it and ends here.
            if (!(view.BoolTouchBlocker.Value = _isCleared = isAccepted))
                return;
            DataManager.Inventory.CustomData.BingoTicketItems.Value[(int)ticket].item_count--;
            ReportPlay(view);
        });
    }

    private void ReportPlay(ProxyData_Bingo_Book view)
    {
        // Built before the token is reset. The reset makes sure that a game is reported once,
        // since OnOpened sends a report whenever a token is present.
        var report = new CSBingoClear { level = (BingoDifficultyLevel)Difficulty, board_index = _cellIndex, enter_key = _enterKey, is_cleared = _isCleared };
        (_enterKey, view.BoolTouchBlocker.Value) = (null, true);
        RefreshAllUI();
        Server.SendCSSCBingoClear(report, _isCleared ? reply => OnBingoClear(view, reply) : _ => OfferRetry(view));
    }

    /// <summary>
    /// Offers another try after a failed game. Called when the server has replied, because the screen is blocked until then.
    /// </summary>
    private void OfferRetry(ProxyData_Bingo_Book view)
    {
        // The screen was closed or opened anew while the report was under way, so this view is no
        // longer the one to change.
        if (View != view)
            return;
        view.BoolTouchBlocker.Value = false;
        Own(new PopupImplBingoRetry(_info!.ticket_count, GotoMinigame)).Show();
    }

    private void OnBingoClear(ProxyData_Bingo_Book view, SCBingoClear reply)
    {
        List<PbAddedItem> rewards = [.. reply.bingo_rewards.SelectMany(paid => paid.rewards)];
        // Done before any check of the screen, so that the items count even if the player has left
        // it.
        DataManager.Inventory.UpdateItems(rewards);
        if (!Receive(view, rewards))
            return;
        // The cell can't be marked after an error, so the whole state is requested again.
        if (reply.result != ErrorCode.EC_OK)
        {
            view.BoolTouchBlocker.Value = false;
            Tell.Line(reply.result, 2);
            RequestInfoAndShowUI();
            return;
        }
        var board = CurrentBoard!;
        board.board[_cellIndex].is_cleared = true;
        reply.bingo_reward_indexes.ForEach(line => board.rewards[line].is_cleared = true);
        // The reply doesn't say which goals were reached, only how many were paid. That many of
        // the first open goals are marked: if the first of 4 is cleared and 1 is paid, the second
        // is marked.
        var goals = reply.bingo_rewards.Count(paid => paid.type == BingoRewardType.BGRT_BINGO_ACCUM);
        board.bingo_rewards.Where(goal => !goal.is_cleared).Take(goals).ToList().ForEach(goal => goal.is_cleared = true);
        ShowProgress(view, board);
        StartRoutine(ShowRewardsRoutine(view, reply));
    }

    /// <summary>
    /// Plays the stamp, then the completed lines, then one popup per reward. The waits fit the
    /// sounds to the animations: the stamp is heard after 0.23 seconds, and the line sound 0.8
    /// seconds after its cells light up.
    /// </summary>
    private IEnumerator ShowRewardsRoutine(ProxyData_Bingo_Book view, SCBingoClear reply)
    {
        view.BingoCells[_cellIndex].Animator.SendTriggerCondition("Clear");
        yield return Wait.Seconds(0.23f);
        SoundClipController.Instance.PlayFXClip("bingo_stamp");
        yield return Wait.Seconds(0.27f);
        if (reply.bingo_reward_indexes.Count > 0)
        {
            // Lines that cross share a cell, and Distinct keeps it from being triggered twice.
            foreach (var cell in reply.bingo_reward_indexes.SelectMany(BingoLines.GetCellIdsByBingoId).Distinct())
                view.BingoCells[cell].Animator.SendTriggerCondition("LineComplete");
            yield return Wait.Seconds(0.8f);
            view.BoolLineComplete.Value = true;
            SoundClipController.Instance.PlayFXClip("bingo_lineclear");
            yield return Wait.Seconds(1.2f);
        }
        view.BoolTouchBlocker.Value = view.BoolLineComplete.Value = false;
        foreach (var paid in reply.bingo_rewards)
        {
            var popup = new PopupImplCommonReward(paid.rewards);
            DueRewards.RemoveAll(paid.rewards.Contains);
            popup.Show();
            // Waits for each popup to close, so that they follow one another.
            yield return Wait.Until(() => !popup.IsShowing);
        }
        // Drawn last, so that the reward icons change to received only after the popups have shown
        // the rewards.
        ShowRewards(view, CurrentBoard!);
    }
}
