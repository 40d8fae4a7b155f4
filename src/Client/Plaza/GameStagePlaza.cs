/*
 * Runs the player's visit to the plaza between joining and returning to the lobby. Server events
 * fill a queue, and EnterStage puts the visitors and boards from the join reply in front of it.
 * Each frame, UpdateStage handles input, lets Apply pass one queued update to the PlazaView, moves
 * the avatars and then refreshes the board panel. Moves and stones are sent to the server; stones
 * appear only when its update returns. View is the shared sign that a visit is running, so
 * handlers that can be called at other times test it first.
 */
using System.Numerics;
using Kiv.Client.Chat;
using Kiv.Client.Match;
using Kiv.Client.Rooms;
using Kiv.Client.Widgets;
using Kiv.Engine.Input;
using Kiv.Engine.Ui;
using Kiv.Tables.Menus;
using R3;

namespace Kiv.Client.Plaza;

/// <summary>The plaza, where players walk around, chat and play board games. It applies one update from the server per frame.</summary>
[Stage(StageEnum.kPlaza)]
public sealed class GameStagePlaza : GameStage
{
    /// <summary>
    /// Filled by server events even outside the plaza. A join reply empties it, so what is left in
    /// EnterStage arrived after that reply.
    /// </summary>
    private readonly Queue<SCPlazaUpdate> _plazaMessages = [];
    /// <summary>
    /// Like the controller and both bubble controllers, usable only while View isn't null.
    /// </summary>
    private ProxyData_Plaza _ui = null!;
    private PlazaPlayerController _controller = null!;
    /// <summary>
    /// Signs carry the names of boards and visitors, bubbles the chat lines and emotions.
    /// </summary>
    private GameSpeechBubbleController _signs = null!, _bubbles = null!;

    /// <summary>The cell that the panel for board games shows.</summary>
    private (PlazaBoard Board, StCellCoord Cell)? _shownCell;

    /// <summary>Open while the keys operate the buttons of the screen instead of the avatar.</summary>
    private readonly Flyout _buttons = new(new());

    /// <summary>
    /// The party state of the previous frame. Only a change from no party to a party ends the
    /// visit, so a player who enters with a party can stay.
    /// </summary>
    private bool _hadParty;

    /// <summary>Null outside the plaza, and if its map can't be read.</summary>
    public PlazaView? View { get; private set; }

    private static bool HasParty => DataManager.Invitations.CustomData.HasParty;

    private static KivGameServerManager Server => KivGameServerManager.Instance;

    /// <summary>True if no window or message covers the plaza. The keys move the avatar then.</summary>
    private static bool IsUncovered => !UISceneManager.HasOpenPopup && UISceneManager.GetLastScene() is not StageImpl && InputField.Focused == null;

    private StageImplChatWindow Chat => GetStageImpl<StageImplChatWindow>()!;

    public override void InitializeOnceAtStartup()
    {
        NetworkUIView!.KeepAlive = true;
        Server.OnPlazaJoin += _ => _plazaMessages.Clear();
        Server.OnPlazaUpdate += _plazaMessages.Enqueue;
        Server.OnPlazaChat += line => ApplyChat(line.LoginIdSender, line.ChatText);
        Server.OnPlazaQuit += reply =>
        {
            // ExitStage also asks the server to quit, but its reply finds View null and doesn't
            // rewind a second time.
            if (View != null && reply.result == ErrorCode.EC_OK)
                Leave();
        };
    }

