/*
 * Draws one line of the mini log: a coloured tag with the tab's name, and the text beside it.
 * ChatLines has already cut the message to the width, so the row only chooses colours and
 * position. A message of several lines shows its tag on the first.
 */
using static Kiv.Client.Net.KivGameServerManager;
using ChatType = Kiv.Client.Net.KivGameServerManager.ChatType;

namespace Kiv.Client.Chat;

public sealed class MiniChatLogScrollItemData(ChatMessage message, string chatText, bool showHeadTag) : JOVScrollItemData
{
    public ChatMessage Message => message;
    public string ChatText => chatText;
    public bool ShowHeadTag => showHeadTag;
}

public sealed class MiniChatLogScrollItem : JOVScrollItem<MiniChatLogScrollItemData>
{
    /// <summary>The width of a line's tag. Megaphone lines have no tag and use this width for text.</summary>
    public const float TagWidth = 68;

    private const float Gap = 8;

    public JOVEmojiText TextLine = null!;
    public JOVText CategoryText = null!;
    public JOVImage CategoryNode = null!;

    protected override void Show(MiniChatLogScrollItemData line)
    {
        var colors = GraphicConstant.Instance.ChatColors;
        // The order of the cases matters, because the first match wins. A system message sent to
        // the room's tab takes the room's name and colours, and reaches the system case only if
        // its target is not the party, the room or a friend.
        var tab = ChatLines.TabName(line.Message.TargetWnd, line.Message.IsFromPlaza);
        (CategoryText.Text, TextLine.Color, TextLine.OutlineColor, CategoryNode.Color) = line.Message switch
        {
            { TargetWnd: ChatTarget_ChatWnd.kParty or ChatTarget_ChatWnd.kMatchroom } =>
                (tab, colors.ChatColorMatchroom, colors.ChatColorMatchroom_Outline, colors.TagColorMatchroom),
            { TargetWnd: ChatTarget_ChatWnd.kFriend } => (tab, colors.ChatColorFriend, colors.ChatColorFriend_Outline, colors.TagColorFriend),
            { Type: ChatType.kMegaphone } => ("", colors.ChatColorMegaphone_GradientStart, colors.ChatColorMegaphone_Outline, Color.Clear),
            { Type: ChatType.kSystem } => (I18N.Get("COMMON:WORD_SYSTEM"), colors.ChatColorSystem, colors.ChatColorSystem_Outline, colors.TagColorSystem),
            _ => (tab, colors.ChatColorChannel, colors.ChatColorChannel_Outline, colors.TagColorChannel),
        };
        var isMegaphone = line.Message.Type == ChatType.kMegaphone;
        // Text starts at 68 + 8 = 76, also on lines whose tag is hidden, so that a message's lines
        // stay aligned. Megaphone text starts at 0.
        TextLine.Rect.OffsetMin = new(isMegaphone ? 0 : TagWidth + Gap, 0);
        // Null clears the gradient that an earlier megaphone line may have left on this item.
        TextLine.LowerColor = isMegaphone ? colors.ChatColorMegaphone_GradientEnd : null;
        (TextLine.Text, CategoryNode.Object.ActiveSelf) = (line.ChatText, line.ShowHeadTag);
    }
}
