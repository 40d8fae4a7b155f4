/*
 * Holds the bound fields of one stand and fills them for a player. Show writes the name plate from
 * the match and calls ShowFigure for the character; a caller without a match can use ShowFigure
 * alone. ShowFigure sets IsPresent and Release clears it, and Say speaks only while it is set.
 * Speech is tied to OpenId, which Show sets.
 */
using Kiv.Client.Figures;
using Kiv.Client.Match;
using Kiv.Client.Profile;
using Kiv.Client.Rooms;
using Kiv.Client.Widgets;
using Kiv.Tables.Match;
using static Kiv.Client.Ui.ProxyData;

namespace Kiv.Client.Results;

/// <summary>A player on a stand, with the name plate: <c>use UI/Results/Parts/place</c>.</summary>
public sealed class ResultPlace
{
    public readonly BoolField Active = new(), IsPresent = new(), IsComputer = new(), ActiveMVPIcon = new(), ActiveTagMe = new(), LadderActive = new();
    public readonly StringField Name = new(), Level = new(), ClubTag = new(), LadderRating = new();
    public readonly SpriteField Tier = new();
    public readonly GameControlHolderField Stand = new(), Talk = new();
    public readonly PersonalRequest Requests = new();
    public readonly ButtonField Profile = new();

    public string OpenId { get; set; } = "";

    /// <summary>
    /// Fetched from the stand at each access, not kept. The stand must already have its decoration
    /// set, because a missing one isn't checked for.
    /// </summary>
    public CharacterDecoration Decoration => Stand.GetProxyData<ProxyData_GameControl_PlayerSlot_DecorationSet>()!.GetDecoration();

    private ProxyData_GameControl_PlayerSlot_ChatBubbleSet Bubbles => Talk.GetProxyData<ProxyData_GameControl_PlayerSlot_ChatBubbleSet>()!;

    /// <summary>
    /// The caller chooses the pose, so it can differ from the player's outcome in the match. The
    /// name plate takes its facts from the match.
    /// </summary>
    public void Show(FinishedMatch match, PlayerSlotData slot, EGameResultType pose)
    {
        var result = match.ResultOf(slot);
        // Results other than a win, draw or loss, such as kRetire, leave both figures standing.
        // For a zombie only the pet's half of the pair has an effect, since ShowFigure replaces
        // the other.
        var (character, pet) = pose switch
        {
            EGameResultType.kWin => (JOVMeshCharacter.EState.kWin, JOVMeshPet.EState.kHappy),
            EGameResultType.kDraw => (JOVMeshCharacter.EState.kDraw, JOVMeshPet.EState.kStand),
            EGameResultType.kLose => (JOVMeshCharacter.EState.kLose, JOVMeshPet.EState.kSad),
            _ => (JOVMeshCharacter.EState.kStand, JOVMeshPet.EState.kStand),
        };
        OpenId = slot.OpenId;
        IsComputer.Value = slot.IsComputer;
        Profile.LeadTo(slot);
        ShowFigure(slot.Character, character, pet, match.IsZombie(slot), match.ColorOf(slot));
        Name.Value = slot.Name;
        (Name.ColorValue, Name.OutlineColorValue) = Pictures.NameColors(ENicknameColorType.kTeamColor, match.ColorOf(slot));
        ClubTag.Value = slot.ClubName;
        ActiveMVPIcon.Value = result.is_mvp;
        ActiveTagMe.Value = slot == match.Me;
        // For a player who has quit, the level comes from the slot instead of the result.
        var level = match.OutcomeOf(slot) == EGameResultType.kRetire ? slot.UserLevel : result.user_level;
        Level.Value = match.Mode.HideLevel ? "" : I18N.Format("COMMON:WORD_LV", level);
        // Only people have a rating. In scoring modes, the others are shown with 0.
        var hasRating = !match.IsRehearsal && (result.ladder_profile != null || match.Type >= EResultType.kScoringLadderTeam);
        // The tier and the rating have separate switches, so a mode can hide one and keep the
        // other.
        LadderActive.Value = hasRating && !match.Mode.HideLadderTier;
        // Without a ladder profile, the picture is the one for LADDER_UNRANK.
        Tier.Value = UIResourceWrapper.LoadLadderSprite((int)(result.ladder_profile?.ladder_tier ?? LadderTierType.LADDER_UNRANK));
        LadderRating.Value = hasRating && !match.Mode.HideLadderRating ? $"{result.ladder_profile?.ladder_rating ?? 0}" : "";
    }

    /// <summary>Shows only the character, which keeps its pose.</summary>
    /// <param name="teamColor">The index of the team's colour; null for the character's own colour.</param>
    public void ShowFigure(
        StSlotCharacter figure, JOVMeshCharacter.EState pose, JOVMeshPet.EState petPose, bool isZombie = false, int? teamColor = null)
    {
        Active.Value = IsPresent.Value = true;
        var decoration = Decoration;
        // A zombie has another mesh, so the present character is taken out and destroyed before
        // the hunter is bound. This must come before decoration.Show, which also gets no parts, so
        // that the player's outfit isn't asked for on the hunter.
        if (isZombie)
        {
            decoration.ReturnCharacter()?.Object.Destroy();
            decoration.BindCharacter(JOVMeshCreator.Instance.CreateHunter(figure.Id));
        }
        decoration.Show(figure.Id, isZombie ? [] : figure.Parts, figure.Balloons, figure.PetID, teamColor);
        // The presets follow the same choice as the poses below: zombies use kSpawn and kStand
        // with the in-game preset, others their pose with the result and emotion presets.
        decoration.SetMeshAnimationPreset(
            isZombie ? [JOVMeshCharacter.EAnimationPreset.kIngame] : [JOVMeshCharacter.EAnimationPreset.kResult, JOVMeshCharacter.EAnimationPreset.kEmotion]);
        decoration.SetDefaultAnimation(isZombie ? JOVMeshCharacter.EState.kStand : pose);
        decoration.PlayAnimation(isZombie ? JOVMeshCharacter.EState.kSpawn : pose);
        // The pet is optional, and its pose doesn't depend on whether the character is a zombie.
        decoration.Pet?.SetDefaultAnimation(petPose);
        decoration.Pet?.PlayAnimation(petPose);
    }

    /// <returns>The sound that belongs to the line.</returns>
    public AudioPlayInfo? Say(string text, bool isTeamChat, ChatActing? acting) =>
        IsPresent ? new Speaker(OpenId, Decoration, Bubbles).Say(text, isTeamChat, isTeamMate: true, acting, alwaysShowsEmoji: true) : null;

    public void ShowAutoEmoji(int itemId) => Bubbles.ShowAutoEmoji(itemId);

    public void Hush() => Bubbles.Active.Value = false;

    /// <summary>Removes the character of a player who has left. The stand stays empty.</summary>
    public void Release()
    {
        // The check lets Release run twice, or before a figure was shown, without touching the
        // decoration.
        if (IsPresent)
            Decoration.Destroy();
        // Active stays as it is, which keeps the empty stand in view. From here on Say returns
        // null.
        IsPresent.Value = false;
    }
}
