/*
 * Runs a popup with two tabs, pictures and frames, in which a choice is previewed locally and sent
 * when the use button is pressed. ShowTab builds the rows of the current tab, and Refresh
 * recomputes their marks from the user data and has Describe write the preview, texts and buttons.
 * Selections, server replies and the expiry timer end in Refresh, so the marks are worked out in
 * one place. UseProfileBox picks the action for the selected row: open the shop, use it, or upload
 * a photo. Rows live until the next ShowTab; _image and _border outlast a change of tab.
 */
using Kiv.Client.Lobby;
using Kiv.Client.Platform;
using Kiv.Client.Widgets;
using Kiv.Tables.Economy.Shops;
using Kiv.Tables.Paths;
using static Kiv.Client.WebImages.ProfileImageManager;

namespace Kiv.Client.Profile;

/// <summary>Lets the player choose a picture and its frame. The marks for the current ones follow the server's replies.</summary>
public sealed class PopupImplChangeProfileImage() : OwningPopup(UISlotType.kProfile_Popup_ChangeProfileImage)
{
    public const int LEVEL_MIN_SELF_UPLOAD_IMAGE = 10, DEFAULT_PROFILE_BORDER_ID = 7000000;
    /// <summary>
    /// ImageType is compared with the Type of the table rows, and FrameShelf is passed to the shop.
    /// </summary>
    private const int ImageType = 1, FrameShelf = 2;

    private ProxyData_Profile_ChangeProfileImagePopup _view = null!;
    private Action<StOpenShopData>? _openShop;
    /// <summary>
    /// The choices in this popup, which start as what the player uses now. They can differ from the
    /// user data until a request succeeds.
    /// </summary>
    private int _image = Me.ProfileImageIndex, _border = Me.ProfileBorderImageIndex;
    /// <summary>
    /// One position for each tab, null until that tab has scrolled.
    /// </summary>
    private readonly float?[] _scrollPositions = new float?[2];
    private double _nextRefresh;
    private bool _isTakingOff;

    private static UserData.ServerDataDef Me => DataManager.User.ServerData;
    private static bool HasPhoto => !string.IsNullOrEmpty(Me.UploadedPictureUrl);

    /// <summary>
    /// Tab 0 holds the pictures and tab 1 the frames.
    /// </summary>
    private bool ShowsBorders => _view.TabGroupList.GetSelectedIndex() == 1;
    private int Selected => ShowsBorders ? _border : _image;
    /// <summary>
    /// Makes a new list at each call, but with the same row objects, so changes to a row last.
    /// </summary>
    private List<ProfileImageScrollItemData> Rows => [.. _view.ScrollViewItemDatas.Value!.Cast<ProfileImageScrollItemData>()];

    /// <param name="openShop">Opens the shop; null where no shop is available.</param>
    public void Open(Action<StOpenShopData>? openShop)
    {
        (_view, _openShop) = (Open<ProxyData_Profile_ChangeProfileImagePopup>(), openShop);
        (_view.CloseButton.Value, _view.UseButton.Value) = (Unload, UseProfileBox);
        _view.DeleteButton.Value = () => Life.Confirm("COMMON:WORD_DELETE", I18N.Get("COMMON:MSG_DELETE_CONFIRM"), DeletePhoto, new() { PrefersCancel = true });
        _view.ProfileBorderTabAlert.Value = DataManager.User.CustomData.NewProfileBoxBorders.Value.Count > 0;
        _view.TabGroupList.Bind(0, _ => ShowTab());
        _view.ScrollViewItemDatas.OnScrollPosChanged = (position, _) => _scrollPositions[_view.TabGroupList.GetSelectedIndex()] = position;
        Life.Add(Host.Current.On(FramePhase.Update, WatchExpiry));
        ShowTab();
    }

    /// <summary>
    /// Null means either that the frame isn't owned or that it doesn't expire (expires is 0).
    /// Refresh tells these apart with Locked.
    /// </summary>
    private static long? ExpiryOf(int border) => Me.ProfileBoxBorders.Value.Find(one => one.id == border) is { expires: > 0 } owned ? owned.expires : null;

