using Kiv.Client.Figures;
using Kiv.Client.Widgets;
using Kiv.Engine.Input;
using Kiv.Engine.Ui;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Tables.Guides;
using Kiv.Tables.Match;
using R3;
using EmojiRow = Kiv.Tables.Chat.ChatBubbleEmojisTable.ChatBubbleEmojisData;

namespace Kiv.Client.Match;

/// <summary>
/// Lets players send emoticons during a match: chosen ones, a call for help, and those that appear by themselves after pops and rescues.
/// </summary>
[HudSystem(EGameUISystemType.kChat)]
public sealed class IngameChatUISystem : GameUISystem
{
    private const float RestSeconds = 1.5f, ListSeconds = 4, KeysRestSeconds = 1;
    private const Key NextKey = Key.T, SendKey = Key.G, HelpKey = Key.H;
    private const string HelpPath = "help", KeysText = "INGAMEUI:MSG_EMOTICON_KEYS";
    private static readonly string Prefix = $"{KivGameServerManager.MESSAGE_PREFIX_EMOJI_CHAT}{KivGameServerManager.MESSAGE_PREFIX_SEPARATOR}";

    private ProxyData_IngameChatUI _model = null!;
    private float _restLeft;
    private float _helpRestLeft;
    private float _listLeft;
    private float _keysRestLeft;

    private static KivGameServerManager Server => KivGameServerManager.Instance;

    /// <summary>
    /// True if every player fights alone. Emoticons of rivals are hidden then, because so many balloons would cover the board.
    /// </summary>
    private bool IsIndividual => Core.ScoringMatchType.IsIndivisualMatch() || Core.CurrentGameMode.TeamCount() == 0;

    private List<IngameEmoticonListScrollItemData> Rows => [.. _model.EmoticonDataList.Value!.Cast<IngameEmoticonListScrollItemData>()];

    public void CallForHelp()
    {
        if (_helpRestLeft > 0 || Core.MyPlayer is not { } me || EmojisOf(me).FirstOrDefault(static row => row.EmojiPath == HelpPath) is not { } help)
            return;
        _helpRestLeft = RestSeconds;
        Tell(me, help);
        Server.SendCSMatchUpdateUserPref(new() { pref_info = { new() { pref_type = MatchPreferenceType.MPT_CRY, pref_value = 1 } } });
    }

    public override void OnMatchEnd() => IsActivated = _model.Active.Value = false;

    public override void Update(float delta)
    {
        (_restLeft, _helpRestLeft) = (_restLeft - delta, _helpRestLeft - delta);
        _model.OpenEmoticonList.Enable = _restLeft <= 0;
        _listLeft -= delta;
        if (_listLeft <= 0)
            _model.ShowEmoticonListPopup.Value = false;
        _model.Active.Value = IsActivated && Token.Server != null && Core.MyPlayer is { State: not Player.PlayerDeadState };
        // While a popped player waits to return, the same game pad buttons choose the super skill. A press that comes slightly too late
        // must not send an emoticon.
        _keysRestLeft = Core.MyPlayer is { State: Player.PlayerDeadState } ? KeysRestSeconds : _keysRestLeft - delta;
        if (_model.Active && _restLeft <= 0 && _keysRestLeft <= 0 && Token.PadView is { Locked: false })
            ChooseByKeys(Host.Current.Input);
    }

    protected override void OnInitialize(GamePlayUITable.GamePlayUIData row)
    {
        _model = Info.IngameChatUIHolder.Open<ProxyData_IngameChatUI>();
        _model.OpenEmoticonList.Value = ToggleList;
        _model.EmoticonPopup.Value = () => _model.ShowEmoticonListPopup.Value &= InputHelper.IsCurrentInputIgnoreMiniPopup();
        Listen<PlayerDeathEventData>(OnPlayerDeath);
        Listen<PlayerEscapedEventData>(escape =>
        {
            if (escape.Saviour != null)
                ShowAutoEmoji(escape.EscapedPlayer, SlotType.ST_SAVE_EMOJI, withSound: true);
        });
        Hold(Token.Server?.Chat?.Subscribe(OnChatMessageReceived));
    }

    private static IEnumerable<EmojiRow> EmojisOf(Player player) => EmojiBalloonController.EmojiList.Where(row => row.CharacterID == player.CharacterType);

    private void ToggleList()
    {
        if (_model.EmoticonDataList.Value is not [_, ..] && Core.MyPlayer is { } me)
            _model.EmoticonDataList.Value = [.. EmojisOf(me).OrderByDescending(static row => row.IsBuiltIn).Select(row => CreateRow(me, row))];
        _model.ShowEmoticonListPopup.Value = !_model.ShowEmoticonListPopup;
        Mark(-1);
    }

    /// <summary>
    /// Emoticons have their own keys, so that the player can keep walking while choosing. On a game pad the same button sends an emoticon
    /// and calls for help.
    /// </summary>
    private void ChooseByKeys(InputState input)
    {
        var sends = input.WasPressed(PadButton.LeftShoulder);
        if (input.WasPressed(NextKey) || input.WasPressed(PadButton.RightShoulder))
            MarkNext();
        else if (_model.ShowEmoticonListPopup && (sends || input.WasPressed(SendKey)))
            Rows.Find(static row => row.IsMarked)?.OnClick?.Invoke();
        else if (_model.ShowEmoticonListPopup && input.WasPressed(Key.Escape))
        {
            // Otherwise the same press would also pause the match.
            EventSystem.Current?.TakeCancel();
            ToggleList();
        }
        else if (Core.MyPlayer is { IsInBalloonState: true } me && (sends || input.WasPressed(HelpKey)) && OwnPlayerEffects.HasHelpers(me))
            CallForHelp();
    }

