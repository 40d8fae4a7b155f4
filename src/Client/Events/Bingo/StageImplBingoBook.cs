/*
 * Draws one of the bingo boards at a time and handles paging, resets and the purchase of keys.
 * OnOpened requests the state from the server, or first reports a finished game if a token is
 * waiting. A successful state reply replaces _info and ends in RefreshAllUI, which draws the
 * board, the rewards and the progress from it. UpdateImpl keeps the countdown running and requests
 * the state again when the day ends. The difficulty chooses the board, so paging only changes it
 * and draws again.
 */
using Kiv.Client.Lobby;
using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using Kiv.Tables;
using Kiv.Tables.Economy.Events;
using Kiv.Tables.Items;

namespace Kiv.Client.Events;

/// <summary>
/// Three bingo boards whose cells are minigames. Keeps the state that the server last sent, and updates it from later replies.
/// </summary>
[LobbyScreen(ELobbyScreen.kBingoBook)]
public sealed partial class StageImplBingoBook() : LobbyPage<ProxyData_Bingo_Book>(UISlotType.kBingo_Main)
{
    private const string KEY_DIFFICULTY = "BINGO_DIFFICULTY";
    private const int Levels = 3;

    /// <summary>
    /// Null until the first reply and again after a change of player. Later replies change its
    /// counts and flags in place, and the next full reply replaces it.
    /// </summary>
    private SCBingoInfo? _info;

    /// <summary>The end of the last day after which the state was requested, so that each new day causes only one request.</summary>
    private long _askedAfter;

    /// <summary>
    /// Kept in the preferences and not in a field, so the last board chosen is shown again. A
    /// number that fits no difficulty falls back to easy.
    /// </summary>
    private static EBingoDifficulty Difficulty
    {
        get => EnumUtility.CastEnumOrDefault(PlayerPreferences.GetInt(KEY_DIFFICULTY), EBingoDifficulty.kEasy);
        set => PlayerPreferences.Set(KEY_DIFFICULTY, (int)value);
    }

    private static string DifficultyWord => I18N.Get(Difficulty switch
    {
        EBingoDifficulty.kEasy => "BINGO:WORD_EASY",
        EBingoDifficulty.kNormal => "BINGO:WORD_NORMAL",
        _ => "BINGO:WORD_HARD",
    });

    private static BingoConfigTable.DataData Config => BingoConfigTable.Get()!.Row;

    /// <summary>
    /// Null before the state has arrived, and also when the server sent no board for this
    /// difficulty. The two enums are separate types, so they are compared by number.
    /// </summary>
    private SCBingoInfo.BingoBoard? CurrentBoard => _info?.boards.Find(board => (int)board.level == (int)Difficulty);

    /// <summary>
    /// State and token belong to one player. If they were kept, the next player would see the wrong
    /// boards and could report a game that someone else played.
    /// </summary>
    public override void InitializeOnce() => Server.PlayerChanged += () => (_info, _enterKey) = (null, null);

    public override void UpdateImpl()
    {
        if (View == null || _info == null)
            return;
        // The 32-bit timestamp is read as unsigned, so that it still works after 2038.
        var left = TimeSpan.FromSeconds(Math.Max(0, unchecked((uint)_info.season_end_ts) - ServerTime.UtcNow.ToTimestamp()));
        View.StringNextReset.Value = I18N.Format("BINGO:MSG_UNTIL_RESET", DateTimeUtility.LeftTimeToString(left));
        // A new day brings new boards, keys and offers, so request the state again.
        var dayEnd = _info.ticket_buy_refresh_ts;
        // Waits while a game is unreported or the screen is blocked, because a new state could
        // replace the board that the pending reply is about to change. If the request fails, or
        // its reply names the same day end, it isn't repeated here; a later day end allows the
        // next one.
        if (_enterKey == null && !View.BoolTouchBlocker && dayEnd != _askedAfter && ServerTime.UtcNow.ToTimestamp() > dayEnd)
        {
            _askedAfter = dayEnd;
            RequestInfoAndShowUI();
        }
    }

