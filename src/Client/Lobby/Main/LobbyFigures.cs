/*
 * Keeps two character figures in step with the player's and the partner's data and sets the party
 * controls beside them. The constructor takes the slots from the background proxy and registers
 * the values whose change calls for a refresh. Refresh then works out one shared colour, lets each
 * Figure dress itself, and updates the club label and party buttons. Dispose parks the meshes in
 * MeshesStorage under the owner's id, from where a later Figure.Show can take them back.
 */
using Kiv.Client.Figures;
using Kiv.Client.Widgets;

namespace Kiv.Client.Lobby;

/// <summary>
/// The player's character on the island and, in a party, the partner's. When the player leaves the lobby, their meshes are kept for the
/// room.
/// </summary>
public sealed partial class LobbyFigures : ILobbyPart
{
    private readonly GameStageLobby _lobby;
    private readonly ProxyData_Lobby _view;
    private readonly Figure _player, _friend;
    private readonly string _loginID = DataManager.User.ServerData.LoginID;

    internal LobbyFigures(GameStageLobby lobby, ProxyData_Lobby view)
    {
        (_lobby, _view) = (lobby, view);
        // The lobby background must already be loaded, since a missing proxy fails on the next
        // lines. Slot 0 is the player's, slot 1 the partner's.
        var places = KivUIs.Instance.FindProxyBySlotType<ProxyData_LobbyBackground>(UISlotType.kBackground_Lobby_CharacterSlot)!;
        KivUIs.Instance.UpdateProxyAndControls(places);
        _player = new Figure(places.CharacterSlotSets[0]);
        _friend = new Figure(places.CharacterSlotSets[1]);
        view.OnFriendProfileClick.Value = OnClickPartyFriendProfile;
        lobby.RefreshOn(DataManager.Pet.CustomData.EquipedPetId);
        lobby.RefreshOn(DataManager.Characters.CustomData.Characters);
        lobby.RefreshOn(DataManager.Characters.ServerData.CurrentCharacterID);
        lobby.RefreshOn(DataManager.Friend.CustomData.PairingPlayerInfo);
        lobby.RefreshOn(DataManager.User.ServerData.ClubName);
    }

    public CharacterDecoration PlayerCharacterDeco => _player.Decoration;
    public CharacterDecoration FriendCharacterDeco => _friend.Decoration;

    public void Refresh()
    {
        var party = _lobby.Party;
        var mine = DataManager.Characters.GetCurrentCharacter();
        // Null without a partner, which makes _friend.Show below clear the second slot.
        var friends = party.HasFriend ? DataManager.Characters.GetOtherCharacter(party.FriendId) : null;
        // In a party, both characters wear the leader's colour.
        var color = TeamColorHelper.GetTeamColorIndex(party.Decides ? mine : friends ?? mine).Owner;
        _player.Show(_loginID, mine, DataManager.Pet.CustomData.EquipedPetId, color);
        _friend.Show(party.FriendId, friends, DataManager.Friend.CustomData.PairingPlayerInfo.Value?.EquippedPetID, color);
        // Must come after Show: a changed look forgets the resting state, and this call sets it
        // again on the newly dressed character.
        _player.Rest(MatchEntry.GetInsufficientGameItemId() != 0 ? JOVMeshCharacter.EState.kNoItem : JOVMeshCharacter.EState.kStand);
        var club = DataManager.User.ServerData.ClubName.Value;
        _view.ClubLabelActive.Value = club != "";
        _view.ClubLabel.Value = club == "" ? "" : $"[{club}]";
        ShowParty(party, _lobby.Matching);
    }

    public void Dispose()
    {
        _player.Park(_loginID);
        // FriendId is read at this moment, so the party must still name the partner here for the
        // mesh to be stored under the right owner.
        _friend.Park(_lobby.Party.FriendId);
    }

