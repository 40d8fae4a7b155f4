/*
 * Turns social actions of players into rows of news and draws them. Fold sorts the actions and
 * gathers pictures into albums; a row's Content is its newest action, and PictureUrls holds the
 * pictures of the whole album. Show fills the common parts, then hands over to FillPicture,
 * FillArticle or FillRankUp according to the type of the action. Update keeps the displayed age
 * current between calls of Show.
 */
using Kiv.Client.Lobby;
using Kiv.Client.WebImages;
using Kiv.Client.Widgets;
using Kiv.Tables.Economy.Rankings;
using static Kiv.Protocol.SocialActionType;
using SocialAction = Kiv.Protocol.SCFriendsSocialActions.SocialAction;

namespace Kiv.Client.Social;

public sealed class FollowFriendInfoScrollItemData(SocialAction content, WebImageDownloader? downloader) : JOVScrollItemData
{
    private const int AlbumSeconds = 600;

    public SocialAction Content => content;
    /// <summary>
    /// For an album, these values come from its newest picture, because Fold creates the row from
    /// that one.
    /// </summary>
    public override object? Subject => (content.open_id, content.action_type, content.action_ts);
    public WebImageDownloader? WebImageDownloader => downloader;
    /// <summary>
    /// Splits at semicolons, so "a;b" gives two pictures. Fold adds the older pictures of an album
    /// to this list.
    /// </summary>
    public List<string> PictureUrls { get; } = [.. content.action_context.Split(';')];

    /// <summary>Creates the rows, with the newest first. Pictures that a player has posted within a short time share a row.</summary>
    public static List<FollowFriendInfoScrollItemData> Fold(IEnumerable<SocialAction> actions, WebImageDownloader? downloader)
    {
        List<FollowFriendInfoScrollItemData> rows = [];
        // The order matters below: a row's first action is its newest, so the difference in time
        // can't be negative.
        foreach (var action in actions.OrderByDescending(action => action.action_ts))
        {
            // The gap is measured from the album's newest picture, not from the last one added, so
            // an album can't grow beyond the limit. With the newest at 1000, a picture at 700
            // joins, and one at 350 starts a new row. Other news in between doesn't split an
            // album.
            var album = action.action_type != SAT_UPLOAD_PICTURE ? null : rows.FindLast(row =>
                row.Content.action_type == SAT_UPLOAD_PICTURE && row.Content.open_id == action.open_id
                    && row.Content.action_ts - action.action_ts <= AlbumSeconds);
            if (album != null)
                album.PictureUrls.Add(action.action_context);
            else
                rows.Add(new(action, downloader));
        }
        return rows;
    }
}

/// <summary>News about a player whom the user follows: pictures, a post, or a new rank.</summary>
public sealed class FollowFriendInfoScrollItem : JOVScrollItem<FollowFriendInfoScrollItemData>, IUpdate
{
    private const string REPLY_OPEN_TAG = "<Reply>", REPLY_CLOSE_TAG = "</Reply>";

    /// <summary>Larger pictures would look jagged at the size of the row.</summary>
    private const int PictureSize = 128;

    /// <summary>
    /// The uptime at which the age is next written.
    /// </summary>
    private double _nextAge;

    public Portrait Portrait = null!;
    public JOVButton ButtonProfile = null!;
    public JOVText TextUserActivity = null!, TextActivityTime = null!, TextOriginalMessage = null!, TextReplyMessage = null!, TextGrade = null!;
    public SceneObject ObjectPicture = null!, ObjectArticle = null!, ObjectLadderRoot = null!, ComputerMark = null!;
    public JOVImage ImageMark = null!, ImageBackground = null!;
    public JOVButton[] PictureButtons = [];
    public JOVRawImage[] Pictures = [];

    public override void Init()
    {
        ButtonProfile.Clicked += () => FriendActions.OpenProfile(Data.Content, Data.Content.action_type switch
        {
            SAT_UPLOAD_PICTURE => EProfileTab.kSocialProfile,
            SAT_WRITE_ARTICLE => EProfileTab.kMessageBoard,
            _ => EProfileTab.kGameProfile,
        });
        // The index is safe to use for PictureUrls only while FillPicture hides the buttons that
        // have no picture.
        foreach (var (index, button) in PictureButtons.Index())
            button.Clicked += () => GameStageLobby.Instance.GetStageImpl<StageImplFollowFriendManagement>()!
                .ShowAlbumPopup(Data.Content.open_id, Data.PictureUrls[index]);
    }

