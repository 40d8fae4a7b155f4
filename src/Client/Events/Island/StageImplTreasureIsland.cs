/*
 * Runs the treasure island screen: it sends the player's throws, dice purchases and battle starts
 * to the server and shows what comes back. OnOpened loads the map and the quick menu, then calls
 * Enter, whose reply starts the intro. The token's land and the next action live in _state, and
 * UpdateUI sets the controls from it, also after a refused throw or battle. Throws and gold keys
 * that move the token get a path from TreasureIslandWorld and hand it to MovePlayerTokenAlong. The
 * dice count lives in the user's data and is adjusted here after a throw or a purchase.
 */
using System.Collections;
using Kiv.Client.Lobby;
using Kiv.Client.Rooms;
using Kiv.Client.Shops;
using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using Kiv.Tables;
using Kiv.Tables.Economy.Events;
using Kiv.Tables.Items;
using Kiv.Tables.Match;
using R3;
using static Kiv.Protocol.TreasureActionType;

namespace Kiv.Client.Events;

/// <summary>The treasure island, a board game with a die. The server decides every throw, card and prize.</summary>
[LobbyScreen(ELobbyScreen.kTreasureIsland)]
public sealed partial class StageImplTreasureIsland() : LobbyPage<ProxyData_TreasureIsland_UI>(UISlotType.kTreasureIsland_UI)
{
    private const int ITEM_ID_DICE = 11010000, FewDice = 3;

    private TreasureIslandWorld _world = null!;
    private CharacterDecoration _token = null!;
    /// <summary>
    /// Null until LoadQuickMenu has run. ShowsMiniChat reads it through a pattern, which is simply
    /// false for null.
    /// </summary>
    private ProxyData_MatchingRoom_Custom_QuickMenu _quickMenu = null!;
    private SCTreasureIslandEnter _state = new();
    /// <summary>
    /// Decides the music in OnClosing. OnOpened sets it to true, and the first change of the match
    /// state to kGamePlaying turns it off.
    /// </summary>
    private bool _isMovingBackToLobby;

    /// <summary>The small chat log is hidden while the menu before a battle needs its space.</summary>
    public override bool ShowsMiniChat => View != null && _quickMenu is { EnableRoot.Value: false };

    /// <summary>
    /// Returns the field, not its number, so that RollDice and ChargeDice can write the new count
    /// back into the user's data.
    /// </summary>
    private static DataField<int> DiceCount => DataManager.User.ServerData.DiceCount;

    public override void UpdateImpl()
    {
        if (View is not { } view)
            return;
        view.RollDiceButtonDiceCount.Value = I18N.Format("TREASURE:WORD_NUM_DICE_REMAINING", DiceCount.Value);
        view.RollDiceButton.Enable = DiceCount > 0;
        // The assignment is also the condition, so the label with the remaining time is formatted
        // only while the tooltip shows. With FewDice at 3, a player with 2 dice sees the tooltip
        // and one with 3 does not.
        if (view.RollDiceTooltipActive.Value = view.RollDiceButtonActive && DiceCount < FewDice)
            view.RollDiceTooltipLabel.Value = I18N.Format("TREASURE:WORD_DICE_RESET_TIME", DateTimeUtility.DailyResetLeftTime());
    }

    protected override void OnOpened(ProxyData_TreasureIsland_UI view, StageContext? context)
    {
        ShowTitle(I18N.Get("COMMON:WORD_TREASURE_ISLAND"), StageImplEncyclopedia.EPage.kPractice);
        (_isMovingBackToLobby, _isFastForwarding, _state) = (true, false, new());
        MatchingUILock.Instance.SetLock(false);
        // Must come before LoadQuickMenu, which passes the _token found here to the quick slots.
        LoadMap();
        view.RollDiceButton.Value = RollDice;
        view.ChargeDiceButton.Value = ShowDiceChargePopup;
        // The host may have changed the price of dice since the login.
        StartRoutine(StageImplShop.UpdateTable(InGameConfigTable.Get()));
        view.FastForwardButton.OnPointerDown = () => _isFastForwarding = true;
        view.FastForwardButton.OnPointerUp = () => _isFastForwarding = false;
        // Holding and releasing reuse the handlers for down and up, so fast-forwarding lasts as
        // long as the button is pressed, whichever pair of events arrives.
        view.FastForwardButton.OnPointerHold = view.FastForwardButton.OnPointerDown;
        view.FastForwardButton.OnPointerRelease = view.FastForwardButton.OnPointerUp;
        view.DetailedEnemiesMiniPopup.Value = () => view.DetailedEnemiesActive.Value = false;
        LoadQuickMenu(view);
        // The &= makes this a latch: once a game has been playing, later states cannot set the
        // flag to true again. Only the next opening does.
        Disposables.Add(DataManager.Match.CustomData.State.Listen(() =>
            _isMovingBackToLobby &= DataManager.Match.CustomData.State != MatchData.EStageID.kGamePlaying));
        SoundClipController.Instance.PlayBGM("bgm_treasure_island");
        // Comes last because the screen that follows the reply needs the world, the token and the
        // quick menu.
        Enter(view);
    }

