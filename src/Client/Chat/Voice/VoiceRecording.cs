using Kiv.Client.WebImages;
using Kiv.Client.Widgets;
using Kiv.Engine.Platform;
using Kiv.Engine.Sound;
using static Kiv.Client.Chat.ChatLineScrollItemData.ESectionType;

namespace Kiv.Client.Chat;

internal sealed record VoiceMemo(string FileId, float Seconds);

/// <summary>Records a memo while the microphone's button is held, uploads it and sends it. The microphone is open only that long.</summary>
internal sealed class VoiceRecording : IDisposable
{
    private const int LongestSeconds = 10, ShortestSeconds = 1;

    private readonly ChatVisit _chat;
    private readonly ProxyData_ChatWindow _view;
    private Take? _take;
    private bool _cancelRecording;

    public VoiceRecording(ChatVisit chat, ProxyData_ChatWindow view)
    {
        (_chat, _view) = (chat, view);
        var button = view.TranslateSpeech;
        (button.OnPointerDown, button.OnPointerUp) = (Begin, Finish);
        button.OnPointerExit = () => _cancelRecording = true;
        button.OnPointerEnter = () => _cancelRecording = false;
    }

    public bool HasMicrophone { get; } = Host.Current.Platform.HasMicrophone;
    public bool IsRecording => _take != null;
    public bool IsUploading { get; private set; }

    public void Update()
    {
        if (_take is not { Popup: var popup } take)
            return;
        take.Microphone.ReadInto(take.Samples);
        var elapsed = (float)(Uptime.ElapsedSeconds - take.Start);
        popup.ShowCancelIcon.Value = _cancelRecording;
        popup.ShowRecordingIcon.Value = !_cancelRecording;
        popup.Message.Value = I18N.Format(_cancelRecording ? "COMMON:MSG_VOICE_CLIP_CANCEL" : "COMMON:MSG_VOICE_CLIP_AUTO_SEND", LongestSeconds - (int)elapsed);
        popup.ProgressImage.SetFillAmount?.Invoke(Math.Min(1, elapsed / LongestSeconds));
        if (elapsed >= LongestSeconds)
            Finish();
    }

    public void Dispose()
    {
        if (_take is not { } take)
            return;
        _take = null;
        take.Microphone.Dispose();
        take.Popup.Unload();
        SoundClipController.Instance.RemoveBgmVolumeMultiplier(take.BgmVolumeKey);
    }

    private static void TellOfFailure() => Tell.Line("COMMON:MSG_SPEECH_TO_TEXT_FAIL", 2);

    private void Begin()
    {
        if (IsRecording)
            return;
        _chat.Voice.Stop();
        _cancelRecording = false;
        if (Host.Current.Platform.OpenMicrophone() is not { } microphone)
        {
            TellOfFailure();
            return;
        }
        _take = new Take(microphone, KivUIs.Instance.Open<ProxyData_RecordingStatusPopup>(UISlotType.kChatting_RecordingPopup),
            SoundClipController.Instance.AddBgmVolumeMultiplier(0), Uptime.ElapsedSeconds, []);
    }

    private void Finish()
    {
        if (_take is not { } take)
            return;
        take.Microphone.ReadInto(take.Samples);
        Dispose();
        if (_cancelRecording)
            return;
        if (take.Samples.Count < ShortestSeconds * SpeechCodec.Rate)
            TellOfFailure();
        else
            Upload([.. take.Samples.Take(LongestSeconds * SpeechCodec.Rate)]);
    }

    private void Upload(float[] samples)
    {
        var target = _chat.Window.Target;
        var friend = _chat.Friends.Focused;
        var me = ChatSender.BuildChatMessage("");
        var seconds = (float)samples.Length / SpeechCodec.Rate;
        ChatLineScrollItemData[] placeholder = [new(me, kBlank), new(me, kHeader), new(me, kLocalProgress)];
        IsUploading = true;
        _view.Lines.Append(placeholder, follows: true);
        WebFileTransferManager.When(Task.Run(() => SpeechCodec.Encode(samples)),
            coded => WebFileTransferManager.Upload(FileUploadType.FUT_VOICE, coded.Result, (int)MathF.Round(seconds), OnUploaded));

        void OnUploaded(SCFileUploadComplete? reply, string? url)
        {
            IsUploading = false;
            if (_view.IsAlive())
                _view.Lines.Remove(placeholder);
            // A memo for one friend must not go to the next who was chosen meanwhile, and one for a partner who has left goes nowhere.
            if (reply?.result != ErrorCode.EC_OK || !_chat.Sender.IsUsable(target)
                || target == KivGameServerManager.ChatTarget_ChatWnd.kFriend && friend != _chat.Friends.Focused)
                TellOfFailure();
            else
                _chat.Sender.Send(target, I18N.Get("COMMON:MSG_TAP_TO_CHECK_MSG"), new VoiceMemo(url![(url!.LastIndexOf('/') + 1)..], seconds));
        }
    }

    private sealed record Take(IMicrophone Microphone, ProxyData_RecordingStatusPopup Popup, int BgmVolumeKey, double Start, List<float> Samples);
}

public sealed class ProxyData_RecordingStatusPopup : ProxyData_MessageBox
{
    public readonly BoolField ShowRecordingIcon = new(), ShowCancelIcon = new();
}
