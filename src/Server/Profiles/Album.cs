/*
 * Manages a player's uploaded pictures from the offer of a file to its removal. An upload takes
 * two steps: Offer reserves a file id, then Keep checks the conditions again and records the
 * finished file. The profile picture's file is either in the profile's PhotoId or, while hidden,
 * in HiddenPhoto; ReplacePhoto, HidePhoto and ClearPhoto move it between them, and FindPhoto looks
 * in both. Album pictures instead carry their own review state and reports, which decide what
 * other players see.
 */
using static Kiv.Protocol.FileUploadType;

namespace Kiv.Server;

/// <summary>The pictures that a player has uploaded: up to five in the album, and one that may be the profile picture.</summary>
[Stored("album")]
public sealed class Album
{
    /// <summary>
    /// 512 &lt;&lt; 10 is 524,288, the limit that Offer passes on when it reserves a file.
    /// </summary>
    private const int Capacity = 5, LargestFile = 512 << 10, PhotoLevel = 10;
    internal const string Purpose = "picture";

    /// <summary>The album's pictures, the newest first.</summary>
    public List<AlbumPicture> Pictures { get; set; } = [];

    /// <summary>The witnesses against the current profile picture.</summary>
    public HashSet<string> PhotoReporters { get; set; } = [];

    /// <summary>The file of the profile picture while it is hidden because of reports. The operator decides about it.</summary>
    public string? HiddenPhoto { get; set; }

    /// <summary>The operator has approved the current profile picture, so reports can't hide it any more.</summary>
    public bool IsPhotoCleared { get; set; }

    /// <summary>
    /// The picture's address without the server's name. Clients reach the server by different names, so the same record fits all of them.
    /// </summary>
    public static string AddressOf(Call call, string? fileId) => fileId == null ? "" : $":{call.Server.FileServer.Port}/files/{fileId}";

    /// <summary>
    /// A hidden picture has no address here, since PhotoId is null while it is hidden.
    /// </summary>
    public static string PhotoOf(Account account) => AddressOf(account.Call, account.Profile.PhotoId);

    /// <summary>
    /// Throws a refusal if an upload of this type isn't allowed now. The level applies to the
    /// profile picture alone, and the capacity to the album alone: with five pictures, a sixth is
    /// refused.
    /// </summary>
    private static void CheckRoom(Account me, FileUploadType type)
    {
        Refusal.If(me.Call.Server.Switches.ClosedContents.Contains(MaintenanceContent.MC_PROFILE), EC_CONTENT_MAINTENANCE);
        Refusal.If(type == FUT_MAIN_PICTURE && me.Profile.Level < PhotoLevel, EC_FILE_UPLOAD_CONTENTS_LOCKED);
        Refusal.If(type == FUT_PICTURE && me.Get<Album>().Pictures.Count >= Capacity, EC_FILE_UPLOAD_MAX_COUNT);
    }

    [Listener]
    private static void Offer(Call call, UploadAsked asked)
    {
        // Uploads of other types pass through here unchanged, and so they do in Keep.
        if (asked.Type is not (FUT_PICTURE or FUT_MAIN_PICTURE))
            return;
        CheckRoom(call.Me, asked.Type);
        asked.FileIds.Add(FileStore.Reserve(call.Me, Purpose, LargestFile));
    }

    [Listener]
    private static void Keep(Call call, UploadCompleted upload)
    {
        var (me, type) = (call.Me, upload.Request.file_upload_type);
        if (type is not (FUT_PICTURE or FUT_MAIN_PICTURE))
            return;
        // Checked again, because things may have changed since the offer. With four pictures, a
        // player could get two offers, and both files together would make six.
        CheckRoom(me, type);
        // Exactly one file is expected, as the next step reads the first entry and ignores others.
        Refusal.Unless(upload.Request.upload_url.Count == 1, EC_FILE_UPLOAD_INCOMPLETE_MESSAGE);
        var file = FileStore.Keep(me, Purpose, upload.Request.upload_url[0]);
        Refusal.If(FileStore.Find(call, file)!.Length == 0, EC_FILE_UPLOAD_INVALID_UPLOAD_TYPE);
        upload.Reply = new() { uploaded_url = AddressOf(call, file) };
        if (type == FUT_MAIN_PICTURE)
        {
            ReplacePhoto(me, file);
            return;
        }
        var picture = new AlbumPicture { Id = (int)call.Data.NextId("picture"), File = file, Time = call.Now };
        // Inserting at the front keeps the list in its order, the newest first.
        me.Get<Album>().Pictures.Insert(0, picture);
        // A picture held for review isn't announced as news, since others can't see it yet.
        if (!PictureReview.TryHold(me, picture))
            News.Post(me, SocialActionType.SAT_UPLOAD_PICTURE, file);
        // Built after the insertion, so the reply includes the new picture. The caller is the
        // owner and also gets pictures under review.
        upload.Reply.picture_list.AddRange(Describe(me));
    }

