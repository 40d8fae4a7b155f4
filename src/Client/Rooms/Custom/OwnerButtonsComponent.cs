using Kiv.Client.Widgets;
using Kiv.Tables.Match;
using EButtonTypes = Kiv.Client.Widgets.ProxyData_GameControl_MatchPlayerSlot_CustomSet.EButtonTypes;

namespace Kiv.Client.Rooms;

/// <summary>
/// The buttons that the owner has at each place: to invite a player to an empty place, to remove a player, or to change a computer player's
/// settings.
/// </summary>
internal sealed class OwnerButtonsComponent(ReactivePlayerComponent players, FriendInviteComponent invitations, AISettingComponent bots)
    : BaseMatchingComponent
{
    private bool _isStarting;

    public override void Init() => players.PlaceDrawn += Draw;
    public override void OnCountDown(MatchData.StMatchCountDown countdown) => _isStarting = IsCommitted(countdown);

    private static void KickPlayer(PlayerSlotData player)
    {
        if (IsLocked)
            return;
        var openId = player.OpenId;
        SharedOkCancelMessagebox.Instance.Add("", I18N.Format("CUSTOMMATCH:MSG_OUT", TypedText.Plain(player.Name)), () =>
        {
            // While the popup was open, the player may have left and another may have taken the place, so look for the player again.
            if (Room.IsMyPlayerLeader && Room.Slots.Find(slot => slot.OpenId == openId) is { } kicked)
                Server.SendCSSCMatchKickUser(new() { slot = kicked.SlotIndex });
        }, optionalParam: new() { PrefersCancel = true });
    }

    private void Draw(int index, PlayerPlace place)
    {
        var (buttons, player) = (place.OwnerButtons, place.Player);
        var isBot = player?.State.IsAI == true;
        var difficulty = player?.State.AIDifficulty ?? CustomAiMode.CAM_NONE;
        buttons.Active.Value = Room.IsMyPlayerLeader && !_isStarting && (player == null || !Room.IsMyIndex(player.SlotIndex));
        Offer(EButtonTypes.kInvite, player == null && !place.IsClosed, () => invitations.OpenWindow(RoomLayout.TeamOf(Room, index)));
        Offer(EButtonTypes.kKick, player != null, () => KickPlayer(player!));
        Offer(EButtonTypes.kAISetting, isBot, () => bots.Open(player!));
        Offer(EButtonTypes.kUpGradeAI, isBot, () => bots.ChangeLevel(player!, 1), difficulty.Upgradeable());
        Offer(EButtonTypes.kDownGradeAI, isBot, () => bots.ChangeLevel(player!, -1), difficulty.Downgradeable());

        void Offer(EButtonTypes type, bool isShown, Action action, bool isEnabled = true)
        {
            var set = buttons.CustomMatchButton[(int)type];
            set.Active.Value = isShown;
            set.Button.Value = () =>
            {
                if (!place.HasJustSwapped)
                    action();
            };
            set.Button.Enable = isEnabled;
        }
    }
}
