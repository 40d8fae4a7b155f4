/*
 * Requests a partnership, hands the reply to the caller, and plays the ceremonies that the two
 * players haven't been shown. TryShowBecamePartner runs its requests in sequence: the partnership,
 * the player's own profile, and the mark that the ceremony was shown. Only then does it open a
 * popup. Each popup carries the next step as onClosed, so closing one opens the next ceremony or
 * runs onComplete. The requests and popups belong to the opener's Lifetime, so they end with it.
 */
using Kiv.Client.Figures;
using Kiv.Client.Lobby;
using Kiv.Client.Widgets;
using Kiv.Tables.Economy.Clubs;
using static Kiv.Protocol.PartnerEventStatus;

namespace Kiv.Client.Profile;

/// <summary>The ceremony for a new partnership and for each of its new levels. Each of the two partners sees it once.</summary>
public sealed class PopupImplBecamePartner(Action? onClosed) : OwningPopup(UISlotType.kPartner_Popup_BecamePartner)
{
    /// <summary>
    /// Equals the number of places in ShowCeremonyEffect, and is the highest number used in the
    /// name of a sound clip. Change all of them together.
    /// </summary>
    private const int Grandest = 5;

    /// <summary>
    /// Requests the partnership and plays the ceremonies that are due. <paramref name="onComplete"/> runs even after a failure, unless the
    /// opener has closed.
    /// </summary>
    public static void TryShowBecamePartner(string loginId, Lifetime opener, Action<SCShowPartner>? onReply, Action? onComplete)
    {
        opener.Add(Server.SendCSSCShowPartner(new() { target_open_id = loginId }, reply =>
        {
            // Runs before any ceremony and also for a failed reply, so the caller must check the
            // result itself.
            onReply?.Invoke(reply);
            if (reply.partner_info is { shown_status: PES_MATCHING or PES_LEVEL_UP } pair)
                opener.Add(Server.SendRequestMySocialProfile(mine => Play(pair, mine), true, _ => onComplete?.Invoke()));
            else
                onComplete?.Invoke();
        }));

        // The mark is sent before the popup opens, and a refused mark means no ceremony.
        void Play(SCShowPartner.PartnerInfo pair, PbUserProfile mine) => opener.Add(Server.SendRequestSetShownPartner(marked =>
        {
            // Open reads both partner fields, so they must be present. A new partnership that is
            // already above level 1 gets two ceremonies: at level 3 it plays 1 and then 3, without
            // 2.
            if (marked.result != ErrorCode.EC_OK || mine.partner_profile == null || mine.partner_character == null)
                onComplete?.Invoke();
            else if (pair is { shown_status: PES_MATCHING, partner_level: > 1 })
                Ceremony(1, () => Ceremony(pair.partner_level, onComplete));
            else
                Ceremony(pair.partner_level, onComplete);

            void Ceremony(int level, Action? next) => opener.Own(new PopupImplBecamePartner(next)).Open(mine, level, pair.ring_id);
        }));
    }

    public override bool ClosePopup()
    {
        // Unload comes first, so that this popup is gone before onClosed opens the next one.
        Unload();
        onClosed?.Invoke();
        return true;
    }

    private void Open(PbUserProfile mine, int level, int ring)
    {
        var (view, partner) = (Open<ProxyData_BecamePartner>(), mine.partner_profile);
        // Achievement notices pause during the ceremony; the entry in Life starts them again when
        // the popup ends, however it is closed.
        if (GameStageLobby.Instance.GetStageImpl<StageImplAchievementNotice>() is { } notices)
        {
            notices.StopAchievementNotification();
            Life.Add(notices.StartAchievementNotification);
        }
        view.NameTags[0].Show(mine.nickname, mine.Picture());
        view.NameTags[1].Show(partner.nickname, partner.Picture());
        // Pairs the first stand with the player and the second with the partner, in the order of
        // the name tags. Zip stops at the shorter of the two lists.
        foreach (var (stand, character) in view.Stands.Zip([mine.current_character, mine.partner_character]))
        {
            var figure = PanelImplCharacterView.Dress(stand, character);
            figure.RemoveBalloons();
            figure.SetDefaultAnimation(JOVMeshCharacter.EState.kPartner);
            figure.PlayAnimation(JOVMeshCharacter.EState.kPartner);
        }
        // A new partnership gets the same ceremony as the highest levels.
        var grandeur = level == 1 ? Grandest : Math.Min(Grandest, level);
        // Level 1 gives 5 and "partner_level_05", level 3 gives 3 and "partner_level_03", and
        // level 8 is cut to 5.
        SoundClipController.Instance.PlayFXClip($"partner_level_{grandeur:D2}");
        // Switches on the first effects up to grandeur: for 3, those at 0, 1 and 2.
        foreach (var (index, effect) in view.ShowCeremonyEffect.Index())
            effect.Value = index < grandeur;
        view.AnnouncementLabelText.Value = I18N.Format("PARTNER:MSG_PARTNER_SUCCESSFUL", partner.nickname);
        view.ShowJustCoupled.Value = level == 1;
        view.ShowLevelupInfo.Value = level > 1;
        view.RingIcon.Value = UIResourceWrapper.LoadItemSprite(ring);
        view.PartnerLevelText.Value = I18N.Format("PARTNER:WORD_LEVEL_REACHED", level);
        view.ConfirmButton.Value = () => ClosePopup();
        // At level 1 this asks for level 0; BonusAt gives 0 if the table has no such row.
        view.BonusBeforeText.Value = BonusAt(level - 1);
        view.BonusAfterText.Value = BonusAt(level);

        static string BonusAt(int level) => I18N.Format("COMMON:WORD_PARTY_BONUS_PLUS", PartnerTable.GetTableRow(level)?.PartyBonus ?? 0);
    }
}

public sealed class ProxyData_BecamePartner : ProxyData
{
    public readonly StringField AnnouncementLabelText = new(), BonusBeforeText = new(), BonusAfterText = new(), PartnerLevelText = new();
    public readonly BoolField ShowJustCoupled = new(), ShowLevelupInfo = new();
    public readonly SpriteField RingIcon = new();
    public readonly ButtonField ConfirmButton = new();

    /// <summary>The effects. Each level adds one with more hearts.</summary>
    [FieldCapacity(5)]
    public readonly BoolField[] ShowCeremonyEffect = Populate<BoolField>(5);
    public NameTag[] NameTags = [];
    public JOVGameControlHolder[] Stands = [];
}
