/*
 * Puts a profile's character on a stand, alone or beside the partner's, with name tags for a pair.
 * Show chooses the layout, refreshes the tags, and calls Dress only when the pair of ids differs
 * from the one in _shown. Dress and PartsOf are static and keep no state, so other code can dress
 * a stand or list a character's items without this component.
 */
using Kiv.Client.Figures;
using Kiv.Client.Widgets;

namespace Kiv.Client.Profile;

/// <summary>The character of the profile's player, and beside it the partner's: <c>use UI/Profile/Parts/figures</c>.</summary>
public sealed class PanelImplCharacterView : Component
{
    /// <summary>
    /// The ids for which figures were last created; null before the first time, which equals no
    /// pair.
    /// </summary>
    private (string Player, string? Partner)? _shown;

    public SceneObject Single = null!, Pair = null!;
    public JOVGameControlHolder SingleStand = null!;
    public JOVGameControlHolder[] Stands = [];
    public NameTag[] NameTags = [];

    /// <summary>
    /// Empty slots are null and are dropped. Speech bubbles aren't included, so callers that need
    /// them add item_bubbles themselves.
    /// </summary>
    public static IEnumerable<int> PartsOf(PbCharacter character) => ((PbItem?[])
    [
        character.item_head, character.item_body, character.item_face, character.item_effect, character.item_foothold, character.item_probs,
        character.item_rear, character.item_hat,
    ]).OfType<PbItem>().Select(item => item.item_id);

    public static CharacterDecoration Dress(JOVGameControlHolder stand, PbCharacter character, long petId = 0)
    {
        // The stand is loaded before its ControlProxyData is read for the decoration.
        stand.DefaultLoad();
        var figure = ((ProxyData_GameControl_PlayerSlot_DecorationSet)stand.ControlProxyData!).GetDecoration();
        figure.Show(character.char_id, PartsOf(character), character.item_bubbles.Select(bubble => bubble.item_id), (int)petId,
            TeamColorHelper.GetOwnerColorIndex(character));
        return figure;
    }

    /// <summary>Shows the characters. They are created again only if the player or the partner has changed.</summary>
    public void Show(PbUserProfile profile, Action<string, string> openProfile)
    {
        // A partner counts only if the character is there too; otherwise the single layout is
        // used.
        var partner = profile.partner_character == null ? null : profile.partner_profile;
        (Single.ActiveSelf, Pair.ActiveSelf) = (partner == null, partner != null);
        if (partner != null)
        {
            // The tags are filled before the early return below, so a new name or picture appears
            // without creating the figures again.
            NameTags[0].Show(profile.nickname, profile.Picture(), () => openProfile(profile.openid, profile.nickname));
            NameTags[1].Show(partner.nickname, partner.Picture(), () => openProfile(partner.open_id, partner.nickname));
        }
        // A profile without a character leaves _shown as it was, so a later call that has one
        // still creates the figure.
        if (_shown == (profile.openid, partner?.open_id) || profile.current_character == null)
            return;
        _shown = (profile.openid, partner?.open_id);
        Dress(partner == null ? SingleStand : Stands[0], profile.current_character, profile.current_pet_id).PlayAnimation(JOVMeshCharacter.EState.kStand);
        if (partner != null)
            Dress(Stands[1], profile.partner_character!, profile.partner_pet_id).PlayAnimation(JOVMeshCharacter.EState.kStand);
    }
}

/// <summary>A picture and a name above a character: <c>use UI/Profile/Parts/nametag</c>.</summary>
public sealed class NameTag : Component
{
    private Action? _onClick;

    public Portrait Portrait = null!;
    public JOVText Nickname = null!;

    public void Show(string nickname, PlayerPicture picture, Action? onClick = null)
    {
        (Nickname.Text, _onClick) = (nickname, onClick);
        Portrait.Show(picture);
    }

    /// <summary>
    /// A tag shown without an action ignores clicks.
    /// </summary>
    public void OnClick() => _onClick?.Invoke();
}
