/*
 * Shows one picture of an album in large next to small previews, and sends the likes, views,
 * deletions and reports that concern it. Open must come first, because it sets the view that the
 * rest writes to. RefreshWindow chooses the large picture, and Draw then writes the view from the
 * owner's profile, the focused record and the set of counted actions. Replies from the server
 * change the picture records in place and draw again. Follow can replace those records at any time
 * between, so code that runs after a reply finds its picture by id.
 */
using Kiv.Client.Reports;
using Kiv.Client.WebImages;
using Kiv.Client.Widgets;
using PictureInfo = Kiv.Protocol.PbUserProfile.SocialData.PictureInfo;

namespace Kiv.Client.Profile;

/// <summary>
/// A player's album. Visitors can like and report pictures, and their views are counted. The owner can add and delete pictures.
/// </summary>
public sealed class PopupImplPersonalAlbum(PbUserProfile profile, WebImageDownloader downloader, Action addPicture, Action onChanged)
    : OwningPopup(UISlotType.kProfile_PersonalAlbumPopup)
{
    private static readonly Color Dimmed = Color.Parse("#CAD0D6"), Liked = Color.Parse("#A6B1B8"), Likeable = Color.Parse("#0277F2"),
        Eye = Color.Parse("#154D75"), Views = Color.Parse("#325576");

    /// <summary>What the server has counted since the player chose the large picture.</summary>
    private readonly HashSet<ImageActionType> _counted = [];
    private ProxyData_Profile_PersonalAlbum _view = null!;
    private PbUserProfile _owner = profile;
    /// <summary>
    /// Starts as an empty record, so that RefreshWindow can compare ids before any picture has been
    /// chosen.
    /// </summary>
    private PictureInfo _focused = new();

    /// <summary>
    /// Read through _owner on each use, so that after Follow the newer list is in effect at once.
    /// </summary>
    private List<PictureInfo> Pictures => _owner.social_data.picture_list;
    private bool IsMine => DataManager.User.IsMe(_owner.openid);

    public void Open(int index)
    {
        _view = Open<ProxyData_Profile_PersonalAlbum>();
        _view.CloseButton.Value = Unload;
        _view.AddPickButton.Value = addPicture;
        _view.ReportButton.Value = Report;
        _view.HeartButton.Value = () => Act(ImageActionType.IAT_LIKE);
        _view.DeleteButton.Value = () => Life.Confirm("COMMON:WORD_DELETE", I18N.Get("COMMON:MSG_DELETE_CONFIRM"), Delete, new() { PrefersCancel = true });
        RefreshWindow(index);
    }

    /// <summary>Shows a newer copy of the profile, which brings its own list of pictures.</summary>
    public void Follow(PbUserProfile newer)
    {
        _owner = newer;
        // Keeps the same picture in large if the newer list still has it. Otherwise FindIndex
        // gives -1, which Max turns into 0, the first picture.
        if (IsShowing)
            RefreshWindow(Math.Max(0, Pictures.FindIndex(picture => picture.picture_id == _focused.picture_id)));
    }

    public void RefreshWindow(int index)
    {
        // An index without a picture, such as -1 from a failed search or 0 in an empty album,
        // leaves the view as it is.
        if (!IsShowing || Pictures.ElementAtOrDefault(index) is not { } picture)
            return;
        // After an update of the profile, this may be the same picture in a new record, so compare the ids.
        var isNewlyFocused = picture.picture_id != _focused.picture_id;
        _focused = picture;
        // The set belongs to the large picture alone, so another picture starts without any
        // counted action and its heart can be enabled again.
        if (isNewlyFocused)
            _counted.Clear();
        // The view is sent once when the picture is chosen, and not again when an update brings
        // the same id. The owner's own visits and banned pictures are not sent.
        if (isNewlyFocused && !IsMine && !picture.is_banned)
            Act(ImageActionType.IAT_VIEW);
        Draw();
    }

    private void Draw()
    {
        foreach (var (index, small) in _view.SmallPictures.Index())
        {
            // With 5 previews and 3 pictures, the previews at 3 and 4 are hidden and get null,
            // which never equals the focused record.
            small.Object.ActiveSelf = index < Pictures.Count;
            small.Show(Pictures.ElementAtOrDefault(index), downloader, isSelected: Pictures.ElementAtOrDefault(index) == _focused);
            small.OnClicked = () => RefreshWindow(index);
        }
        _view.Picture.Show(_focused, downloader);
        // IndexOf counts from 0, so the second of three pictures reads 2/3.
        _view.CountLabel.Value = $"{Pictures.IndexOf(_focused) + 1}/{Pictures.Count}";
        _view.BlockMaskActive.Value = _focused.is_banned;
        _view.HeartCountLabel.Text = _focused.like.FormatWithUnit(I18N.Culture);
        // For a visitor, the number stays blank until the server has accepted the view and replied
        // with the new count.
        _view.ViewCountLabel.Text =
            IsMine || _focused.is_banned || _counted.Contains(ImageActionType.IAT_VIEW) ? _focused.view.FormatWithUnit(I18N.Culture) : "";
        // The owner sees this group only once the picture's state is PIT_DONE, whereas visitors
        // see it in any state.
        _view.InfoGroupActive.Value = !IsMine || _focused.state == PictureInspectionType.PIT_DONE;
        _view.AddPickButtonActive.Value = IsMine && Pictures.Count < JOVImageUploader.CAPACITY_PERSONAL_ALBUM;
        _view.DeleteButtonActive.Value = IsMine;
        _view.ReportButtonActive.Value = !IsMine && !_focused.is_banned;
        // Reads the report button's state, so it must come after the line that sets it. The heart
        // is thus off for the owner, for a banned picture and after an accepted like. The colors
        // below depend on this result in turn.
        _view.HeartButton.Enable = _view.ReportButtonActive && !_counted.Contains(ImageActionType.IAT_LIKE);
        _view.HeartSprite.Color = _view.HeartCountLabel.Color = _focused.is_banned ? Dimmed : _view.HeartButton.Enable ? Likeable : Liked;
        _view.ViewSprite.Color = _focused.is_banned ? Dimmed : Eye;
        _view.ViewCountLabel.Color = _focused.is_banned ? Dimmed : Views;
    }

    private void Act(ImageActionType action)
    {
        // Keep the id, because the player may have chosen another picture by the time the reply
        // comes.
        var id = _focused.picture_id;
        Server.SendImageAction(new() { user_id = _owner.openid, picture_id = id, action_type = action }, Life.Guard<SCImageAction>(reply =>
        {
            if (reply.result != ErrorCode.EC_OK)
            {
                // The client counts views by itself, so the player needs no message if that fails.
                if (action != ImageActionType.IAT_VIEW)
                    Tell.Line(reply.result);
                return;
            }
            // Look the picture up again, because an update of the profile may have replaced its record.
            var picture = Pictures.Find(one => one.picture_id == id);
            if (action == ImageActionType.IAT_VIEW)
                picture?.view = reply.count;
            else
                picture?.like = reply.count;
            // The count goes to the picture that was acted on, but the action is marked only if
            // that picture is still the large one. A picture that is gone gives null and marks
            // nothing.
            if (picture == _focused)
                _counted.Add(action);
            Draw();
        }));
    }

    private void Delete()
    {
        var id = _focused.picture_id;
        Server.SendFileDelete(new() { file_upload_type = FileUploadType.FUT_PICTURE, file_id = id }, Life.Guard<SCFileDelete>(reply =>
        {
            if (reply.result != ErrorCode.EC_OK)
            {
                Tell.Box(reply.result);
                return;
            }
            Pictures.RemoveAll(picture => picture.picture_id == id);
            onChanged();
            if (Pictures.Count == 0)
                Unload();
            // The first remaining picture becomes the large one. If none remains, the popup has
            // been unloaded above and this call returns without drawing.
            RefreshWindow(0);
        }));
    }

    private void Report()
    {
        // The player may look at another picture before the server replies.
        var reported = _focused;
        Life.Own(PopupImplReportAbuse.Open(new(EReportAbuseType.kPictureSocial, _owner.openid, _owner.nickname)
        {
            ReportIndex = reported.picture_id,
            OnSubmitted = result =>
            {
                Tell.Line("REPORT:MSG_REPORT_SUCCESSFUL");
                // An update of the profile may have replaced the picture's record here too.
                Pictures.Find(picture => picture.picture_id == reported.picture_id)?.is_banned |= result.IsBan;
                // Draws the picture that the player looks at now, which need not be the reported
                // one. If it is the reported one and is now banned, this shows the mask and turns
                // off the heart and report buttons.
                RefreshWindow(Pictures.IndexOf(_focused));
                onChanged();
            },
        }));
    }
}

public sealed class ProxyData_Profile_PersonalAlbum : ProxyData
{
    public readonly ButtonField CloseButton = new(), AddPickButton = new(), HeartButton = new(), ReportButton = new(), DeleteButton = new();
    public readonly BoolField AddPickButtonActive = new(), BlockMaskActive = new(), InfoGroupActive = new(), ReportButtonActive = new(), DeleteButtonActive =
        new();
    public readonly StringField CountLabel = new();
    public JOVImage HeartSprite = null!, ViewSprite = null!;
    public JOVText HeartCountLabel = null!, ViewCountLabel = null!;
    public AlbumPreview Picture = null!;
    /// <summary>
    /// Draw fills one preview for each entry here, so pictures beyond the length of this array get
    /// no preview.
    /// </summary>
    public AlbumPreview[] SmallPictures = [];
}