    public void Update()
    {
        // Data is null until the row has been given its content. After that, the age is rewritten
        // once a second instead of on each call.
        if (Data != null && Uptime.ElapsedSeconds >= _nextAge)
        {
            TextActivityTime.Text = PlayerCards.Age(Data.Content.action_ts);
            _nextAge = Uptime.ElapsedSeconds + 1;
        }
    }

    protected override void Show(FollowFriendInfoScrollItemData data)
    {
        var (action, type) = (data.Content, data.Content.action_type);
        Portrait.Show(new PlayerPicture(action.profile_image_idx, action.profile_border, action.platform_picture ?? "", action.main_picture_url ?? ""));
        ComputerMark.ActiveSelf = ComputerAccount.Is(action.open_id);
        TextActivityTime.Text = PlayerCards.Age(action.action_ts);
        TextUserActivity.Text = I18N.Format(KeyOf(type), action.nickname);
        ObjectPicture.ActiveSelf = type == SAT_UPLOAD_PICTURE;
        ObjectArticle.ActiveSelf = type == SAT_WRITE_ARTICLE;
        // Relies on the order of the enum: the types for ranks must come from SAT_RANK_UP on. A
        // new type there is shown as a rank, with the text for solo unless KeyOf gets a case for
        // it.
        ObjectLadderRoot.ActiveSelf = type >= SAT_RANK_UP;
        if (type == SAT_UPLOAD_PICTURE)
            FillPicture();
        else if (type == SAT_WRITE_ARTICLE)
            FillArticle(action.action_context);
        else
            FillRankUp((int)action.tier_type);
    }

    private static string KeyOf(SocialActionType type) => type switch
    {
        SAT_UPLOAD_PICTURE => "FRIEND:MSG_FRIEND_PICTURE_POST",
        SAT_WRITE_ARTICLE => "FRIEND:MSG_FRIEND_MESSAGE_POST",
        SAT_RANK_UP_TEAM => "FRIEND:MSG_FRIEND_RANK_INCREASE_TEAM",
        SAT_RANK_UP_REVIVAL => "FRIEND:MSG_FRIEND_RANK_INCREASE_REVIVAL",
        SAT_RANK_UP_SURVIVAL => "FRIEND:MSG_FRIEND_RANK_INCREASE_SURVIVAL",
        SAT_RANK_UP_CASUAL => "FRIEND:MSG_FRIEND_RANK_INCREASE_CASUAL",
        _ => "FRIEND:MSG_FRIEND_RANK_INCREASE_SOLO",
    };

    private void FillPicture()
    {
        // PictureButtons and Pictures must match by index. Places without a picture are hidden,
        // and pictures beyond the last place aren't shown in the row.
        foreach (var (index, place) in Pictures.Index())
        {
            PictureButtons[index].Object.ActiveSelf = index < Data.PictureUrls.Count;
            if (index < Data.PictureUrls.Count)
                place.Texture = Data.WebImageDownloader?.GetTexture(Data.PictureUrls[index], PictureSize, PictureSize);
        }
    }

    private void FillArticle(string text)
    {
        // The first opening tag and the last closing tag count, so tags inside the reply remain
        // part of its text. For "Hi<Reply>Yes</Reply>", open is 2 and close is 12: the message is
        // "Hi", and the reply is the text from 9 to 12, "Yes".
        var open = text.IndexOf(REPLY_OPEN_TAG, StringComparison.Ordinal);
        var close = text.LastIndexOf(REPLY_CLOSE_TAG, StringComparison.Ordinal);
        var hasReply = TextReplyMessage.Object.ActiveSelf = open >= 0 && close >= 0;
        TextOriginalMessage.Text = hasReply ? text[..open] : text;
        // If the closing tag comes before the opening one, the range would be invalid, so the
        // reply stays empty.
        TextReplyMessage.Text = hasReply && close > open ? text[(open + REPLY_OPEN_TAG.Length)..close] : "";
    }

    private void FillRankUp(int tier)
    {
        ImageMark.Sprite = UIResourceWrapper.LoadLadderSprite(tier);
        // A tier without a row in the table gets no name.
        TextGrade.Text = LadderTable.GetTableRow(tier) is { } row ? I18N.Get(row.Name) : "";
        ImageBackground.Color = GraphicConstant.Instance.GetLadderBGColor(tier);
    }
}
