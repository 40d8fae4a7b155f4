/*
 * Shows the settings of a custom room and lets its owner change them. An arrow or a choice in the
 * mode list goes through Edit, which changes only the local copy and redraws it; OnStageUpdate
 * sends the copy later, or SendConfigSetting does so directly before the start. The server's reply
 * then confirms the copy or makes it revert to the room's settings. OnRefresh decides whether the
 * player is the owner, and thereby which of the two sets ShowSettings displays. The same view also
 * shows the observer, who has no place among the players.
 */
using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using Kiv.Tables.Match;
using R3;
using static Kiv.Tables.Match.CustomConfigTableExtension;
using EGameConfigType = Kiv.Client.Rooms.ProxyData_CustomMatchingRoom_GameConfig.EGameConfigType;

namespace Kiv.Client.Rooms;

/// <summary>
/// The settings of a custom room, and the observer's place. Guests see the server's settings. The owner changes a copy, which is sent at
/// most once a second.
/// </summary>
public sealed class GamePlayConfigComponent(ProxyData_CustomMatchingRoom_GameConfig view) : BaseMatchingComponent
{
    /// <summary>
    /// The owner's copy. Its hash is compared with the hash of the last synchronised settings to
    /// find out whether something is unsent.
    /// </summary>
    private readonly GamePlayConfig _edited = new();
    /// <summary>
    /// The list and the settings take turns: ShowGameModeList hides the settings, and this callback
    /// shows them again.
    /// </summary>
    private readonly Flyout _modes = new(view.ActiveGameModeList, () => view.ActiveGameConfigView.Value = true);
    private bool _isOwner, _isGone;

    private bool HasUnsentChanges => _isOwner && _edited.ConfigHash != _edited.LastSyncHash;

    /// <summary>
    /// Falls back to default settings while the room has none, so that ShowSettings needs no null
    /// case.
    /// </summary>
    private static GamePlayConfig Agreed => Room.Config ?? new GamePlayConfig();
    private int Mode => (int)_edited.Mode;

    public override void Init()
    {
        view.GameModeToggle.Value = ShowGameModeList;
        view.GameModeItemDataListMiniPopup.Value = _modes.Hide;
        view.ChangeToObserverButton.Value = view.ChangeToPlayerButton.Value = ChangeObserverOrPlayer;
        Bind(EGameConfigType.kMap, isNext => _edited.SetMapId(_edited.Mode, isNext ? NextMapId(Mode, _edited.MapId) : PrevMapId(Mode, _edited.MapId)));
        Bind(EGameConfigType.kGameTime, isNext =>
            _edited.GamePlayTimeLv = isNext ? NextPlayTimeId(Mode, _edited.GamePlayTimeLv) : PrevPlayTimeId(Mode, _edited.GamePlayTimeLv));
        Bind(EGameConfigType.kChargeSuperSkillTime, isNext =>
            _edited.SuperSkillCoolTimeId = Step(EConfigType.kSuperSkillCoolTimeRatio, _edited.SuperSkillCoolTimeId, isNext));
        Bind(EGameConfigType.kChargeGameItemTime, isNext => _edited.SkillCoolTimeId = Step(EConfigType.kSkillCoolTimeRatio, _edited.SkillCoolTimeId, isNext));

        static int Step(EConfigType type, int id, bool isNext) => isNext ? NextId(type, id) : PrevId(type, id);
    }

    public override void OnStageUpdate()
    {
        if (_isOwner && _edited.NeedSync)
            SendConfigSetting();
    }

    public override void OnRefresh(MatchDataContainer data)
    {
        // Must run before _isOwner is assigned, because it looks for the moment of becoming owner.
        // A new owner starts from the room's settings and not from an old copy. Later refreshes
        // leave the copy alone, so unsent changes survive them.
        if (data.IsMyPlayerLeader && !_isOwner)
            Revert();
        _isOwner = data.IsMyPlayerLeader;
        view.GameModeToggle.Enable = _isOwner && !IsReady;
        ShowSettings();
        ShowObserver(data);
    }

    public override void UILockEvent() => _modes.Hide();

