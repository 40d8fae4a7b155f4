/*
 * Runs the board of the player's club: loading posts page by page, writing them and pinning them.
 * BindBoard connects the view's controls. ShowBoard empties the list and asks for page 0, and
 * scrolling near the top asks for the page in _nextPage. Each reply is merged into _articles, from
 * which the whole list is built again. After a post or a pin is accepted, the board's submenu is
 * shown again instead of changing the list locally.
 */
using Kiv.Client.Chat;
using Kiv.Client.Widgets;
using Kiv.Tables.Config;

namespace Kiv.Client.Social;

// The board of the player's club. The newest post is at the bottom, and older posts are loaded when the player scrolls up.
public sealed partial class PanelImplClubMain
{
    /// <summary>
    /// The index -1 is sent in place of a post's index to unpin the pinned post.
    /// </summary>
    private const int CONST_ARTICLE_NOTICIE_INDEX = -1, BoardRefreshSeconds = 3;
    private const float OlderPageThreshold = 0.2f;

    /// <summary>
    /// The posts loaded so far, in the order of the list, with older pages at the front.
    /// </summary>
    private List<PbClubArticle> _articles = [];

    /// <summary>The number of the next page; null while a page is being loaded, and after the last page.</summary>
    private int? _nextPage;

    private void BindBoard()
    {
        View.ArticleInfoString.Value = I18N.Format("PROFILE:MSG_SOCIAL_BULLETIN_MAX", ConfigGlobalTable.GetInt("Club:MaxArticleCount", 100));
        View.ButtonSendClubArticle.Value = OnPostArticle;
        // Only switching off does something, namely unpin. The code itself switches the toggle
        // back on after each load.
        View.BoardPinToggle.OnChangedEvent += isOn =>
        {
            if (!isOn)
                RequestArticleMakeNotice(CONST_ARTICLE_NOTICIE_INDEX);
        };
        View.InputArticleContents.OnChangeNotify = (text, hasEnded) =>
        {
            View.ButtonSendClubArticle.Enable = text != "";
            if (ChatEntry.IsSubmitted(hasEnded))
                OnPostArticle();
        };
        View.ButtonShowHideEmoticonWindow.Value = () => View.BoolEmoticonWindow.Value = !View.BoolEmoticonWindow;
        View.MiniPopupEmoticon.Value = () => View.BoolEmoticonWindow.Value = false;
        // A click adds "%" and the emoji's name to the draft as text. WriteDraft also enables the
        // send button.
        View.ListEmoticon.Value = [.. JOVEmojiSpriteProvider.UserPermittedEmojis.Select(emoji => new EmojiListScrollItemData
        {
            EmojiSprite = emoji.Sprite, OnClick = () => WriteDraft($"{View.InputArticleContents.Value}%{emoji.Name}"),
        })];
        View.ButtonRefreshBoard.Value = () =>
        {
            _boardRefreshAt = Uptime.ElapsedSeconds + BoardRefreshSeconds;
            ShowSubMenu(ESubMenuMyClub.kBoard);
        };
        View.ListBoard.OnScrollPosChanged = (position, size) =>
        {
            // An empty list can have size 0, so that is tested before dividing. Position 150 of
            // 1000 gives 0.15 and loads the next page, unless _nextPage is null.
            if (size > 0 && position / size <= OlderPageThreshold && _nextPage is { } page)
                RequestBoard(page);
        };
        WriteDraft("");
    }

    private void WriteDraft(string text) => (View.InputArticleContents.Value, View.ButtonSendClubArticle.Enable) = (text, text != "");

    /// <summary>
    /// The old posts must go first, because RefreshArticleInBoard takes an empty _articles as the
    /// sign of a first page.
    /// </summary>
    private void ShowBoard()
    {
        (_nextPage, _articles, View.ListBoard.Value) = (null, [], []);
        RequestBoard(0);
    }