    protected override void OnOpened(ProxyData_Bingo_Book view, StageContext? context)
    {
        ShowTitle("", StageImplEncyclopedia.EPage.kBingo);
        Lobby.TopUserInfo.ShowOnlyMoney(EMoneyType.kDiamond);
        view.ButtonPrevPage.Value = Unblocked(() => ShowPage(-1));
        view.ButtonNextPage.Value = Unblocked(() =>
        {
            view.AnimatorPageTurner.SendTriggerCondition("Right");
            ShowPage(1);
        });
        view.ButtonReset.Value = Unblocked(OnClickReset);
        view.ButtonPurchaseTicket.Value = Unblocked(OnClickPurchaseTicket);
        view.ButtonPurchaseTicket.Refused = static () => Tell.Words(I18N.Format("BINGO:MSG_PURCHASE_LIMIT", Config.DailyTicketBuyLimit), 2, isModal: false);
        // Each pass of the loop has its own index, so each button keeps the number of its cell,
        // which is also its position in the server's board.
        foreach (var (index, cell) in view.BingoCells.Index())
            cell.Button.Value = Unblocked(() => OnClickBingoCell(index));
        // A token means that the player comes back from a game. Its result goes first, drawn over
        // the state kept from before the game, and no new state is requested here.
        if (_enterKey == null)
            RequestInfoAndShowUI();
        else
            ReportPlay(view);

        // The touch blocker only stops the mouse. This check also stops keys and game pads.
        Action Unblocked(Action action) => () =>
        {
            if (!view.BoolTouchBlocker && CurrentBoard != null)
                action();
        };
    }

    private static void Toast(string key) => Tell.Line(key, 2);

    private static IEnumerable<ItemCount> ItemsOf(SCBingoInfo.BingoRewards rewards) => rewards.items.Select(item => new ItemCount(item.id, item.count));

    private void RequestInfoAndShowUI() => Server.SendCSSCBingoInfo(new CSBingoInfo(), reply =>
    {
        if (reply.result != ErrorCode.EC_OK)
        {
            // Without the state, the boards and buttons would do nothing.
            Tell.Line(reply.result, 2);
            // The reply can arrive after the player has left. Only an open screen goes back to the
            // lobby.
            if (View != null)
                UISceneManager.Rewind(StageEnum.kLobby);
            return;
        }
        _info = reply;
        RefreshAllUI();
    });

    private void RefreshAllUI()
    {
        // Replies may come when the screen is closed. The state is kept then, and drawing is left
        // to the next opening.
        if (View is not { } view || CurrentBoard is not { } board)
            return;
        Lobby.TopUserInfo.Title.Value = I18N.Format("BINGO:WORD_TITLE", _info!.current_season);
        view.StringDifficulty.Value = DifficultyWord;
        view.SpriteDifficulty.ColorValue = GraphicConstant.Instance.GetBingoDifficultyColor((int)Difficulty);
        ShowBingoBoard(view, board);
        ShowRewards(view, board);
        ShowProgress(view, board);
        if (_info.is_new_season)
            Own(new PopupImplBingoSeasonStart(_info.current_season)).Show();
        // This method runs after each purchase, page turn and report, so the flag is cleared to
        // show the season popup only once per reply that sets it.
        _info.is_new_season = false;
    }

    private void ShowPage(int step)
    {
        // Adding Levels keeps the remainder from being negative: back from 0 gives (0 - 1 + 3) % 3
        // = 2, and forward from 2 gives 6 % 3 = 0.
        var next = ((int)Difficulty + step + Levels) % Levels;
        // If the server sent no board for that page, the current one stays. The preference must
        // not change then, or CurrentBoard would be null and the buttons would stop working.
        if (!_info!.boards.Exists(board => (int)board.level == next))
            return;
        Difficulty = (EBingoDifficulty)next;
        RefreshAllUI();
    }