    public override void EnterStage(StageContext? context)
    {
        base.EnterStage(context);
        var joined = (context as PlazaJoinContext)?.Joined;
        var mapID = joined?.ShouldSerializemap_id() == true ? joined.map_id : 1;
        if (joined == null || PlazaMap.Load(mapID) is not { } map)
        {
            // Leaves one frame later, when this entry has finished. View stays null, so
            // UpdateStage and ExitStage skip everything that needs a map.
            Observable.NextFrame().Subscribe(static _ => Leave());
            return;
        }
        SoundClipController.Instance.PlayBGM(PlazaTable.GetTableRow(mapID)!.BGM);
        KivUIs.Instance.InactivateSlot(UISlotType.kGlobal_TopUserInfo);
        View = new PlazaView(map);
        _hadParty = HasParty;
        _controller = new PlazaPlayerController(View, Server.SendPlazaMove, PlaceNextStone);
        OpenScreen();
        _bubbles = new GameSpeechBubbleController(View.Camera, "UI/Plaza/speech", UISlotType.kPlaza_Main);
        _signs = new GameSpeechBubbleController(View.Camera, "UI/Plaza/sign", UISlotType.kPlaza_Main, "SignCanvas");
        NameBoards(map);
        // Creating a character is slow, so only one is created per frame. The boards and the updates that arrived meanwhile follow after all
        // characters.
        var boards = new SCPlazaUpdate();
        boards.boards.AddRange(joined.boards);
        // These updates must go behind the joined users: Apply drops a change for an unknown
        // visitor, and an exit applied too early would be undone by the later enter. With 3 users
        // and 2 waiting updates, frames 1 to 3 add the users, frame 4 the boards, and frames 5 and
        // 6 the updates.
        var since = _plazaMessages.ToList();
        _plazaMessages.Clear();
        foreach (var update in joined.users.Select(static user => new SCPlazaUpdate { enters = { user } }).Append(boards).Concat(since))
            _plazaMessages.Enqueue(update);
    }

    public override void UpdateStage()
    {
        // Must be read before the update. Otherwise the key that closes a window would also move the avatar.
        var takesKeys = IsUncovered && EventSystem.Current is not { UsesKeys: true };
        base.UpdateStage();
        if (View is not { } view)
            return;
        // New parties and custom rooms start in the lobby, so the player leaves the plaza.
        if ((HasParty && !_hadParty) || DataManager.Match.CustomData.State == MatchData.EStageID.kMatchingRoom)
            Leave();
        _hadParty = HasParty;
        if (EventSystem.Current is { ShowsFocus: false })
            _buttons.Hide();
        // Takes effect on the avatar in the next frame, because takesKeys has already been read.
        EventSystem.Current?.UsesKeys = !IsUncovered;
        _controller.UpdatePlayerController(Host.Clock.Delta, takesKeys);
        if (takesKeys && Host.Input.WasPressed(Key.Return))
            Chat.OpenChatWindow();
        if (takesKeys && Host.Input.WasTabPressed())
            ShowButtons();
        else if (Host.Input.WasPressed(PadButton.Back))
            _buttons.Hide();
        if (_plazaMessages.TryDequeue(out var update))
            Apply(view, update);
        // Runs after the input and the server's update, so a path found in this frame is walked at
        // once and the panel below sees whether the avatar has arrived.
        view.Update(Host.Clock.Delta);
        ShowBoardPanel(view);
        var input = Host.Input;
        // The focus condition applies to Escape alone, since && binds tighter than ||.
        var wantsToLeave = input.WasPressed(PadButton.East) || input.WasPressed(PadButton.Start) || input.HasFocus && input.WasReleased(Key.Escape);
        if (!takesKeys || !wantsToLeave || EventSystem.Current is { WasCancelTaken: true })
            return;
        // The first press closes an open player list, and only the next one asks to leave.
        if (_ui.PlazaPlayerListActive)
            _ui.PlazaPlayerListActive.Value = false;
        else
            AskToLeave();
    }

    public override void ExitStage()
    {
        base.ExitStage();
        // Needed because some ways out, such as a new party, call Leave without asking the server
        // first.
        Server.SendPlazaQuit();
        _plazaMessages.Clear();
        // UpdateStage turns this off while the plaza is uncovered, so the next stage would
        // otherwise start without keys.
        EventSystem.Current?.UsesKeys = true;
        if (View == null)
            return;
        View.Dispose();
        _controller.Dispose();
        _bubbles.Dispose();
        _signs.Dispose();
        _buttons.Hide();
        _ui.Unload();
        // Otherwise the controller would keep the meshes of all visitors in memory until the next visit.
        (View, _controller) = (null, null!);
    }

    private static bool IsMe(PbPlazaUser user) => DataManager.User.IsMe(user.open_id);

    private static void Leave() => UISceneManager.Rewind(StageEnum.kLobby);

    /// <summary>The lobby opens when the server has replied.</summary>
    private void AskToLeave()
    {
        // MyPlayer is null until the user's own entry has left the queue. Until then, the request
        // is ignored.
        if (View?.MyPlayer != null)
            Server.SendPlazaQuit();
    }