    /// <summary>
    /// Opens the list and marks the first emoticon, then marks the next one on each call. After the last emoticon that the user owns, the
    /// list closes.
    /// </summary>
    private void MarkNext()
    {
        var marked = _model.ShowEmoticonListPopup ? Rows.FindIndex(static row => row.IsMarked) : -1;
        if (!_model.ShowEmoticonListPopup)
            ToggleList();
        var next = Rows.FindIndex(marked + 1, static row => !row.IsLocked);
        Mark(next);
        if (next < 0)
            ToggleList();
        else
            _model.EmoticonDataList.JumpDataIndex(next, centerFocusing: true);
    }

    /// <summary>
    /// Marks an emoticon, and names the keys. A list that was opened by a key closes after a few seconds, because the player may have
    /// pressed the key by mistake. With -1 none is marked, because the player chooses with the mouse.
    /// </summary>
    private void Mark(int index)
    {
        _listLeft = index < 0 ? float.PositiveInfinity : ListSeconds;
        _model.HasKeysHint.Value = index >= 0;
        _model.KeysHint.Value = Host.Current.Input.UsesPad ? I18N.Format(KeysText, "RB", "LB")
            : I18N.Format(KeysText, GameKeys.NameOf(NextKey), GameKeys.NameOf(SendKey));
        foreach (var (at, row) in Rows.Index())
            row.IsMarked = at == index;
        _model.EmoticonDataList.RefreshVisibleItemViews();
    }

    private IngameEmoticonListScrollItemData CreateRow(Player me, EmojiRow row) => new()
    {
        ContentsItemId = row.EmojiID,
        EmojiSprite = Emoji.Of(row).LoadSingleFrame(1),
        IsIngame = true,
        IsLocked = !row.IsBuiltIn && !DataManager.Inventory.CustomData.Emoticons.Value.Values
            .Any(own => own.CharacterID == row.CharacterID && own.EmojiType == row.EmojiID && own.CanUseAfterExpire),
        OnClick = () =>
        {
            if (_restLeft > 0)
                return;
            (_restLeft, _model.ShowEmoticonListPopup.Value) = (RestSeconds, false);
            Animate(me, row);
            Tell(me, row);
        },
    };

    private void Tell(Player me, EmojiRow row)
    {
        ShowEmoji(me, row, withSound: true);
        Server.SendIngameChat(new() { LoginIdSender = Token.FindSlot(me)?.PlatformId ?? "", Nickname = Token.GetName(me), ChatText = Prefix + row.EmojiID });
    }

    private void OnChatMessageReceived(KivGameServerManager.ChatMessage message)
    {
        if (!message.ChatText.StartsWith(Prefix, StringComparison.Ordinal) || !int.TryParse(message.ChatText.AsSpan(Prefix.Length), out var id))
            return;
        if (Core.Players.Find(player => Token.FindSlot(player)?.PlatformId == message.LoginIdSender) is not { IsMe: false } sender
            || EmojisOf(sender).FirstOrDefault(row => row.EmojiID == id) is not { } emoji)
            return;
        var isSurvival = Core.Type == EGameModeType.kSurvival;
        var isRival = sender.Team != Core.MyPlayer?.Team;
        var isWatching = Core.MyPlayer == null || isSurvival && Core.GetMyTeamPlayers().TrueForAll(static player => player.State is Player.PlayerDeadState);
        // A rival's call for help is hidden, because it would show that the rival is trapped and can be popped.
        if (!isWatching && isRival && (isSurvival || emoji.EmojiPath == HelpPath && sender.IsInBalloonState))
            return;
        Animate(sender, emoji);
        if (!(IsIndividual && isRival))
            ShowEmoji(sender, emoji, withSound: true);
    }

    private void OnPlayerDeath(PlayerDeathEventData death)
    {
        var (dead, isHeard) = (death.DeadPlayer, !death.IsFinaleDeathEvent);
        var isFriend = dead.Team == Core.MyPlayer?.Team;
        if (death.PlayerWhoKilled is { } killer && (!IsIndividual || killer.Team == Core.MyPlayer?.Team))
            ShowAutoEmoji(killer, SlotType.ST_KILL_EMOJI, isHeard && !isFriend);
        if ((isFriend || !IsIndividual) && EmojisOf(dead).FirstOrDefault(IsSad) is { } sad)
            ShowEmoji(dead, sad, isHeard && isFriend);

        static bool IsSad(EmojiRow row) => row.AnimationState.Equals(nameof(JOVMeshCharacter.EState.kSad), StringComparison.OrdinalIgnoreCase);
    }

    private void Animate(Player player, EmojiRow row)
    {
        if (row.AnimationState.Length > 0)
            Token.View.AnimateCharacterByEmotion(player.UID, JOVMeshCharacter.ParseState(row.AnimationState));
    }

    private void ShowEmoji(Player player, EmojiRow row, bool withSound) =>
        Core.Events.SendEvent(new SendInGameEmojiEventData(player.UID, row.EmojiID, row.CharacterID, withSound));

    private void ShowAutoEmoji(Player player, SlotType place, bool withSound)
    {
        if (Token.FindSlot(player)?.Character.GetAutoEmoji(place) is > 0 and var item)
            Core.Events.SendEvent(new SendInGameEmojiEventData(player.UID, item, withSound));
    }
}

public sealed class ProxyData_IngameChatUI : ProxyData
{
    public readonly BoolField Active = new(), ShowEmoticonListPopup = new(), HasKeysHint = new();
    public readonly ButtonField OpenEmoticonList = new();
    public readonly ItemDataListField EmoticonDataList = new();
    public readonly StringField KeysHint = new();
    public readonly MiniPopupField EmoticonPopup = new();
}
