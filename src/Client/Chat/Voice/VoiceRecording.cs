/*
 * Wires the pointer events of one button to a recording. Pressing it begins a take and opens the
 * popup; Update, called repeatedly, advances the take and redraws the popup. Releasing the button
 * or running out of time leads to Finish, which discards the take, reports a failure or hands the
 * samples to Upload. The reply arrives later in a callback, which sends the memo through the
 * chat's sender. A non-null _take means that a recording is running, and the popup is used only
 * during that time.
 */
using Kiv.Client.Widgets;
using static Kiv.Client.Chat.ChatLineScrollItemData.ESectionType;

namespace Kiv.Client.Chat;

internal sealed record VoiceMemo(string FileId, float Seconds);

/// <summary>Records a voice memo while the player holds the microphone's button, then uploads and sends it.</summary>
internal sealed class VoiceRecording : IDisposable
{
    private readonly ChatVisit _chat;
    private readonly Func<KivGameServerManager.ChatTarget_ChatWnd> _target;
    /// <summary>
    /// If null, a memo is still uploaded and sent, but no progress rows appear.
    /// </summary>
    private readonly FollowedList? _lines;
    private SpeechTake? _take;
    /// <summary>
    /// Set by Begin once a take exists, so read it only after checking that _take isn't null.
    /// </summary>
    private ProxyData_RecordingStatusPopup _popup = null!;
    private bool _cancelRecording;

    /// <param name="lines">The list that shows that a memo is being uploaded.</param>
    public VoiceRecording(
        ChatVisit chat, ProxyData.ButtonField button, Func<KivGameServerManager.ChatTarget_ChatWnd> target, FollowedList? lines)
    {
        (_chat, _target, _lines) = (chat, target, lines);
        (button.OnPointerDown, button.OnPointerUp) = (Begin, Finish);
        // Leaving the button only marks the take for cancelling. The recording goes on, and moving
        // back onto the button before Finish clears the mark.
        button.OnPointerExit = () => _cancelRecording = true;
        button.OnPointerEnter = () => _cancelRecording = false;
    }

    public bool HasMicrophone { get; } = Host.Current.Platform.HasMicrophone;
    public bool IsRecording => _take != null;
    public bool IsUploading { get; private set; }

    public void Update()
    {
        if (_take is not { } take)
            return;
        var hasTime = take.Update();
        _popup.ShowCancelIcon.Value = _cancelRecording;
        _popup.ShowRecordingIcon.Value = !_cancelRecording;
        // Elapsed is cut to whole seconds before the subtraction, so after 3.7 seconds the text
        // shows the longest length minus 3.
        _popup.Message.Value = I18N.Format(
            _cancelRecording ? "COMMON:MSG_VOICE_CLIP_CANCEL" : "COMMON:MSG_VOICE_CLIP_AUTO_SEND", SpeechTake.LongestSeconds - (int)take.Elapsed);
        _popup.ProgressImage.SetFillAmount?.Invoke(Math.Min(1, take.Elapsed / SpeechTake.LongestSeconds));
        if (!hasTime)
            Finish();
    }

    public void Dispose()
    {
        if (_take == null)
            return;
        _take.Dispose();
        _take = null;
        _popup.Unload();
    }

    private static void TellOfFailure() => Tell.Line("COMMON:MSG_SPEECH_TO_TEXT_FAIL", 2);

    private void Begin()
    {
        if (IsRecording)
            return;
        _cancelRecording = false;
        _take = SpeechTake.Begin();
        if (IsRecording)
            _popup = KivUIs.Instance.Open<ProxyData_RecordingStatusPopup>(UISlotType.kChatting_RecordingPopup);
        else
            TellOfFailure();
    }

    private void Finish()
    {
        // Finish can be reached twice for one take, when time runs out and when the button is then
        // released. The second call finds null here and sends nothing.
        if (_take is not { } take)
            return;
        _take = null;
        _chat.Voice.Stop();
        _popup.Unload();
        if (_cancelRecording)
            take.Dispose();
        else if (take.Finish() is { } speech)
            Upload(speech);
        else
            TellOfFailure();
    }

    private void Upload(float[] speech)
    {
        // The target and the friend are remembered now, because the player can change both before
        // the upload ends.
        var target = _target();
        var friend = _chat.Friends.Focused;
        var me = ChatSender.BuildChatMessage("");
        // The same row objects are appended now and removed in OnUploaded, so keep this array
        // until then.
        ChatLineScrollItemData[] placeholder = [new(me, kBlank), new(me, kHeader), new(me, kLocalProgress)];
        IsUploading = true;
        _lines?.Append(placeholder, follows: true);
        SpeechTake.Upload(speech, asGreeting: false, OnUploaded);

        // The memo's file id is what follows the last slash of the url: "a/files/70-x" gives
        // "70-x".
        void OnUploaded(SCFileUploadComplete? reply, string? url)
        {
            IsUploading = false;
            _lines?.Remove(placeholder);
            // If the player has meanwhile chosen another friend, or the partner has left, the memo must not be sent.
            if (reply?.result != ErrorCode.EC_OK || !_chat.Sender.IsUsable(target)
                || target == KivGameServerManager.ChatTarget_ChatWnd.kFriend && friend != _chat.Friends.Focused)
                TellOfFailure();
            else
                _chat.Sender.Send(target, I18N.Get("COMMON:MSG_TAP_TO_CHECK_MSG"),
                    new VoiceMemo(url![(url!.LastIndexOf('/') + 1)..], SpeechTake.SecondsOf(speech)));
        }
    }
}

public sealed class ProxyData_RecordingStatusPopup : ProxyData_MessageBox
{
    public readonly BoolField ShowRecordingIcon = new(), ShowCancelIcon = new();
}