    protected override void OnClosing(ProxyData_TreasureIsland_UI view)
    {
        _steps?.Stop();
        // RollDice and ShowGoldKey pause these updates, and UpdateUI resumes them. If the screen
        // closes in between, the lobby's top bar would stay paused without this line.
        Lobby.IsPausedUpdatingTopUserInfo = false;
        if (_isMovingBackToLobby)
            SoundClipController.Instance.PlayBGM("bgm_lobby");
        else
            SoundClipController.Instance.StopBGM();
    }

    /// <summary>
    /// Also serves to start afresh when a gold key brings no reply. Receive takes the rewards
    /// first; if it returns false, the result is not examined and no intro starts.
    /// </summary>
    private void Enter(ProxyData_TreasureIsland_UI view) => Server.SendCSSCTreasureIslandEnter(reply =>
    {
        if (Receive(view, reply.rewards) && Accepts(reply.result))
            StartRoutine(IntroRoutine(view, reply));
    });

    private void LoadMap()
    {
        var map = KivUIs.Instance.Open<ProxyData_TreasureIsland_Map>(UISlotType.kTreasureIsland_Map);
        // The map is a UI of its own beside the page's view, so it needs its own entry here to be
        // unloaded with the page.
        Disposables.Add(Disposable.Create(map.Unload));
        _world = map.World;
        _token = map.Figure.GetProxyData<ProxyData_GameControl_PlayerSlot_DecorationSet>()!.GetDecoration();
        (_world.Zoom, _world.Token.ActiveSelf) = (ZOOM_INITIAL, false);
        // Init adds a click handler to the land's button, so it runs once for each land of a newly
        // opened map. A second call would make one click peek twice.
        foreach (var land in _world.Map.Values)
            land.Init(Peek);
    }

    private void LoadQuickMenu(ProxyData_TreasureIsland_UI view)
    {
        _quickMenu = view.QuickMenuHolder.GetProxyData<ProxyData_MatchingRoom_Custom_QuickMenu>()!;
        var slots = new TreasureIslandQuickSlotsComponent(_quickMenu, _token);
        slots.Init();
        Disposables.Add(Disposable.Create(slots.OnDestory));
        (_quickMenu.EnableRoot.Value, _quickMenu.EnableGameStartButton.Value) = (false, true);
        // EnterBattle is only a callback here: CheckSkills comes first and decides when it runs.
        _quickMenu.OnGameStart.Value = () => Lobby.MatchEntry.CheckSkills(EnterBattle);
    }

    /// <summary>Whether the request succeeded. If not, shows the player the error.</summary>
    private bool Accepts(ErrorCode result)
    {
        // This error also leaves the screen, but only once the player confirms the message; the
        // credit points are then requested again. Other errors show a line and leave the player
        // here.
        if (result == ErrorCode.EC_REPORT_ABUSE_BLOCKED_GAMEMODE)
        {
            SharedOkMessageBox.Instance.Add(I18N.Get("REPORT:WORD_CREDIT_LACKING"), () =>
            {
                Lobby.OnUIBackStage();
                Server.SendCSSCGetCreditPoint();
            });
        }
        else if (result != ErrorCode.EC_OK)
            Tell.Line(result);
        return result == ErrorCode.EC_OK;
    }