    public override void OnDestory()
    {
        _isGone = true;
        _modes.Hide();
    }

    /// <summary>Sends changes at once, because they must reach the server before the owner's request to start.</summary>
    public void SendConfigSetting()
    {
        if (!HasUnsentChanges)
            return;
        // Mark the settings as sent before the reply arrives. Otherwise they would still count as
        // unsent meanwhile, and a change made during the wait couldn't be told apart from them.
        _edited.UpdateSync();
        Server.SendCSSCMatchUpdateConfig(_edited.CreateSendConfigMessage(), reply =>
        {
            TellRefusal(reply.result, 1);
            // The reply may come after the player has left the room. The refusal is still told,
            // but the view is no longer touched.
            if (_isGone)
                return;
            // A refusal drops the whole copy, including changes made since sending. After a
            // success the server's settings are taken over only if nothing has changed since: if
            // the owner sends map 2 and moves on to map 3 before the reply, map 3 stays and is
            // sent next.
            if (reply.result != ErrorCode.EC_OK)
                Revert();
            else if (!HasUnsentChanges)
                _edited.Set(reply.configs);
            ShowSettings();
        });
    }

    /// <summary>
    /// Only the owner can switch, in either direction. A full room stops just the way back, since
    /// an observer needs a free place to become a player. The request carries team 0 for an
    /// observer who returns and -1 for a player who becomes the observer.
    /// </summary>
    private static void ChangeObserverOrPlayer()
    {
        if (IsLocked || !Room.IsMyPlayerLeader)
            return;
        if (Room.IsMeObserver && Room.IsFull)
            Tell.Line("EC_CUSTOM_SLOT");
        else
            Server.SendCSSCMatchChangeTeam(new() { team = Room.IsMeObserver ? 0 : -1 });
    }

    /// <summary>
    /// UpdateSync has to follow Set; without it the settings just taken from the room would count
    /// as a change and be sent back.
    /// </summary>
    private void Revert()
    {
        _edited.Set(Agreed);
        _edited.UpdateSync();
    }

    /// <summary>
    /// Connects both arrows of a row to one step function, which gets true for next and false for
    /// previous. Going through Edit means that the lock and the ownership are checked at each
    /// click.
    /// </summary>
    private void Bind(EGameConfigType type, Action<bool> step)
    {
        var row = view.ControlSets[(int)type];
        row.PrevButton.Value = () => Edit(() => step(false));
        row.NextButton.Value = () => Edit(() => step(true));
    }

    private void Edit(Action change)
    {
        if (IsLocked || !_isOwner)
            return;
        change();
        ShowSettings();
    }

    private void ShowGameModeList()
    {
        if (IsLocked)
            return;
        _modes.Show();
        view.ActiveGameConfigView.Value = false;
        // The list is built anew each time it opens, so it marks the mode of the current copy and
        // follows the server's content version.
        view.GameModeItemDataList.ShowAt(AvailableGameModeIdentifiers(DataManager.Version.ServerData.ContentVersion).Select(id => new SimpleFilterScrollItemData
        {
            ContentsItemId = id,
            NameText = StringUtility.ToModeName(id),
            Selected = id == Mode,
            OnSelected = _ =>
            {
                _modes.Hide();
                Edit(() => _edited.Mode = (GameMode)id);
            },
        }), Mode);
    }