    private void OpenScreen()
    {
        _ui = KivUIs.Instance.Open<ProxyData_Plaza>(UISlotType.kPlaza_Main);
        (_ui.PlazaExitButton.Value, _ui.PlazaExitButtonActive.Value) = (AskToLeave, true);
        _ui.PlazaPlayerListShowButton.Value = () => _ui.PlazaPlayerListActive.Value = !_ui.PlazaPlayerListActive;
        _ui.ClearButton.Value = () => SendToBoard(PlazaMap.Empty);
        _ui.FlipButton.Value = () => SendToBoard(PlazaMap.Flip);
        _ui.BlackButton.Value = () => SendToBoard(PlazaMap.Black);
        _ui.WhiteButton.Value = () => SendToBoard(PlazaMap.White);
        Chat.LoadUI(Act);
        Chat.SwitchToPlazaMode();
        Chat.OpenLog();
    }

    private void NameBoards(PlazaMap map)
    {
        foreach (var kind in PlazaMap.Boards)
        {
            List<StCellCoord> board = [.. map.Coords.Where(cell => map[cell]!.BoardID == kind)];
            // Min and Max would throw on an empty list.
            if (board.Count == 0)
                continue;
            // The 1 is added because a cell reaches to the next coordinate. A board with X from 4
            // to 11 and Y from 2 to 9 gets its sign at (8, 10), which ToWorld turns into a height
            // of 5.
            var topMiddle = new Vector2((board.Min(static cell => cell.X) + board.Max(static cell => cell.X) + 1) / 2f, board.Max(static cell => cell.Y) + 1);
            _signs.ShowText(PlazaView.ToWorld(topMiddle).ToVector2(), I18N.Get(NameOf(kind)));
        }
    }

    private static string NameOf(int board) => board == PlazaMap.CheckerID ? "PLAZA:WORD_REVERSI" : "PLAZA:WORD_GO";

    private void ShowButtons()
    {
        _buttons.Show();
        EventSystem.Current?.UsesKeys = true;
        EventSystem.Current?.FocusDefault();
    }

    /// <summary>
    /// Exits come before enters, so a user found in both stays. Enters come before changes, so a
    /// change can apply to someone who has just arrived.
    /// </summary>
    private void Apply(PlazaView view, SCPlazaUpdate update)
    {
        var wasHere = view.MyPlayer != null;
        update.exits.ForEach(view.RemovePlayer);
        foreach (var user in update.enters)
            if (view.AddPlayer(user, IsMe(user)) is var player && !IsMe(user))
                player.ShowName(_signs);
        foreach (var change in update.changes)
        {
            if (view.Players.GetValueOrDefault(change.open_id) is not { } player)
                continue;
            // Ownership is only added here. A change without it takes nothing away.
            player.Profile.owner |= change.owner;
            // A coordinate that wasn't sent keeps its value: with the player at (3, 5), a change
            // with only pos_x 7 leads to (7, 5).
            var to = new Vector2(change.ShouldSerializepos_x() ? change.pos_x : player.Position.X, change.ShouldSerializepos_y() ? change.pos_y
                : player.Position.Y);
            // The controller has already moved the user's own avatar, and the server's older
            // position would pull it back.
            if (!IsMe(change) && !VectorUtil.Approximate(to, player.Position))
                player.TriggerMoveTo(to);
        }
        update.boards.ForEach(view.UpdateBoard);
        if (update.exits.Count + update.enters.Count > 0)
        {
            _ui.PlazaPlayerList.Value = [.. view.Players.Values.Select(static player => new PlazaPlayerScrollItemData(player.Profile))];
            _ui.DescLabel.Value = I18N.Format("PLAZA:WORD_VISITORS", view.Players.Count);
        }
        // The server has removed the user. Without wasHere, the frames before the user's own entry
        // would count as a removal too.
        if (wasHere && view.MyPlayer == null)
            Leave();
    }