    private void ShowParty(LobbyParty party, MatchSearch search)
    {
        _view.ActiveFriendInviteBtn.Value = _lobby.Screens.Has(ELobbyScreen.kPartyInvitation) && !party.IsEngaged && !search.IsUnderWay;
        _view.ActiveInviteNow.Value = party.IsWaitingFriend;
        _view.ActiveUserInfo.Value = party.HasFriend && !party.IsWaitingFriend;
        _view.ActvieLeaderMarkForMyCharacter.Value = party.HasFriend && party.Decides;
        _view.ActiveLeadermarkForFriend.Value = !party.Decides;
        _view.InvitedFriendnickName.Value = party.FriendNickname;
        _view.InvitedFriendLv.Value = I18N.Format("COMMON:WORD_LV", party.FriendLevel);
        // Leaving is blocked while the match waits for the join to be confirmed.
        _view.LeaveParty.Enable = search.State != EMatchingStateType.kJoinConfirm;
        _view.TeamMatchButtton.Enable = !party.IsWaitingFriend;
    }

    private void OnClickPartyFriendProfile()
    {
        // The click does nothing without pairing data or when the profile screen isn't available.
        if (_lobby.Party.LastPartyParingDataContext is not { } party || !_lobby.Screens.Has(ELobbyScreen.kProfile))
            return;
        KivGameServerManager.Instance.SendRequestSocialProfile(party.FriendId, null, forceUpdateCache: true);
        _lobby.OpenProfile(party.FriendId, party.FriendNickname);
    }

    /// <summary>A place for a character on the island. The character is dressed again only if its look has changed.</summary>
    private sealed class Figure(CommonProxySets.CharacterSlotSet place)
    {
        /// <summary>
        /// Key of the look last shown, empty for no character. Character 3 without a pet, in colour
        /// 1, with parts 10 and 11 and balloon 5 gives "3,0,1,10,11,5".
        /// </summary>
        private string _look = "";
        /// <summary>
        /// The resting state last set, or null when the next Rest has to apply its state whatever
        /// it is.
        /// </summary>
        private JOVMeshCharacter.EState? _rest;

        public CharacterDecoration Decoration { get; } = new(place);

        public void Show(string owner, CharacterDataContainer? character, int? pet, int color)
        {
            var look = character == null ? "" : string.Join(',', [character.Characterid, pet ?? 0, color, .. character.PartIDs, .. character.BalloonIDs]);
            Decoration.Enable = character != null;
            // An equal key isn't enough for a character: its mesh must also still be in the slot,
            // otherwise it is built again. An empty slot that stays empty needs nothing.
            if (look == _look && (character == null || Decoration.GetCharacter() != null))
                return;
            (_look, _rest) = (look, null);
            if (character == null)
            {
                Decoration.Destroy();
                return;
            }

            // A stored mesh is taken only if the slot has none. Park stripped its animation clips,
            // so the presets are loaded again before it can stand. Decoration.Show below runs in
            // either case and applies the current parts, pet and colour.
            if (Decoration.GetCharacter() == null && Decoration.SetCharacetrFromStorage(owner))
            {
                Decoration.SetMeshAnimationPreset(JOVMeshCharacter.EAnimationPreset.kLobby, JOVMeshCharacter.EAnimationPreset.kEmotion);
                Decoration.PlayAnimation(JOVMeshCharacter.EState.kStand);
            }

            Decoration.Show(character.Characterid, character.PartIDs, character.BalloonIDs, pet, color);
        }

        public void Rest(JOVMeshCharacter.EState state)
        {
            // Repeated refreshes with the same state leave the running animation alone. The
            // assignment inside the call records the state as it is applied.
            if (state != _rest)
                Decoration.SetDefaultAnimation((_rest = state).Value);
        }

        public void Park(string owner)
        {
            // The order of the tests matters: the mesh is taken out of the decoration only once it
            // is known that the owner has an id and that no mesh is stored under it. A mesh that
            // isn't handed over goes with Destroy below.
            if (owner != "" && !MeshesStorage.Instance.IsStored(owner) && Decoration.ReturnCharacter() is { } mesh)
            {
                // Clips are removed before storing; whoever takes the mesh out must load its own,
                // as Show does.
                mesh.RemoveAnimationClips();
                MeshesStorage.Instance.StoreMesh(owner, mesh);
            }

            Decoration.Destroy();
        }
    }
}
