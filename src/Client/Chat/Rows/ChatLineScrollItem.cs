/*
 * Describes and draws the rows of the chat window. ChatLines cuts a message into row data, and the
 * scroll item passes each row to the bubble on the player's own side or the other side, or shows
 * it as plain system text. The bubble then draws either the author or one slice of the message.
 * Slices of one message share a width and are joined above and below, so that they look like a
 * single bubble.
 */
using Kiv.Client.Widgets;
using Kiv.Engine.Templates;
using static Kiv.Client.Chat.ChatLineScrollItemData.ESectionType;
using static Kiv.Client.Net.KivGameServerManager;
using ChatType = Kiv.Client.Net.KivGameServerManager.ChatType;

namespace Kiv.Client.Chat;

/// <summary>One row of the chat window. A long message takes several rows.</summary>
public sealed class ChatLineScrollItemData(ChatMessage message, ChatLineScrollItemData.ESectionType sectionType) : JOVScrollItemData
{
    /// <summary>kLocalProgress is a voice memo that is being uploaded.</summary>
    public enum ESectionType { kBlank, kMessageHead, kMessageBody, kHeader, kVoiceControlBody, kLocalProgress }

    public ChatMessage Message => message;
    public ESectionType SectionType => sectionType;

    /// <summary>The row's text, with emoji converted to markup tags.</summary>
    public string ChatText { get; init; } = "";

    /// <summary>The width of the message's longest line. All rows of a message have this width, so that they form one bubble.</summary>
    public float Width { get; init; }
    /// <summary>
    /// False if another row of the same bubble follows, which makes this row draw its lower join.
    /// </summary>
    public bool IsLast { get; init; } = true;
    public Action? OnClickProfileImage { get; init; }
    /// <summary>
    /// Set only on the row with a memo's controls; ShowSlice uses it to recognise that row.
    /// </summary>
    internal VoicePlayback? Voice { get; init; }
}

public sealed class ChatLineScrollItem : JOVScrollItem<ChatLineScrollItemData>
{
    public ChatBubble BubbleLocal = null!, BubbleRemote = null!;
    public JOVEmojiText SystemText = null!;

    protected override void Show(ChatLineScrollItemData line)
    {
        // Null means that no bubble is drawn: for the blank row before a message, whose text is
        // empty, and for system messages, whose text goes to SystemText.
        var bubble = line.SectionType == kBlank || line.Message.Type == ChatType.kSystem ? null : line.Message.IsMine() ? BubbleLocal : BubbleRemote;
        // Both bubbles are set on each call, so the one from an earlier line does not stay
        // visible.
        BubbleLocal.Object.ActiveSelf = bubble == BubbleLocal;
        BubbleRemote.Object.ActiveSelf = bubble == BubbleRemote;
        SystemText.Text = bubble == null ? line.ChatText : "";
        bubble?.Show(line);
    }
}

/// <summary>Draws a row: the author of a message, or a part of its bubble.</summary>
public sealed class ChatBubble : Component
{
    private const float Padding = 28, LeastMemoWidth = 110, ProgressWidth = 40;

    /// <summary>
    /// Kept for the two click handlers below, which act on the line shown last. Show must run
    /// before either of them.
    /// </summary>
    private ChatLineScrollItemData _line = null!;

    public SceneObject UserInfo = null!, ComputerMark = null!, LoadingCircle = null!, PlayMark = null!, PlayAni = null!, NewTag = null!;
    public Portrait Portrait = null!;
    public JOVText NickName = null!, Level = null!, TimeValue = null!;
    public JOVEmojiText ChatText = null!;
    public JOVImage GenderIcon = null!, Body = null!, JoinAbove = null!, JoinBelow = null!;
    public JOVButton VoiceButton = null!;

    [Authored] public Color Tint, MegaphoneTint;

    public void OpenProfile() => _line.OnClickProfileImage?.Invoke();

    public void ToggleVoice() => _line.Voice?.Toggle(_line.Message);

    public void Show(ChatLineScrollItemData line)
    {
        _line = line;
        UserInfo.ActiveSelf = line.SectionType == kHeader;
        Body.Object.ActiveSelf = line.SectionType != kHeader;
        if (line.SectionType == kHeader)
            ShowAuthor(line.Message);
        else
            ShowSlice(line);
    }

    private void ShowAuthor(ChatMessage message)
    {
        Portrait.Show(message.AuthorPicture());
        NickName.Text = message.Nickname;
        Level.Text = I18N.Format("COMMON:WORD_LV", message.Level);
        ComputerMark.ActiveSelf = ComputerAccount.Is(message.AuthorId());
        GenderIcon.Sprite = PlayerCard.LoadGenderMark(message.Gender);
    }

    private void ShowSlice(ChatLineScrollItemData line)
    {
        var message = line.Message;
        // A short text still gets a visible bubble, and a memo gets room for its controls. A memo
        // with a text width of 40 becomes 110 + 28 = 138 wide, a text of 200 becomes 228, and a
        // text of 3 becomes 8 + 28 = 36.
        Body.Rect.SetSize(0, Math.Max(line.Width, message.VoiceFileId != "" ? LeastMemoWidth : line.SectionType == kLocalProgress ? ProgressWidth : 8)
            + Padding);
        Body.Color = JoinAbove.Color = JoinBelow.Color = message.Type == ChatType.kMegaphone ? MegaphoneTint : Tint;
        // A kMessageBody row comes after another row of the same bubble, either a line of text or
        // the memo's controls, so it has something above to join.
        JoinAbove.Object.ActiveSelf = line.SectionType == kMessageBody;
        JoinBelow.Object.ActiveSelf = !line.IsLast;
        ChatText.Text = line.ChatText;
        LoadingCircle.ActiveSelf = line.SectionType == kLocalProgress;
        VoiceButton.Object.ActiveSelf = line.SectionType == kVoiceControlBody;
        // Rows without a memo stop here and leave the widgets below as they were.
        if (line.Voice is not { } voice)
            return;
        // MathF.Round takes halves to the even number: 2.5 seconds shows as 2, and 3.5 as 4.
        TimeValue.Text = I18N.Format("CHATTING:WORD_VOICE_MSG_LENGTH", (int)MathF.Round(message.VoiceFileLengthInSec));
        // The mark and the animation exclude each other: the animation shows only while this
        // message is the one being played.
        PlayMark.ActiveSelf = voice.PlayingLine != message;
        PlayAni.ActiveSelf = voice.PlayingLine == message;
        NewTag.ActiveSelf = message.NewVoiceFile && !message.IsMine();
    }
}