    private void ShowBoardPanel(PlazaView view)
    {
        // While the avatar walks, the cell is invalid, so the panel opens only where it stops.
        var cell = view.MyPlayer is { HasArrived: true } me ? new StCellCoord(me.Position) : StCellCoord.InvalidCoord;
        var board = view.Map[cell]?.BoardID is { } kind ? view.Boards.GetValueOrDefault(kind) : null;
        _ui.BoardActive.Value = board != null;
        _ui.FixtureActive.Value = view.Map[cell]?.IsFixture == true;
        // UpdateBoard creates a new PlazaBoard for each update, so a changed board refreshes the
        // panel even if the cell is the same.
        if (board == null || _shownCell == (board, cell))
            return;
        _shownCell = (board, cell);
        var (isReversi, turn) = (board.Kind == PlazaMap.CheckerID, board.Turn);
        _ui.BoardName.Value = I18N.Get(NameOf(board.Kind));
        _ui.CoordLabel.Value = $"({cell.X}, {cell.Y})";
        _ui.IsReversi.Value = isReversi;
        _ui.BlackScore.Value = $"{board.Count(PlazaMap.Black)}";
        _ui.WhiteScore.Value = $"{board.Count(PlazaMap.White)}";
        _ui.BoardTurn.Value = turn == PlazaMap.Empty ? I18N.Get("PLAZA:MSG_GAME_OVER")
            : I18N.Format("PLAZA:MSG_NEXT_ON_HINT", I18N.Get(turn == PlazaMap.Black ? "PLAZA:WORD_BLACK" : "PLAZA:WORD_WHITE"));
        (_ui.IsCellEmpty.Value, _ui.IsCellTaken.Value) = (board[cell] == PlazaMap.Empty, board[cell] != PlazaMap.Empty);
        _ui.FlipButton.Enable = board[cell] != PlazaMap.Empty;
        (_ui.IsBlackNext.Value, _ui.IsWhiteNext.Value) = (NextStone(board, cell) == PlazaMap.Black, NextStone(board, cell) == PlazaMap.White);
        // Both colours are tested regardless of whose turn it is, unlike in NextStone.
        _ui.BlackButton.Enable = board.CanPlace(cell, PlazaMap.Black);
        _ui.WhiteButton.Enable = board.CanPlace(cell, PlazaMap.White);
    }

    /// <summary>Places a stone of the colour that plays next on the cell below the avatar, if the rules allow it.</summary>
    private void PlaceNextStone()
    {
        // _shownCell keeps its value after the panel closes, so BoardActive must be tested as
        // well.
        if (_ui.BoardActive && _shownCell is var (board, cell) && NextStone(board, cell) is var colour and not PlazaMap.Empty)
            SendToBoard(colour);
    }

    /// <summary>
    /// Empty means that no stone can be placed: the cell is taken, the rules forbid it or the game
    /// is over.
    /// </summary>
    private static int NextStone(PlazaBoard board, StCellCoord cell) =>
        board[cell] == PlazaMap.Empty && board.CanPlace(cell, board.Turn) ? board.Turn : PlazaMap.Empty;

    private void SendToBoard(int value)
    {
        _buttons.Hide();
        // The board's ID and the value travel in one number, and the position tells the cell.
        if (View?.MyPlayer is { } me && View.Map[new StCellCoord(me.Position)]?.BoardID is { } board)
            Server.SendPlazaBoard(me.Position, board | value);
    }

    /// <summary>
    /// Lines from users whose entry is still queued are dropped, as are those that arrive outside
    /// the plaza.
    /// </summary>
    private void ApplyChat(string loginID, string text) => View?.Players.GetValueOrDefault(loginID)?.OnChat(_bubbles, TypedText.WithEmoji(text));

    /// <summary>Shows an emotion. Words such as "haha" don't move the characters here.</summary>
    private void Act(string loginID, string text, bool isTeamChat, ChatActing? acting)
    {
        if (acting is not { WithBubble: true } || View?.Players.GetValueOrDefault(loginID) is not { } player)
            return;
        // A walking character keeps its walk animation and shows only the bubble.
        if (player.HasArrived)
            player.Animate(acting.AnimationState);
        player.OnEmotion(_bubbles, acting.EmojiID);
        if (acting.SoundOf(player.Profile.char_id) is { Length: > 0 } sound)
            EmoteSoundManager.Instance.Play(player == View.MyPlayer, sound);
    }
}