    /// <summary>
    /// Sets the controls from _state, whose current_land must be a key of the world's Map. An
    /// action that is neither a battle nor a gold key ends in the last branch, which leads the
    /// player to the die.
    /// </summary>
    private void UpdateUI()
    {
        if (View is not { } view)
            return;
        var (action, here) = (_state.next_action, _world.Map[_state.current_land]);
        Lobby.IsPausedUpdatingTopUserInfo = false;
        view.LapsUIActive.Value = true;
        view.MapInfoUIActive.Value = false;
        view.RollDiceButtonActive.Value = _world.IsMapDraggable = action == TIAT_ROLL_DICE;
        // Enable is set together with the visibility because EnterBattle switches it off before
        // its request. After a refusal the action is still TIAT_ENTER_STAGE, so the button works
        // again.
        _quickMenu.EnableRoot.Value = _quickMenu.OnGameStart.Enable = action == TIAT_ENTER_STAGE;
        // Goes through the whole map, not just the current land, so that the effect on a land the
        // token has left goes out.
        foreach (var land in _world.Map.Values)
            land.Fx.ActiveSelf = land == here && action == TIAT_ENTER_STAGE;
        if (action == TIAT_ENTER_STAGE)
            ShowOverheadMapInfo(view, here.MapData);
        else if (action == TIAT_SELECT_GOLD_KEY)
            ShowGoldKey(view);
        else
            StartRoutine(LeadToDie(view));
    }

    private static IEnumerator LeadToDie(ProxyData_TreasureIsland_UI view)
    {
        // Wait until the button, which has only just appeared, can take the focus.
        yield return Wait.Frames(2);
        view.RollDiceButton.LeadOn?.Invoke();
    }

    /// <summary>
    /// Shows a land's battle without moving the token. IsMapDraggable serves as the guard: UpdateUI
    /// sets it while a throw is due, and RollDice clears it, so a click cannot pull the view away
    /// from the moving token.
    /// </summary>
    private void Peek(TreasureIslandLand land)
    {
        if (!_world.IsMapDraggable)
            return;
        MarkOnly(land);
        ShowOverheadMapInfo(View!, land.MapData);
        StartRoutine(Glide(0.2f, () => land.LocalPosition, _world.Zoom));
    }

    /// <summary>
    /// Null matches no land and so clears the mark everywhere, as RollDice needs.
    /// </summary>
    private void MarkOnly(TreasureIslandLand? marked)
    {
        foreach (var land in _world.Map.Values)
            land.Check.ActiveSelf = land == marked;
    }

    private static void ShowOverheadMapInfo(ProxyData_TreasureIsland_UI view, TreasureIslandMapTable.TreasureIslandMapData land)
    {
        (view.MapInfoUIActive.Value, view.DetailedEnemiesActive.Value) = (true, false);
        view.MapInfoUITitle.Value = I18N.Get(land.MapTitle);
        view.MapInfoUIMapInfo.Value = I18N.Get(land.MapInfo);
        view.MapInfoModeName.Value = I18N.Get(land.ModeName);
        view.MapInfoUIThumbnail.Value = UIResourceWrapper.LoadMapSprite(land.MapId);
        view.MapInfoModeIcon.Value = JOVResources.Load<Sprite>(land.ModeIconPath);
        view.MapInfoModeBackground.ColorValue = Color.Parse(land.ModeColor);
        view.MapInfoUIReward.Show(land.RewardId, land.RewardCount);
        // The short list and the detailed popup get the same items, and a click on any enemy opens
        // the popup. It was closed above, so details opened for another land do not stay open.
        view.DetailedEnemies.Value = view.MapInfoUIEnemies.Value =
            [.. land.AiIndex.Select(index => new TreasureIslandEnemyButtonItemData(index, () => view.DetailedEnemiesActive.Value = true))];
    }

    private void ShowDiceChargePopup()
    {
        var config = InGameConfigTable.Get()!.Row;
        // A full stock is refused before any offer opens: with a MaxCount of 10, a player with 10
        // dice gets the message, and one with 9 gets the popup.
        if (DiceCount >= ItemTable.GetTableRow(ITEM_ID_DICE)!.MaxCount)
            Tell.Line("TREASURE:MSG_PURCHASE_DICE_ERROR_1", isModal: false);
        else
            Disposables.Add(ItemOffer.Show(new(), ITEM_ID_DICE, (EMoneyType)config.TreasureIslandDicePurchaseType, config.TreasureIslandDicePurchaseValue,
                new CSTreasureIslandChargeDice(), ChargeDice));
    }

    private static void ChargeDice(int count) => Server.SendCSSCTreasureIslandChargeDice(new CSTreasureIslandChargeDice { charge_count = count }, _ =>
    {
        // The count is raised here by the amount bought, so 2 dice and a purchase of 5 show as 7
        // at the next UpdateImpl.
        DiceCount.Value += count;
        Tell.Line("SHOP:MSG_PURCHASE_SUCCESS");
    });

