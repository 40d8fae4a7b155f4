/*
 * Fills the partner tab from the pair that the server sent, and offers the actions that change the
 * partnership. Begin opens the view, calls OnProfileChanged for the first name tag and gender, and
 * then writes the rest with its loop and ShowLevel. Index 0 is the player whose profile is open
 * and index 1 is the partner, in NameTags as in Profiles. The pair isn't updated in place: a new
 * ring or greeting ends in reload, which requests the state again and builds a new page.
 */
using Kiv.Client.Social;
using Kiv.Client.Widgets;
using Kiv.Tables.Config;
using Kiv.Tables.Economy.Clubs;
using Kiv.Tables.Items;

namespace Kiv.Client.Profile;

/// <summary>
/// The partner tab of a player with a partner. It shows both players with their greetings, the ring, and the partnership's level.
/// </summary>
public sealed class PanelImplPartnerCoupled(SCShowPartner.PartnerInfo pair, Action reload) : PartnerPage(UISlotType.kProfile_Panel_PartnerCoupled)
{
    private ProxyData_Profile_PartnerCoupled _view = null!;

    /// <summary>
    /// Needs _view, so it must not run before Begin has opened it. Begin calls it once itself to
    /// fill the first place.
    /// </summary>
    public override void OnProfileChanged()
    {
        _view.NameTags[0].Show(Window.Profile.nickname, Window.Profile.Picture(), () => Window.OpenOtherProfile(LoginId));
        _view.Profiles[0].ShowGender(Window.Profile.gender);
    }

    protected override void Begin()
    {
        _view = Open<ProxyData_Profile_PartnerCoupled>();
        OnProfileChanged();
        _view.NameTags[1].Show(pair.other_profile.nickname, pair.other_profile.Picture(), () => Window.OpenOtherProfile(pair.other_profile.open_id));
        foreach (var (index, (player, greeting)) in new[] { (pair.own_profile, pair.own_greeting), (pair.other_profile, pair.other_greeting) }.Index())
        {
            // The default text is for display. EditGreeting starts from the stored greeting, so
            // the default isn't offered there as the player's own words.
            _view.Profiles[index].PropopseMessage.Value = greeting.ReplaceIfNullOrEmpty(I18N.Get("PARTNER:MSG_GREETING_DEFAULT"));
            _view.Profiles[index].ShowGender(player.gender);
            _view.Profiles[index].IsComputer.Value = ComputerAccount.Is(player.open_id);
        }
        // The first day counts as day 1. Days drops the unfinished day, so 36 hours give 1 + 1 =
        // 2.
        _view.ElapsedDays.Value = I18N.Format("PARTNER:WORD_DAYS_TOGETHER", PlayerCards.Since(pair.start_date_ts).Days + 1);
        _view.RingName.Value = I18N.Get(ItemTable.GetTableRow(pair.ring_id)?.Name ?? "");
        _view.RingImage.Value = UIResourceWrapper.LoadItemSprite(pair.ring_id);
        ShowLevel();
        (_view.CanEdit.Value, _view.OpenEncyclopedia.Value) = (IsMyProfile, OpenEncyclopedia);
        (_view.Divorce.Value, _view.ChangeProposeMessage.Value) = (Divorce, EditGreeting);
        // A partner who isn't found among the friends gets a card made from the profile in the
        // pair.
        var other = PlayerActions.FriendOf(pair.other_profile.open_id)?.Card(showsStatus: false) ?? pair.other_profile.Card();
        _view.ReplaceRing.Value = () => AskFor(pair.other_profile.open_id, other).LoadToChangeRing(changed =>
        {
            reload();
            // The captured pair still holds the level from before the change. If the level
            // differs, this message is left out; the reload goes through PopupImplBecamePartner,
            // which plays the ceremony for a new level.
            if (changed.partner_level == pair.partner_level)
                Tell.Words(I18N.Format("PARTNER:MSG_SWITCH_RING_SUCCESSFUL", changed.partner_exp_delta), 2);
        });
    }

    private void ShowLevel()
    {
        // At the highest level goal is null: the bar is full and the text is the bare progress.
        // Otherwise 30 of 120 gives "30/120" and 0.25; the cast keeps the fraction, and Min stops
        // the bar at 1.
        var (progress, goal) = PartnerTable.Get()!.GetProgress(pair.partner_level, pair.partner_exp);
        _view.ActiveMaxLevelIcon.Value = goal == null;
        _view.PartyBonusLevel.Value = goal == null ? I18N.Get("COMMON:WORD_MAX") : $"{pair.partner_level}";
        (_view.PartyBonusProgressText.Value, _view.PartyBonusProgress.Value) =
            goal is { } need ? ($"{progress}/{need}", Math.Min(1, (float)progress / need)) : ($"{progress}", 1);
        _view.BonusPercentage.Value = I18N.Format("COMMON:WORD_PARTY_BONUS_PLUS", PartnerTable.GetTableRow(pair.partner_level)!.PartyBonus);
    }

    /// <summary>
    /// The request is sent after two confirmations, the second of which opens when the first is
    /// accepted.
    /// </summary>
    private void Divorce() => Life.Confirm("PARTNER:WORD_BREAKUP", I18N.Get("PARTNER:MSG_BREAKUP_CONFIRM"), () =>
        Life.Confirm("PARTNER:WORD_BREAKUP", I18N.Get("PARTNER:MSG_BREAKUP_CONFIRM_AGAIN"), () =>
            Server.SendRequestDivorcePartner(() => Tell.Words(About("PARTNER:MSG_BREAKUP_SUCCESSFUL", pair.other_profile)), ShowError),
            new() { PrefersCancel = true }), new() { PrefersCancel = true });

    private void EditGreeting()
    {
        var editor = Life.Own(new PopupImplTextEdit());
        editor.Open("PROFILE:WORD_GREETING", pair.own_greeting, ConfigGlobalTable.GetInt("Partner:CoupleGreetingMessageMaxLength"),
            text =>
            {
                editor.Unload();
                // Both outcomes lead to a reload: success directly, a failure through the callback
                // of its message box.
                Server.SendRequestChangePartnerGreeting(text, Life.Guard<SCShowPartner.PartnerInfo?>(_ => reload()), Life.Guard<ErrorCode>(code =>
                    SharedOkMessageBox.Instance.Add(code.ConvertToI18N(), reload)));
            }, isCut: false);
    }
}

public sealed class ProxyData_Profile_PartnerCoupled : ProxyData
{
    public readonly StringField PartyBonusLevel = new(), PartyBonusProgressText = new(), RingName = new(), ElapsedDays = new(), BonusPercentage = new();
    public readonly SliderField PartyBonusProgress = new();
    public readonly SpriteField RingImage = new();
    public readonly BoolField CanEdit = new(), ActiveMaxLevelIcon = new();
    public readonly ButtonField ReplaceRing = new(), Divorce = new(), ChangeProposeMessage = new(), OpenEncyclopedia = new();

    /// <summary>
    /// Begin writes both places by index, so the capacity and the argument of Populate must stay
    /// equal and at least 2.
    /// </summary>
    [FieldCapacity(2)]
    public readonly SimpleProfile[] Profiles = Populate<SimpleProfile>(2);
    public NameTag[] NameTags = [];

    public sealed class SimpleProfile
    {
        public readonly StringField PropopseMessage = new();
        public readonly SpriteField Gender = new();
        public readonly BoolField IsComputer = new();

        public void ShowGender(Gender gender) => Gender.Value = PlayerCard.LoadGenderMark(gender);
    }
}