    /// <summary>Whether everybody can still see the picture with this file.</summary>
    internal static bool Shows(Account owner, string file) =>
        owner.Get<Album>().Pictures.Exists(picture => picture.File == file && picture is { State: PictureInspectionType.PIT_DONE, IsHidden: false });

    /// <summary>
    /// Removes the record and the stored file together, so that neither is left without the other.
    /// </summary>
    internal static void Remove(Account owner, AlbumPicture picture)
    {
        owner.Get<Album>().Pictures.Remove(picture);
        FileStore.Delete(owner.Call, picture.File);
    }

    [Listener]
    private static void GiveUp(Call call, FileGivenUp given)
    {
        // The file may be an album picture or the profile picture, shown or hidden. If it is
        // neither, nothing happens.
        if (given.Owner.Get<Album>().Pictures.Find(picture => picture.File == given.Id) is { } picture)
            Remove(given.Owner, picture);
        else if (FindPhoto(given.Owner) == given.Id)
            ReplacePhoto(given.Owner, null);
    }

    /// <summary>
    /// Sets a new profile picture, or removes the current one if the file is null. The old file is
    /// deleted even if it was hidden.
    /// </summary>
    internal static void ReplacePhoto(Account account, string? file)
    {
        var (profile, album) = (account.Profile, account.Get<Album>());
        if (FindPhoto(account) is { } old)
            FileStore.Delete(account.Call, old);
        (profile.PhotoId, album.HiddenPhoto) = (file, null);
        // Witnesses, approval and complaints belong to the old picture. If they stayed, the new
        // one would start with old reports, or be immune to reports because of the old approval.
        album.PhotoReporters.Clear();
        album.IsPhotoCleared = false;
        account.Get<Complaints>().Entries.RemoveAll(entry => entry.Report.target == ReportAbuseTarget.RAT_MAIN_PICTURE);
        // Without a file, the profile can't go on showing the uploaded image. Another image that
        // the player has chosen stays.
        if (file == null && profile.Image == Profile.UploadedImage)
            profile.Image = Profile.PlainImage;
    }

    /// <summary>The file of the uploaded profile picture, even if it is hidden.</summary>
    internal static string? FindPhoto(Account account) => account.Profile.PhotoId ?? account.Get<Album>().HiddenPhoto;

    /// <summary>The operator has found nothing wrong with the profile picture. If it was hidden, everybody can see it again.</summary>
    internal static void ClearPhoto(Account account)
    {
        var (profile, album) = (account.Profile, account.Get<Album>());
        album.IsPhotoCleared = true;
        if (album.HiddenPhoto == null)
            return;
        (profile.PhotoId, album.HiddenPhoto) = (album.HiddenPhoto, null);
        // Switches back only from the plain image that HidePhoto had set. If the player has chosen
        // another one meanwhile, it is kept.
        if (profile.Image == Profile.PlainImage)
            profile.Image = Profile.UploadedImage;
        Moderation.Notify(account, RegularMailing.REPORT_PHOTO_UNHIDDEN);
    }

    /// <summary>
    /// Moves the file's id out of the profile without deleting the file, so ClearPhoto can bring it
    /// back.
    /// </summary>
    private static void HidePhoto(Account account)
    {
        var profile = account.Profile;
        (account.Get<Album>().HiddenPhoto, profile.PhotoId) = (profile.PhotoId, null);
        if (profile.Image == Profile.UploadedImage)
            profile.Image = Profile.PlainImage;
        Moderation.Notify(account, RegularMailing.REPORT_PHOTO_HIDDEN);
    }