    private static void ShowBingoBoard(ProxyData_Bingo_Book view, SCBingoInfo.BingoBoard board)
    {
        // Gathers the cells of all completed lines. The position of a line among the rewards is
        // its bingo id, and the set absorbs cells where lines cross.
        var inLines = board.rewards.Index().Where(line => line.Item.is_cleared).SelectMany(line => BingoLines.GetCellIdsByBingoId(line.Index)).ToHashSet();
        foreach (var (index, (cell, slot)) in board.board.Zip(view.BingoCells).Index())
        {
            // A slot whose game isn't in the table keeps what it showed before.
            if (BingoGameTable.GetTableRow(cell.game_id) is not { } game)
                continue;
            slot.StringName.Value = I18N.Get(game.Title);
            slot.Picture.Value = JOVResources.Load<Sprite>(game.PopupImage);
            slot.Sprite.ColorValue = GraphicConstant.Instance.GetBingoCellColor(game.CellColorId);
            slot.BoolRewardScale.Value = cell.bonus_factor > 1;
            slot.StringRewardScale.Value = I18N.Format("COMMON:WORD_SHOW_AMOUNT", cell.bonus_factor);
            // A cell in a completed line is also cleared, so the line is checked first. These
            // triggers show the final state; ShowRewardsRoutine uses others for a cell that has
            // just been cleared.
            slot.Animator.SendTriggerCondition(inLines.Contains(index) ? "LineCompleteImmediate" : cell.is_cleared ? "ClearImmediate" : "Stand");
        }
    }

    private static void ShowRewards(ProxyData_Bingo_Book view, SCBingoInfo.BingoBoard board)
    {
        // Shows only the first item of each line, so a line needs at least one. Zip stops at the
        // shorter list, so surplus icons stay untouched.
        foreach (var (line, icon) in board.rewards.Zip(view.BingoRowRewards))
            icon.Show(line.items[0].id, line.items[0].count, isReceived: line.is_cleared);
        foreach (var (place, (goal, slot)) in board.bingo_rewards.Zip(view.BingoCountRewards).Index())
        {
            // The last goal is labelled as the complete board; the ones before it show their
            // number of lines.
            slot.StringGoal.Value =
                goal == board.bingo_rewards[^1] ? I18N.Get("BINGO:WORD_REWARD_COMPLETE") : I18N.Format("BINGO:WORD_REWARD_BINGO", goal.bingo_count);
            view.CountRewardIcons[place].Show(ItemsOf(goal), isReceived: slot.BoolRewarded.Value = goal.is_cleared);
        }
    }

    private void ShowProgress(ProxyData_Bingo_Book view, SCBingoInfo.BingoBoard board)
    {
        // Integer division rounds down: 2 cleared cells of 3 give 66, and 100 appears only when
        // all are cleared. Max avoids a division by zero for an empty board, which gives 0.
        var rate = board.board.Count(cell => cell.is_cleared) * 100 / Math.Max(1, board.board.Count);
        var keys = _info!.ticket_count;
        view.StringRate.Value = I18N.Format("COMMON:WORD_PERCENT", rate);
        view.SliderRate.Value = rate / 100f;
        view.StringTicketCount.Value = I18N.Format("COMMON:WORD_COUNT", $"{keys}/{Config.WeeklyResetTicketCount}");
        view.StringTicketCount.ColorValue = keys < 1 ? Color.Parse("#99AEBD") : Color.White;
        // The note about the next free key is shown only while the player has fewer than the
        // weekly amount.
        view.BoolStringNextFreeTicket.Value = keys < Config.WeeklyResetTicketCount;
        view.ButtonPurchaseTicket.Enable = _info.ticket_buy_count < Config.DailyTicketBuyLimit;
        // Shows the clear tickets of all difficulties, not just the current one. The difficulty's
        // number is the index into the top bar's entries, so there must be one for each.
        foreach (var level in Enum.GetValues<EBingoDifficulty>())
        {
            var shown = Lobby.TopUserInfo.BingoInfoProxyDatas[(int)level];
            var ticket = BingoLines.TicketOf(level);
            shown.Active.Value = true;
            shown.Text.Value = $"{DataManager.Inventory.GetBingoTicketCount(ticket)}";
            shown.Button.OnPointerHold = () => SharedTooltip.OpenItemTooltip((int)ticket, 0);
            shown.Button.OnPointerRelease = SharedTooltip.CloseTooltip;
        }
    }

