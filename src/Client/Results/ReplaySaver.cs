/*
 * Uploads a recorded match in a chain of callbacks that starts with a press of the button. Ask may
 * request consent, then Save gets two upload addresses, Put sends the recording and after it the
 * description, and Complete reports both. A failed step goes to Fail, which ends the attempt and
 * enables the button again. The field _progress holds the progress popup and also tells whether
 * the attempt is still running.
 */
using Kiv.Client.Lobby;
using Kiv.Client.Platform;
using Kiv.Client.WebImages;
using Kiv.Client.Widgets;
using Kiv.Simulation.World;
using Kiv.Tables.Economy;
using Kiv.Tables.Match;

namespace Kiv.Client.Results;

/// <summary>
/// Uploads the replay of the last match. The file is kept until the upload has succeeded, so that the player can try again.
/// </summary>
public sealed class ReplaySaver : IDisposable
{
    private readonly FinishedMatch _match;
    private readonly ProxyData.ButtonField _button;
    private readonly ProxyData.BoolField _saved;
    /// <summary>
    /// Set while an upload runs. Dispose clears it, and Put then no longer starts the next step.
    /// </summary>
    private IDisposable? _progress;

    /// <param name="saved">Shows that the replay is saved.</param>
    public ReplaySaver(FinishedMatch match, ProxyData.ButtonField button, ProxyData.BoolField saved)
    {
        (_match, _button, _saved) = (match, button, saved);
        (button.Value, button.Enable, saved.Value) = (Ask, !match.IsReplaySaved, match.IsReplaySaved);
    }

    /// <summary>
    /// The pattern comes first because OutcomeOf needs a player of our own. Players who quit get no
    /// offer.
    /// </summary>
    public bool IsOffered => _match is { Me: { } me, IsRehearsal: false } && _match.OutcomeOf(me) != EGameResultType.kRetire && _match.Mode.AllowReplay
        && _match.IsRecorded && EUnlockIdForContents.kReplay.IsUnlock();

    private static KivGameServerManager Server => KivGameServerManager.Instance;

    public void Dispose() => DisposableHelper.Emptify(ref _progress);

    private void Ask()
    {
        // Below the capacity the upload starts at once. At the capacity Save runs only after the
        // player has agreed.
        if (DataManager.User.ServerData.SavedReplayCount.Value < StReplayInfo.CAPACITY_FOR_REPLAYS)
            Save();
        else
            SharedOkCancelMessagebox.Instance.Add("", I18N.Get("REPLAY:MSG_AUTO_DELETE_CONFIRM"), Save, optionalParam: new() { PrefersCancel = true });
    }

    private void Save()
    {
        _button.Enable = false;
        // Without a recording there is nothing to send. The button then stays disabled, unlike
        // after Fail.
        if (_match.Recording is not { } bytes)
        {
            Tell.Line("EC_REPLAY_FAIL_SAVING_RECONNECT", 1.5f);
            return;
        }
        _progress = new UploadInProgressPopup();
        Server.SendFileUploadUrl(new CSFileUploadUrl { file_upload_type = FileUploadType.FUT_REPLAY }, offer =>
        {
            // The pattern needs exactly two addresses, first the one for the description, then the
            // one for the recording. EC_OK with another number of addresses ends in the general
            // failure message.
            if (offer is { result: ErrorCode.EC_OK, upload_url: [var info, var file] })
                Put(file, bytes, () => Put(info, System.Text.Encoding.UTF8.GetBytes(Describe().ToJson()), () => Complete(info, file)));
            else
                Fail(offer.result == ErrorCode.EC_OK ? "COMMON:WORD_UPLOAD_FAIL" : offer.result.ToString());
        });
    }

    /// <summary>
    /// Success takes both a task that ran to its end and the result true.
    /// </summary>
    private void Put(string url, byte[] bytes, Action next) => WebFileTransferManager.When(Web.Instance.PutToServerAsync(url, bytes), put =>
    {
        if (put is not { IsCompletedSuccessfully: true, Result: true })
            Fail("COMMON:WORD_UPLOAD_FAIL");
        else if (_progress != null)
            next();
    });

    /// <summary>
    /// The addresses go back in the order in which they were offered.
    /// </summary>
    private void Complete(string info, string file) =>
        Server.SendFileUploadComplete(new CSFileUploadComplete { file_upload_type = FileUploadType.FUT_REPLAY, upload_url = { info, file } }, reply =>
        {
            if (reply.result != ErrorCode.EC_OK)
            {
                Fail(reply.result.ToString(), seconds: 3);
                return;
            }
            Dispose();
            // The match remembers the success, so a later ReplaySaver for it starts with the
            // button disabled.
            _match.IsReplaySaved = _saved.Value = true;
        });

    /// <summary>
    /// Closes the progress popup before the button works again. The next press runs the whole chain
    /// anew, with new addresses.
    /// </summary>
    private void Fail(string reason, float seconds = 1.5f)
    {
        Dispose();
        _button.Enable = true;
        Tell.Line(reason, seconds);
    }

    private StReplayInfo Describe()
    {
        var (room, me, colors) = (_match.Room, _match.Primary, _match.Cast.Colors);
        var result = _match.ResultOf(me);
        // The team of the first slot that isn't on our side, or -1 if there is no other team.
        var opponents = _match.Cast.Slots.Find(slot => slot.Team != me.Team)?.Team ?? -1;
        return new()
        {
            BuiltKivProtocolVersion = (int)KivProtocolVersion.KIV_PROTOCOL_VERSION, MapId = room.MapId, GameMode = room.Mode, GameType = room.Mode.ToGameType(),
            ScoringMatchType = room.MatchType.Value, PlayerTeamColorIndex = colors.MyTeamColor, OpponentTeamColorIndex = colors.AnyOtherTeamColor,
            OwnerPlayerSlotIndex = me.SlotIndex, SlotDatas = room.Slots, PlayDateTime = ServerTime.LocalNow,
            ResultType = result.result,
            PlayerTeamScore = _match.ScoreOfTeam(me.Team), OpponentTeamScore = _match.ScoreOfTeam(opponents),
            SurvivalRanking = result.ShouldSerializesurvival_ranking() ? result.survival_ranking : null,
            MatchResultToken = GameStageCopyUtility.CopyForOthers(_match.Result),
        };
    }
}