    [Handler]
    private static SCFileDelete Delete(Call call, CSFileDelete request)
    {
        switch (request.file_upload_type)
        {
            case FUT_MAIN_PICTURE:
                ReplacePhoto(call.Me, null);
                break;
            case FUT_PICTURE:
                // An unknown id is refused, whereas deleting a profile picture that doesn't exist
                // succeeds without effect.
                Remove(call.Me, call.Me.Get<Album>().Pictures.Find(one => one.Id == request.file_id) ?? throw new Refusal(EC_FILE_UPLOAD_INVALID_INDEX));
                break;
            case FUT_VOICE:
                SpokenGreeting.Replace(call.Me, null);
                break;
            case FUT_REPLAY:
                SavedReplays.Delete(call.Me, request.file_id);
                break;
            default:
                throw new Refusal(EC_FILE_UPLOAD_INVALID_UPLOAD_TYPE);
        }
        return new();
    }

    /// <summary>Counts views and likes of a picture. The owner's own don't count, and every other player can like a picture once.</summary>
    [Handler(MaintenanceContent.MC_PROFILE)]
    private static SCImageAction Act(Call call, CSImageAction request)
    {
        var owner = UserProfiles.Visit(call, request.user_id);
        // A picture that is hidden or not through review gets the same refusal as an unknown id.
        var picture = owner.Get<Album>().Pictures.Find(one => one.Id == request.picture_id && one is { IsHidden: false, State: PictureInspectionType.PIT_DONE })
            ?? throw new Refusal(EC_FILE_UPLOAD_INVALID_INDEX);
        // The word "or" belongs to the pattern and binds more tightly than &&, so the check for
        // the owner covers views as well as likes.
        Refusal.Unless(request.action_type is ImageActionType.IAT_VIEW or ImageActionType.IAT_LIKE && owner != call.Me, EC_WRONG_ARGUMENT);
        var isLike = request.action_type == ImageActionType.IAT_LIKE;
        if (isLike)
            picture.Likers.Add(call.Me.OpenId);
        // Likers is a set, so a repeated like returns the same count. Views rise with each
        // request, even from the same player.
        return new() { action_type = request.action_type, picture_id = picture.Id, count = isLike ? picture.Likers.Count : ++picture.Views };
    }

    [Listener]
    private static void OnReported(Call call, Reported report)
    {
        var (owner, album) = (report.Target, report.Target.Get<Album>());
        if (album.Pictures.Find(one => one.Id == report.Report.picture_info?.index) is { } picture && report.Count(picture))
            Moderation.Notify(owner, RegularMailing.REPORT_PHOTO_HIDDEN);
        // The order matters: Count comes last, so no witness is added while the picture is
        // missing, already hidden or approved.
        if (report.Report.target == ReportAbuseTarget.RAT_MAIN_PICTURE && owner.Profile.PhotoId != null && !album.IsPhotoCleared
            && report.Count(album.PhotoReporters))
            HidePhoto(owner);
    }

    /// <summary>
    /// If the profile has no social data, the whole expression is skipped, and the list isn't
    /// built.
    /// </summary>
    [Listener]
    private static void Describe(Call call, ProfileDescribed shown) => shown.Profile.social_data?.picture_list.AddRange(Describe(shown.Account));

    /// <summary>
    /// Other players get the pictures that are through review; the caller's own album comes
    /// complete. A picture hidden by reports stays in the list, marked as banned and without its
    /// address.
    /// </summary>
    private static IEnumerable<PbUserProfile.SocialData.PictureInfo> Describe(Account owner) =>
        from picture in owner.Get<Album>().Pictures
        where picture.State == PictureInspectionType.PIT_DONE || owner == owner.Call.Me
        let isHidden = picture.IsHidden
        select new PbUserProfile.SocialData.PictureInfo
        {
            state = picture.State, picture_id = picture.Id, timestamp = picture.Time, like = picture.Likers.Count, view = picture.Views,
            is_banned = isHidden, picture_url = isHidden ? "" : AddressOf(owner.Call, picture.File),
        };
}

public sealed class AlbumPicture : Reportable
{
    public int Id { get; set; }
    public string File { get; set; } = "";
    public long Time { get; set; }
    public long Views { get; set; }
    /// <summary>
    /// The open ids of the players who like the picture. Being a set, it holds each player once.
    /// </summary>
    public HashSet<string> Likers { get; set; } = [];

    /// <summary>Only the owner can see a picture that is under review or was rejected.</summary>
    public PictureInspectionType State { get; set; } = PictureInspectionType.PIT_DONE;
}