    private void ShowTab()
    {
        // Read before the list is replaced, because OnScrollPosChanged writes to the same entry.
        var position = _scrollPositions[_view.TabGroupList.GetSelectedIndex()];
        // Reads as (Type == ImageType) != ShowsBorders: the picture tab keeps rows of type 1, and
        // the frame tab keeps those of other types.
        var ids = ResourcePathProfileImagesTable.Get()!.Rows.Where(row => row.IsDisplayed && row.Type == ImageType != ShowsBorders).Select(row => row.ID);
        // The picture tab puts the uploaded picture and the platform's picture in front of those
        // from the table.
        _view.ScrollViewItemDatas.Value =
        [
            .. (ShowsBorders ? ids : [UploadedPictureIndex, PlatformPictureIndex, .. ids])
                .Select(id => new ProfileImageScrollItemData { ContentsItemId = id, OnClick = () => Select(id) }),
        ];
        if (ShowsBorders && _view.ProfileBorderTabAlert)
        {
            // Turning the alert off also makes sure that the reset is added once. The reset runs
            // when the popup ends, so the marks for new frames stay while it is open.
            _view.ProfileBorderTabAlert.Value = false;
            Life.Add(DataManager.User.ResetProfileBorder);
        }
        // Must come before the jump below, which looks for IsUsed, a mark that Refresh sets.
        Refresh();
        if (position != null)
            _view.ScrollViewItemDatas.ScrollPosition(position.Value);
        else
            _view.ScrollViewItemDatas.JumpDataIndex(Math.Max(0, Rows.FindIndex(row => row.IsUsed)), centerFocusing: true);
    }

    private void Select(int id)
    {
        // Assigns to the field of the current tab and leaves the other choice alone, so the
        // preview combines both.
        _ = ShowsBorders ? _border = id : _image = id;
        Refresh();
    }

    /// <summary>
    /// Called every frame, but does its work at most every half second. The time left is redrawn
    /// just on the frame tab, while the frame in use is checked on both.
    /// </summary>
    private void WatchExpiry()
    {
        if (Uptime.ElapsedSeconds < _nextRefresh)
            return;
        _nextRefresh = Uptime.ElapsedSeconds + 0.5;
        if (ShowsBorders)
            Refresh();
        // Expiry is judged by the server's clock. A frame that doesn't expire gives null and is
        // passed over.
        if (!_isTakingOff && ExpiryOf(Me.ProfileBorderImageIndex) is { } end && ServerTime.Until(end) <= TimeSpan.Zero)
            TakeOffBorder();
    }

    private void TakeOffBorder()
    {
        // Keeps WatchExpiry from sending the request again at each check. It is cleared on
        // success, so a failed request isn't repeated by this popup.
        _isTakingOff = true;
        Server.SendRequestChangeProfileBorder(Me.LoginID, DEFAULT_PROFILE_BORDER_ID, Life.Guard(() =>
        {
            (_isTakingOff, _border) = (false, DEFAULT_PROFILE_BORDER_ID);
            Refresh();
        }), Tell.Box);
    }

    private void Refresh()
    {
        foreach (var row in Rows)
        {
            var id = row.ContentsItemId;
            row.IsFrame = ShowsBorders;
            // A picture row is drawn with the default frame, and a frame row with the picture that
            // is chosen in the other tab.
            row.Picture = new(ShowsBorders ? _image : id, ShowsBorders ? id : DEFAULT_PROFILE_BORDER_ID, Me.ProfileUrl, Me.UploadedPictureUrl);
            row.IsSelected = id == Selected;
            row.IsUsed = id == (ShowsBorders ? Me.ProfileBorderImageIndex : Me.ProfileImageIndex);
            row.IsEmptyPhoto = id == UploadedPictureIndex && !HasPhoto;
            // Pictures and the default frame can't be locked. An expired frame that is still in
            // the player's list isn't locked either; TimeLeft marks it instead.
            row.Locked = ShowsBorders && id != DEFAULT_PROFILE_BORDER_ID && !Me.ProfileBoxBorders.Value.Exists(owned => owned.id == id);
            row.New = ShowsBorders && DataManager.User.CustomData.NewProfileBoxBorders.Value.Contains(id);
            row.TimeLeft = ShowsBorders && ExpiryOf(id) is { } end ? ServerTime.Until(end) : null;
        }
        _view.ScrollViewItemDatas.RefreshVisibleItemViews();
        // The list may no longer offer the picture that the player uses.
        Describe(Rows.Find(row => row.IsSelected) ?? new() { OnClick = static () => { }, IsUsed = true });
    }