    private void RequestBoard(int page)
    {
        // Cleared until the reply, so that further scrolling can't ask for the same page again.
        _nextPage = null;
        Server.SendCSSCClubArticles(new CSClubArticles { page = page }, InThisView<SCClubArticles>(reply =>
        {
            if (Succeeded(reply.result))
                RefreshArticleInBoard(reply);
            // Must follow the merge, since it counts _articles. A failed page is offered again for
            // the next scroll. After page 0, 20 of 45 posts lead to page 1, while 45 of 45 end the
            // loading. An empty page ends it too, even if the total is higher.
            _nextPage = reply.result != ErrorCode.EC_OK ? page : reply.articles.Count > 0 && _articles.Count < reply.total_count ? page + 1 : null;
        }));
    }

    /// <summary>Adds a page of posts. A post may arrive twice, because new posts move older ones to the next page.</summary>
    private void RefreshArticleInBoard(SCClubArticles reply)
    {
        var before = _articles.Count;
        // The arriving page is older and goes in front. DistinctBy keeps the first copy it meets,
        // so a repeated post is taken from the new reply.
        _articles = [.. reply.articles.Concat(_articles).DistinctBy(article => article.index)];
        View.BoolPinnedArticle.Value = reply.notice != null;
        View.BoardPinToggle.Value = true;
        View.BoolBoardPinToggle.Value = IsClubMaster;
        View.StringPinArticle.Value = reply.notice is { } notice ? ClubArticleScrollItem.TextOf(notice) : "";
        View.ListBoard.Value = [.. _articles.Select(article => new ClubArticleScrollItemData(article, article.index == reply.notice?.index)
        {
            OnPinTheArticle = IsClubMaster ? isOn => RequestArticleMakeNotice(isOn ? article.index : CONST_ARTICLE_NOTICIE_INDEX) : null,
        })];
        // Keeps the player's place: if 20 posts become 40, it jumps to index 20, which was the top
        // post before. On the first page, Max turns 0 into 1, so the jump goes to the newest post
        // at the end.
        if (_articles.Count > 0)
            View.ListBoard.JumpDataIndex(_articles.Count - Math.Max(before, 1));
    }

    /// <summary>
    /// Checks the length, then banned words, and ignores an empty text without a message. A text of
    /// exactly the longest length may be sent.
    /// </summary>
    private void OnPostArticle()
    {
        var text = View.InputArticleContents.Value;
        var longest = ConfigGlobalTable.GetInt("Club:MaxArticleLength", 200);
        if (text.Length > longest)
        {
            Tell.Words(I18N.Format("CLUB:MSG_WARNING_OVER_WORD_LIMIT", longest), CONST_SHOW_LINE_MESSAGE_DURATION);
        }
        else if (ClubDataWrapper.HasBannedWord(text))
        {
            TellBriefly(ErrorCode.EC_INVALID_TEXT_FILTER);
        }
        else if (text != "")
        {
            Server.SendCSSCClubArticleCreate(new CSClubArticleCreate { content = text }, InThisView<SCClubArticleCreate>(reply =>
            {
                // If the server refuses the post, the text stays, so that the player can change it.
                if (reply.result == ErrorCode.EC_OK)
                    WriteDraft("");
                OnBoardChanged(reply.result);
            }));
        }
    }

    private void RequestArticleMakeNotice(int index) => Server.SendCSSCClubArticleMakeNotice(
        new CSClubArticleMakeNotice { index = index }, InThisView<SCClubArticleMakeNotice>(reply =>
        {
            // After a refusal, the switch shows again whether the post is pinned.
            View.ListBoard.RefreshVisibleItemViews();
            OnBoardChanged(reply.result);
        }));

    private void OnBoardChanged(ErrorCode result)
    {
        if (Succeeded(result))
        {
            ShowSubMenu(ESubMenuMyClub.kBoard);
            return;
        }
        // The toggles for pins show the server's state again.
        View.BoardPinToggle.Value = true;
        View.ListBoard.RefreshVisibleItemViews();
    }
}