    private void RollDice()
    {
        var view = View!;
        // Hides the controls and locks the map before the request goes out, so that no second
        // throw can start while the first is under way. UpdateUI brings them back.
        view.RollDiceButtonActive.Value = view.LapsUIActive.Value = view.MapInfoUIActive.Value = _world.IsMapDraggable = false;
        Lobby.IsPausedUpdatingTopUserInfo = true;
        MarkOnly(null);
        Server.SendCSSCTreasureIslandRollDice(reply =>
        {
            // The die is spent once the server has answered, so this comes before Receive, which
            // may end the handler early.
            DiceCount.Value--;
            if (!Receive(view, reply.rewards))
                return;
            view.MovingUIMessageLabel.Value = I18N.Format("TREASURE:MSG_DICE_RESULT_SINGLE", reply.dice1);
            // The callback computes the path when the popup calls it, not when the reply arrives.
            // It starts at the land in _state, which must therefore still be the land before the
            // throw.
            Own(new PopupImplTreasureIslandEvent()).ShowDice(reply.dice1,
                () => MovePlayerTokenAlong(_world.GetPath(_state.current_land, reply.dest_land), reply.dest_land, reply.next_action));
        }, result =>
        {
            // After a failed throw _state is unchanged, so UpdateUI restores the same screen with
            // the button for the die.
            Accepts(result);
            UpdateUI();
        });
    }

    private void EnterBattle()
    {
        // Blocks a second request while this one is open. After success it stays off; after a
        // refusal UpdateUI turns it on.
        _quickMenu.OnGameStart.Enable = false;
        Server.SendCSSCTreasureIslandEnterLand(reply =>
        {
            if (Accepts(reply.result))
                DataManager.User.CustomData.LevelBeforeIslandBattle.Value = DataManager.User.ServerData.Level;
            else
                UpdateUI();
        });
    }

    private void ShowGoldKey(ProxyData_TreasureIsland_UI view)
    {
        (view.MovingUIMessageLabel.Value, Lobby.IsPausedUpdatingTopUserInfo) = ("", true);
        // The first callback passes the card's rewards to Receive; the second acts on the card
        // itself.
        Own(new PopupImplTreasureIslandEvent()).ShowGoldKey(reply => Receive(view, reply.rewards), reply =>
        {
            if (reply == null)
            {
                // Without a reply the outcome of the card is unknown here, so the state is fetched
                // from the server again.
                Enter(view);
                return;
            }
            if (reply.type == GoldKeyType.GKT_REWARD)
            {
                // A reward leaves the token where it is, so only the next action changes.
                // DueRewards is emptied because the popup below lists the rewards itself.
                _state.next_action = reply.next_action;
                DueRewards.Clear();
                new PopupImplCommonReward(reply.rewards, UpdateUI).Show();
                return;
            }
            var from = _state.current_land;
            // A card of type GKT_MOVETO names its target; the others count steps, and a negative
            // delta walks back. A delta of -2 gives the two lands behind the token, nearest first,
            // so path[^1] is the second one.
            var path = reply.type == GoldKeyType.GKT_MOVETO ? _world.GetPath(from, reply.dest_land) : _world.GetPathByDelta(from, reply.delta);
            // Some servers send only the number of steps. The token then stops at the end of the path.
            MovePlayerTokenAlong(path, reply.ShouldSerializedest_land() ? reply.dest_land : path[^1].ID, reply.next_action);
        });
    }
}

public sealed class ProxyData_TreasureIsland_Map : ProxyData
{
    public readonly GameControlHolderField Figure = new();
    public TreasureIslandWorld World = null!;
}

public sealed class ProxyData_TreasureIsland_UI : ProxyData
{
    public readonly ButtonField FastForwardButton = new(), RollDiceButton = new(), ChargeDiceButton = new();
    public readonly BoolField RollDiceButtonActive = new(), RollDiceTooltipActive = new(), LapsUIActive = new(), MovingUIActive = new();
    public readonly StringField RollDiceButtonDiceCount = new(), RollDiceTooltipLabel = new(), AccumulatedLapsLabel = new(), MovingUIMessageLabel = new();
    public readonly SliderField ProgressSlider = new();
    public readonly BoolField MapInfoUIActive = new(), DetailedEnemiesActive = new();
    public readonly StringField MapInfoUITitle = new(), MapInfoUIMapInfo = new(), MapInfoModeName = new();
    public readonly SpriteField MapInfoUIThumbnail = new(), MapInfoModeIcon = new(), MapInfoModeBackground = new();
    public readonly ItemDataListField MapInfoUIEnemies = new(), DetailedEnemies = new();
    public readonly MiniPopupField DetailedEnemiesMiniPopup = new();
    public readonly GameControlHolderField QuickMenuHolder = new();
    public RewardIcon MapInfoUIReward = null!;
}