    private void Describe(ProfileImageScrollItemData row)
    {
        var entry = ResourcePathProfileImagesTable.GetTableRow(Selected);
        // A comparison with null is false, so a row without a time limit doesn't count as expired.
        var isExpired = row.TimeLeft <= TimeSpan.Zero;
        _view.Preview.Change(new(_image, _border, Me.ProfileUrl, Me.UploadedPictureUrl));
        _view.Name.Value = entry == null ? "" : I18N.Get(entry.Name);
        _view.Desc.Value = entry == null ? "" : I18N.Get(entry.Description);
        _view.DayInfoText.Value = !ShowsBorders || row.Locked || isExpired ? ""
            : row.TimeLeft is { } left ? DateTimeUtility.LeftTimeToString(left) : I18N.Get("SHOP:WORD_SHELF_LIFE_PERMANENT");
        _view.CautionString.Value = isExpired ? I18N.Get("SHOP:WORD_SHELF_LIFE_EXPIRED")
            : row.IsEmptyPhoto && (Me.Level < LEVEL_MIN_SELF_UPLOAD_IMAGE || PlatformManager.Instance.IsGuestLoginIn)
                ? I18N.Format("PROFILE:MSG_PICTURE_UPLOAD_CONDITION", LEVEL_MIN_SELF_UPLOAD_IMAGE) : "";
        _view.UseButtonText.Value =
            I18N.Get(row.IsEmptyPhoto ? "COMMON:WORD_UPLOAD" : row.Locked ? "COMMON:WORD_SHOP_PURCHASE" : row.IsUsed ? "COMMON:WORD_IN_USE"
                : "COMMON:WORD_USE");
        // A locked frame keeps its button if it is on sale and a shop is available.
        _view.UseButtonActive.Value = !row.Locked || (entry!.IsOnSale && _openShop != null);
        // The empty photo place stays enabled, because its button uploads. A locked frame is
        // neither used nor expired, so its button works as a purchase.
        _view.UseButton.Enable = row.IsEmptyPhoto || (!row.IsUsed && !isExpired);
        _view.DeleteButtonActive.Value = Selected == UploadedPictureIndex && HasPhoto;
    }

    private void UseProfileBox()
    {
        // There is a selected row whenever the button is enabled: without one, Refresh gives
        // Describe a row with IsUsed set, which disables it.
        var row = Rows.Find(one => one.IsSelected)!;
        if (row.Locked)
            _openShop!(new StOpenShopData(EShopMode.kShop, ShopTableEnums.ECategory.kGameItem, FrameShelf) { ItemID = _border });
        else if (ShowsBorders)
            UseBorder();
        else if (!row.IsEmptyPhoto)
            UseImage(_image);
        else if (PlatformManager.Instance.IsGuestLoginIn)
            Tell.Box("PROFILE:MSG_ACCOUNT_SYNC_REQUIRED");
        else if (Me.Level < LEVEL_MIN_SELF_UPLOAD_IMAGE)
            SharedOkMessageBox.Instance.Add(I18N.Format("PROFILE:MSG_MIN_LEVEL_REQUIRED", LEVEL_MIN_SELF_UPLOAD_IMAGE));
        else
            PhotoUpload.Start(FileUploadType.FUT_MAIN_PICTURE, "PROFILE:MSG_PROFILE_PIC_UPLOAD_WARNING", Life, OnUploaded);
    }

    private void UseBorder()
    {
        // The frame stops being new as soon as the player uses it; the mark goes with the next
        // Refresh.
        DataManager.User.CustomData.NewProfileBoxBorders.Value.Remove(_border);
        Server.SendRequestChangeProfileBorder(Me.LoginID, _border, Life.Guard(Refresh), Tell.Box);
    }