    private void ShowSettings()
    {
        var config = _isOwner ? _edited : Agreed;
        var mode = (int)config.Mode;
        view.GameModeLabel.Value = StringUtility.ToModeName(mode);
        // A map without a picture of its own gets the picture of its mode.
        view.ControlSets[(int)EGameConfigType.kMap].ConfigImage.Value = UIResourceWrapper.LoadCustomMapSprite(config.Mode, config.MapId)
            ?? UIResourceWrapper.Load<Sprite>(GameModesTable.GetTableRow(mode)?.ImagePath);
        // The arrows work only if there is something to choose: with a single map, 1 > 1 is false
        // and both are disabled. Guests don't see the arrows at all, as Active follows _isOwner.
        Show(EGameConfigType.kMap, GetData(mode, config.MapId) is { } map ? I18N.Get(map.Name) : "", GetEnableMaps(mode).Count > 1);
        Show(EGameConfigType.kGameTime, GetPlayTimeData(mode, config.GamePlayTimeLv)?.DisplayName, GetEnablePlayTime(mode).Count > 1);
        Show(EGameConfigType.kChargeSuperSkillTime, GetData(EConfigType.kSuperSkillCoolTimeRatio, config.SuperSkillCoolTimeId)?.DisplayName, true);
        Show(EGameConfigType.kChargeGameItemTime, GetData(EConfigType.kSkillCoolTimeRatio, config.SkillCoolTimeId)?.DisplayName, true);

        void Show(EGameConfigType type, string? text, bool hasChoice)
        {
            var row = view.ControlSets[(int)type];
            row.ConfigLabel.Value = text;
            row.Active.Value = _isOwner;
            row.PrevButton.Enable = row.NextButton.Enable = hasChoice && !IsReady;
        }
    }

    /// <summary>
    /// The button for becoming observer appears only for the owner and only while nobody observes.
    /// The button for returning appears to everyone once there is an observer, but only the owner
    /// can press it.
    /// </summary>
    private void ShowObserver(MatchDataContainer data)
    {
        var observer = data.ObserverSlot;
        view.ActiveChangeToObserverButton.Value = _isOwner && !data.IsValidObserverData;
        view.ActiveChangeToPlayerButton.Value = data.IsValidObserverData;
        view.ChangeToObserverButton.Enable = !IsReady;
        view.ChangeToPlayerButton.Enable = _isOwner && !IsReady;
        if (!data.IsValidObserverData)
            return;
        view.LabelObserverName.Value = observer.Name;
        view.LabelObserverLevel.Value = I18N.Format("COMMON:WORD_LV", observer.UserLevel);
        // A lost connection takes precedence, so an observer who dropped out during a match is
        // shown as disconnected and not as still playing.
        view.LabelObserverState.Value = I18N.Get(
            observer.State.Detached ? "PS_CONNECTION_LOST" : observer.State.Playing ? "ROOM:WORD_STILL_PLAYING" : "ROOM:WORD_WATCHING");
        view.ObserverPortrait.Show(PlayerPicture.Of(observer));
    }
}

public sealed class ProxyData_CustomMatchingRoom_GameConfig : ProxyData
{
    public readonly BoolField ActiveGameConfigView = new(), ActiveGameModeList = new(), ActiveInviteAIButton = new(),
        ActiveChangeToObserverButton = new(), ActiveChangeToPlayerButton = new();
    /// <summary>
    /// Indexed by casting EGameConfigType to int, so there must be one control for each value and
    /// the values must run from 0 without gaps.
    /// </summary>
    [FieldIndexer(typeof(EGameConfigType))] public readonly GameConfigControl[] ControlSets = Populate<GameConfigControl, EGameConfigType>();
    public readonly ButtonField GameModeToggle = new(), InviteAIButton = new(), ChangeToObserverButton = new(), ChangeToPlayerButton = new();
    public readonly MiniPopupField GameModeItemDataListMiniPopup = new();
    public readonly StringField GameModeLabel = new(), LabelObserverLevel = new(), LabelObserverName = new(), LabelObserverState = new();
    public readonly ItemDataListField GameModeItemDataList = new();
    /// <summary>
    /// The stage writes the observer's chat here, because he has no place at which a bubble could
    /// appear.
    /// </summary>
    public readonly ChatBubbleField ObserverChatBubble = new();

    public Portrait ObserverPortrait = null!;

    public enum EGameConfigType { kMap, kGameTime, kChargeSuperSkillTime, kChargeGameItemTime }

    public sealed class GameConfigControl
    {
        /// <summary>Whether the arrows for changing the setting are shown.</summary>
        public readonly BoolField Active = new();
        public readonly StringField ConfigLabel = new();
        /// <summary>
        /// ShowSettings fills this for the map's row only.
        /// </summary>
        public readonly SpriteField ConfigImage = new();
        public readonly ButtonField PrevButton = new(), NextButton = new();
    }
}