    private void OnClickReset()
    {
        // A board without a cleared cell has nothing to reset, so the player is stopped before
        // paying.
        if (!CurrentBoard!.board.Exists(cell => cell.is_cleared))
        {
            Toast("BINGO:MSG_RESET_CONDITION");
            return;
        }
        // The price depends on how many resets were made before. The same value is shown in the
        // question and compared with the balance later.
        var price = Config.GetResetPrice(_info!.reset_count);
        SharedOkCancelMessagebox.Instance.Add(I18N.Get("BINGO:WORD_RESET_BOARD"), I18N.Format("BINGO:MSG_POPUP_RESET", price, DifficultyWord), () =>
        {
            // Checked after the player agrees, so the balance of that moment counts and not the
            // one when the question opened.
            if (DataTableWrapper.GetMoneyQuantity(EMoneyType.kDiamond) < price)
            {
                Toast("BINGO:MSG_INSUFFICIENT_DIAMOND");
                return;
            }
            Server.SendCSSCBingoReset(new CSBingoReset { level = (BingoDifficultyLevel)Difficulty }, reply =>
            {
                // Balances are applied whatever the result. The new board is known only to the
                // server, so a success requests the whole state instead of changing it here.
                reply.money_results.ForEach(DataManager.User.UpdateMoney);
                if (Tell.Succeeded(reply.result))
                    RequestInfoAndShowUI();
            });
        }, optionalParam: new() { PrefersCancel = true });
    }

    private void OnClickPurchaseTicket() => Own(new PopupImplBingoTicket(_info!.ticket_buy_count, reply =>
    {
        // Takes over the server's totals instead of adding the number bought, so the counts can't
        // drift apart. The next popup starts its prices from the new count.
        _info.ticket_buy_count = reply.ticket_buy_count;
        _info.ticket_count = reply.ticket_count;
        RefreshAllUI();
    })).Show();
}

public sealed class ProxyData_Bingo_Book : ProxyData
{
    /// <summary>
    /// The number of goals on a board that have a place on the screen. It sizes BingoCountRewards,
    /// and ShowRewards draws no goals beyond it.
    /// </summary>
    public const int COUNT_BINGO_COUNT_REWARD = 4;

    /// <summary>
    /// Filled at creation, so that OnOpened can bind each cell's button before any state has
    /// arrived. The order is that of the server's cells.
    /// </summary>
    [FieldCapacity(BingoLines.CellCount)] public readonly BingoCell[] BingoCells = Populate<BingoCell>(BingoLines.CellCount);
    [FieldCapacity(COUNT_BINGO_COUNT_REWARD)] public readonly BingoCountReward[] BingoCountRewards = Populate<BingoCountReward>(COUNT_BINGO_COUNT_REWARD);
    public readonly ButtonField ButtonPrevPage = new(), ButtonNextPage = new(), ButtonReset = new(), ButtonPurchaseTicket = new();
    public readonly StringField StringDifficulty = new(), StringRate = new(), StringNextReset = new(), StringTicketCount = new();
    public readonly SpriteField SpriteDifficulty = new();
    public readonly SliderField SliderRate = new();
    public readonly BoolField BoolStringNextFreeTicket = new(), BoolTouchBlocker = new(), BoolLineComplete = new();
    public readonly AnimatorField AnimatorPageTurner = new();
    public RewardIcon[] BingoRowRewards = [];
    /// <summary>
    /// Read by the position of the goal, not paired with Zip like the row rewards, so it needs an
    /// entry for each goal that is drawn.
    /// </summary>
    public RewardIcons[] CountRewardIcons = [];

    public sealed class BingoCell
    {
        public readonly StringField StringName = new(), StringRewardScale = new();
        public readonly ButtonField Button = new();
        public readonly SpriteField Sprite = new(), Picture = new();
        public readonly AnimatorField Animator = new();
        public readonly BoolField BoolRewardScale = new();
    }

    public sealed class BingoCountReward
    {
        public readonly StringField StringGoal = new();
        public readonly BoolField BoolRewarded = new();
    }
}