    private void UseImage(int index) => Server.SendRequestChangeProfileImage(Me.LoginID, index, Life.Guard(Refresh), Tell.Box);

    private void SetPhoto(string url)
    {
        DataManager.Profiles.CustomData.GetMyProfile()?.uploaded_picture_url = Me.UploadedPictureUrl.Value = url;
        Refresh();
    }

    private void OnUploaded(SCFileUploadComplete reply)
    {
        SetPhoto(reply.uploaded_url);
        // Uploading doesn't put the picture in use. That takes a second request, which the player
        // confirms here.
        Life.Confirm("", I18N.Get("PROFILE:MSG_PROFILE_PIC_UPLOAD_SUCCESSFUL"), () => UseImage(UploadedPictureIndex));
    }

    private void DeletePhoto() => Server.SendFileDelete(new() { file_upload_type = FileUploadType.FUT_MAIN_PICTURE }, Life.Guard<SCFileDelete>(reply =>
    {
        if (reply.result != ErrorCode.EC_OK)
        {
            Tell.Box(reply.result);
            return;
        }
        SetPhoto("");
        // The deleted photo can't stay in use, so the platform's picture takes its place.
        if (Me.ProfileImageIndex == UploadedPictureIndex)
            UseImage(PlatformPictureIndex);
    }));
}

public sealed class ProxyData_Profile_ChangeProfileImagePopup : ProxyData
{
    public readonly ButtonField CloseButton = new(), UseButton = new(), DeleteButton = new();
    public readonly StringField Name = new(), Desc = new(), DayInfoText = new(), CautionString = new(), UseButtonText = new();
    public readonly BoolField UseButtonActive = new(), DeleteButtonActive = new(), ProfileBorderTabAlert = new();
    public readonly ToggleGroupField TabGroupList = new();
    public readonly ItemDataListField ScrollViewItemDatas = new();
    public Portrait Preview = null!;
}

/// <summary>
/// The state of one row. ShowTab sets the id and the click action once, and Refresh rewrites the
/// rest, so the item that draws it needs no logic about ownership.
/// </summary>
public sealed class ProfileImageScrollItemData : JOVScrollItemData
{
    public required Action OnClick { get; init; }
    public PlayerPicture Picture { get; set; }

    /// <summary>Whether the row shows only a frame; otherwise it shows only a picture.</summary>
    public bool IsFrame { get; set; }
    public bool IsUsed { get; set; }
    public bool IsSelected { get; set; }
    public bool IsEmptyPhoto { get; set; }
    public bool Locked { get; set; }
    public bool New { get; set; }

    /// <summary>The time until it expires; null if it doesn't.</summary>
    public TimeSpan? TimeLeft { get; set; }
}

public sealed class ProfileImageScrollItem : JOVScrollItem<ProfileImageScrollItemData>
{
    public Portrait Portrait = null!;
    public JOVText DayInfoText = null!;
    public SceneObject IsSelected = null!, IsUsed = null!, Locked = null!, New = null!, PlusIcon = null!;

    public void OnClick() => Data.OnClick();

    protected override void Show(ProfileImageScrollItemData data)
    {
        // The place for a missing photo shows a plus in place of the portrait.
        Portrait.Object.ActiveSelf = !data.IsEmptyPhoto;
        PlusIcon.ActiveSelf = data.IsEmptyPhoto;
        Portrait.Change(data.Picture);
        (Portrait.Frame.Object.ActiveSelf, Portrait.Inside.ActiveSelf) = (data.IsFrame, !data.IsFrame);
        Portrait.Frame.Color = data.Locked ? Color.Parse("#7C7C7C") : Color.White;
        IsSelected.ActiveSelf = data.IsSelected;
        IsUsed.ActiveSelf = data.IsUsed;
        Locked.ActiveSelf = data.Locked;
        New.ActiveSelf = data.New;
        // Three cases: no limit gives no text, a positive time is written out, and zero or less
        // reads as expired.
        DayInfoText.Text = data.TimeLeft is not { } left ? ""
            : left > TimeSpan.Zero ? DateTimeUtility.TimeSpanToSimpleString(left) : I18N.Get("SHOP:WORD_SHELF_LIFE_EXPIRED");
    }
}
