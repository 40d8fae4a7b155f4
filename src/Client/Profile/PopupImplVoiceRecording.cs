/*
 * Records, plays and uploads one voice greeting. The state lies in _take, which is set while a
 * recording runs, in _speech, which holds the finished recording, and in _player. The toggles
 * begin and end recording and playback, while Advance runs in the Update phase of the frame, moves
 * both on and lets Refresh write the view from that state. An accepted upload or deletion requests
 * the player's own social profile again and closes the popup.
 */
using Kiv.Client.Chat;
using Kiv.Client.Widgets;
using Kiv.Engine.Sound;

namespace Kiv.Client.Profile;

/// <summary>
/// Records the voice greeting for the player's own profile. The player can listen to it and record it again before the upload, and can delete the present one.
/// </summary>
public sealed class PopupImplVoiceRecording() : OwningPopup(UISlotType.kProfile_VoiceRecordingPopup)
{
    private readonly SpeechPlayer _player = new();
    private ProxyData_Profile_VoiceRecordingPopup _view = null!;
    private SpeechTake? _take;
    private float[]? _speech;
    private double _playedFrom;
    private bool _isUploading;

    public void Open(bool hasGreeting)
    {
        _view = Open<ProxyData_Profile_VoiceRecordingPopup>();
        _view.Close.Value = Unload;
        _view.Record.Bind(false, isOn => Switch(isOn, Record, FinishTake));
        _view.Play.Bind(false, isOn => Switch(isOn, Play, _player.Dispose));
        _view.Upload.Value = Upload;
        _view.CanDelete.Value = hasGreeting;
        _view.Delete.Value = () => Life.Confirm("", I18N.Get("COMMON:MSG_DELETE_CONFIRM"), Delete, new() { PrefersCancel = true });
        Life.Add(_player);
        // Reads _take only when the popup ends, because each recording brings a new one.
        Life.Add(() => _take?.Dispose());
        Life.Add(Host.Current.On(FramePhase.Update, Advance));
        Refresh();
    }

    private static void Switch(bool isOn, Action begin, Action end) => (isOn ? begin : end)();

    private void Record()
    {
        // Dispose serves here to stop the playback; the same player is used again for the next
        // one.
        _player.Dispose();
        // If no recording can begin, _speech is left alone, so an earlier recording can still be
        // played and uploaded.
        _take = SpeechTake.Begin();
        if (_take == null)
            Tell.Line("COMMON:MSG_SPEECH_TO_TEXT_FAIL", 2);
        else
            _speech = null;
    }

    private void FinishTake()
    {
        // The record toggle, Play and Advance can all lead here, so a call without a running
        // recording does nothing.
        if (_take is not { } take)
            return;
        (_take, _speech) = (null, take.Finish());
        if (_speech == null)
            Tell.Line("COMMON:MSG_SPEECH_TO_TEXT_FAIL", 2);
    }

    private void Play()
    {
        // Ends a running recording first, so that the player hears what was just recorded.
        FinishTake();
        if (_speech == null)
            return;
        // Compress the recording first, so that the player hears it as other players will.
        _player.Play(Task.Run(() => SpeechCodec.Decode(SpeechCodec.Encode(_speech))));
        _playedFrom = Uptime.ElapsedSeconds;
    }

    private void Advance()
    {
        _player.Update();
        // False means that the recording has ended by itself. Without a recording the result is
        // null, which is not equal to false.
        if (_take?.Update() == false)
            FinishTake();
        Refresh();
    }

    private void Refresh()
    {
        var (whole, done) = (_speech == null ? 0 : SpeechTake.SecondsOf(_speech), _player.IsBusy ? (float)(Uptime.ElapsedSeconds - _playedFrom) : 0);
        // A running recording comes first, then the playback, then the full length. A finished
        // recording of 6.6 seconds thus reads 7 at rest and counts up from 0 while it plays.
        var seconds = _take?.Elapsed ?? (_player.IsBusy ? done : whole);
        _view.TimeLength.Value = I18N.Format("COMMON:WORD_SECOND", (int)MathF.Round(seconds));
        _view.ProgressFront.SetFillAmount?.Invoke(Math.Min(1, seconds / SpeechTake.LongestSeconds));
        (_view.Record.Value, _view.Play.Value) = (_take != null, _player.IsBusy);
        // Needs a finished recording and no upload under way. Upload relies on this when it takes
        // _speech as not null.
        _view.Upload.Enable = _speech != null && _take == null && !_isUploading;
    }

    private void Delete() => Server.SendFileDelete(new() { file_upload_type = FileUploadType.FUT_VOICE }, Life.Guard<SCFileDelete>(reply =>
    {
        if (!Tell.Succeeded(reply.result))
            return;
        Server.SendRequestMySocialProfile(null, true);
        Unload();
    }));

    private void Upload()
    {
        _player.Dispose();
        _isUploading = true;
        // The reply may come after the popup has closed. The profile is then still requested or
        // the error shown, and only Unload depends on Life. A null reply means that the upload
        // itself failed.
        SpeechTake.Upload(_speech!, asGreeting: true, (reply, _) =>
        {
            _isUploading = false;
            if (reply?.result == ErrorCode.EC_OK)
                Server.SendRequestMySocialProfile(null, true);
            else
                Tell.Line(reply == null ? "COMMON:WORD_UPLOAD_FAIL" : $"{reply.result}", 2);
            if (reply?.result == ErrorCode.EC_OK && !Life.HasEnded)
                Unload();
        });
    }
}

public sealed class ProxyData_Profile_VoiceRecordingPopup : ProxyData
{
    public readonly ButtonField Close = new(), Upload = new(), Delete = new();
    public readonly BoolField CanDelete = new();
    public readonly ToggleField Play = new(), Record = new();
    public readonly SpriteField ProgressFront = new(), ProgressBack = new();
    public readonly StringField TimeLength = new();
}
