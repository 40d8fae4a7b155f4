/*
 * Fills the identity widgets from a PbUserProfile and handles clicks on them. Show alone gives a
 * read-only card. Bind first stores the actions that the viewer may use and then calls Show, which
 * reads those actions to decide which edit marks and buttons appear. The click methods run the
 * stored actions on the profile shown last, so the card must be shown again when the profile
 * changes.
 */
using Kiv.Client.Platform;
using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using Kiv.Tables.Config;

namespace Kiv.Client.Profile;

/// <summary>
/// The player's name, picture and other facts, at the top of a panel or of the small card: <c>use UI/Profile/Parts/identity</c>.
/// </summary>
public sealed class IdentityCard : Component
{
    private const int MAX_SPEECH_LENGTH = 20;

    /// <summary>The colours for the credit, with one step for each quarter of the maximum.</summary>
    private static readonly Color[] CreditColors =
        [new(0.97f, 0.21f, 0.22f), new(1, 0.57f, 0.25f), new(1, 0.84f, 0.29f), new(0.56f, 0.8f, 0.27f), new(0, 0.69f, 0.94f)];

    /// <summary>
    /// Starts as an empty profile, so the click methods have a record to read before the first
    /// Show.
    /// </summary>
    private PbUserProfile _player = new();
    /// <summary>
    /// A null action means that the card doesn't offer that function. Show tests these to set the
    /// marks.
    /// </summary>
    private Action? _onPicture, _onSpeech, _onRegion, _onRecord;

    public Portrait Portrait = null!;
    public JOVText Nickname = null!, Level = null!, ClubName = null!, Speech = null!, RegionName = null!;
    public JOVImage GenderMark = null!;
    public JOVSlider CreditPointSlider = null!;
    public SceneObject ComputerMark = null!, EnlargeMark = null!, Club = null!, SpeechEditMark = null!, Credit = null!, Region = null!, RegionEditMark = null!;
    public JOVButtonEx CreditButton = null!;
    public JOVButton RegionButton = null!;
    public SpokenGreeting Voice = null!;

    public void Show(PbUserProfile player)
    {
        _player = player;
        var isMe = DataManager.User.IsMe(player.openid);
        Portrait.Show(player.Picture());
        Nickname.Text = player.nickname;
        Level.Text = I18N.Format("COMMON:WORD_LV", player.level);
        ClubName.Text = $"[{player.club_name}]";
        GenderMark.Sprite = PlayerCard.LoadGenderMark(player.gender);
        Club.ActiveSelf = !string.IsNullOrEmpty(player.club_name);
        ComputerMark.ActiveSelf = ComputerAccount.Is(player.openid);
        EnlargeMark.ActiveSelf = _onPicture != null && player.GetProfileImageUrl() != null;
        // The credit is tied to the greeting's edit right, so it appears only on the player's own
        // bound card.
        SpeechEditMark.ActiveSelf = Credit.ActiveSelf = isMe && _onSpeech != null;
        // An empty greeting becomes an invitation to write one for the owner, and a default text
        // for others.
        Speech.Text =
            player.greeting.ReplaceIfNullOrEmpty(I18N.Get(SpeechEditMark.ActiveSelf ? "PROFILE:MSG_WRITE_INTRODUCTION" : "PROFILE:MSG_INTRODUCTION_DEFAULT"))!;
        RegionName.Text = StringUtility.GetTranslatedLocaleName(player.region);
        // Set before the region's visibility, which depends on it: an owner without a region still
        // sees the row and can fill it in.
        RegionButton.Object.ActiveSelf = RegionEditMark.ActiveSelf = isMe && _onRegion != null;
        // The small card, on which nothing is bound, also says that a player hides their region.
        Region.ActiveSelf = _onPicture == null || RegionButton.Object.ActiveSelf || !string.IsNullOrEmpty(player.region);
        Voice.Show(player, isMe ? _onRecord : null);
        if (Credit.ActiveSelf)
            FillCreditInfo();
    }

    /// <summary>
    /// Fills the card on a panel. There, the picture can be enlarged, and players can change their own greeting and region.
    /// </summary>
    public void Bind(StageImplProfileWindow window, Lifetime panel)
    {
        // Set for other players' profiles too. Show therefore takes a null here as the sign of a
        // card that was never bound.
        _onPicture = window.OpenEnlargedProfileImagePopup;
        _onSpeech = window.IsMyProfile ? () => EditSpeech(panel) : null;
        _onRegion = window.IsMyProfile ? () => panel.Own(new PopupImplProfileChangeLocation()).Open(_player.region) : null;
        // Without a microphone, the popup is still offered if a greeting exists when the panel is
        // bound. Whether there is one is checked again at the click, on the current profile.
        var hasSpoken = window.Profile.social_data?.voice_info != null;
        _onRecord = window.IsMyProfile && (Host.Platform.HasMicrophone || hasSpoken)
            ? () => panel.Own(new PopupImplVoiceRecording()).Open(hasGreeting: _player.social_data?.voice_info != null) : null;
        // Must come last, because Show reads the actions assigned above.
        Show(window.Profile);
    }

    public void OnPicture() => _onPicture?.Invoke();

    public void OnRegion() => _onRegion?.Invoke();

    public void OnSpeech() => _onSpeech?.Invoke();

    public void CopyNickname() => Copy(_player.nickname, "PROFILE:MSG_POPUP_NICKNAME_COPIED");

    public void CopyClubName() => Copy(_player.club_name, "PROFILE:MSG_POPUP_CLUBNAME_COPIED");

    private static void Copy(string text, string notice)
    {
        SimpleClipboard.SetText(text);
        Tell.Line(notice, 1.5f, isModal: false);
    }

    private void FillCreditInfo()
    {
        // The points come from the logged-in user's data and not from the shown profile. That fits
        // because Show calls this only for the player's own card.
        var share = CreditPointSlider.Value =
            Math.Clamp((float)DataManager.User.ServerData.CreditPoint.Value / ConfigGlobalTable.GetInt("CreditPoint:MaxCreditPoint"), 0, 1);
        // The share times 4 is cut to an index from 0 to 4: 0.5 gives 2, 0.99 gives 3, and only a
        // full 1 reaches the last colour. The clamp above keeps the index inside the array.
        CreditPointSlider.FillRect!.Object.Get<JOVImage>()!.Color = CreditColors[(int)(share * 4)];
        // Plain assignment replaces the handlers, so repeated calls to Show don't stack them.
        CreditButton.OnPointerReleaseHandler = SharedTooltip.CloseTooltip;
        CreditButton.OnPointerHoldHandler = static () =>
            SharedTooltip.OpenContentsTooltip(JOVResources.Load<Sprite>("UI/Mark/done"), I18N.Get("PROFILE:WORD_CREDIT"), I18N.Get("PROFILE:MSG_ABOUT_CREDIT"));
    }

    private void EditSpeech(Lifetime panel)
    {
        var editor = panel.Own(new PopupImplTextEdit());
        editor.Open("PROFILE:WORD_GREETING", _player.greeting ?? "", MAX_SPEECH_LENGTH, typed =>
        {
            var text = typed.Trim();
            // Unchanged text closes the editor without a request. The comparison uses the trimmed
            // text, so added spaces at the ends don't count as a change.
            if (text == _player.greeting)
                editor.Unload();
            else
                KivGameServerManager.Instance.SendRequestChangeProfileGreeting(_player.openid, text, editor.Unload, editor.Refuse);
        });
    }
}
