using Kiv.Wire;

namespace Kiv.Client.Net;

// Reads the server's clock by sending probes over TCP and UDP until a reply comes back fast enough to be exact. On a slow connection the
// fastest reply is used.
public sealed partial class KivGameServerManager
{
    public const int WALLCLOCK_SYNC_INTERVAL_WITH_TCP_IN_MS = 1000;
    public const int WALLCLOCK_SYNC_INTERVAL_WITH_UDP_IN_MS = 75;
    public const int WALLCLOCK_SYNC_SEND_UDP_PACKET_AT_ONCE = 3;
    public const float ACCEPTABLE_REPLY_RTT_THRESHOLD_IN_SEC = 0.5f;
    public const float QUALIFY_THRESHOLD_SWITCH_INTERVAL_IN_SEC = 3;
    public const long INVALID_WALLCLOCK_TIME = -1;

    private const int TcpProbePatienceInMs = 5000;

    /// <summary>
    /// The accepted delays of a reply in seconds. The longer the synchronisation lasts, the larger the delay that is accepted.
    /// </summary>
    private static readonly float[] QualifiedReplyRttThresholdInSec = [0.075f, 0.15f, 0.3f];

    private readonly HashSet<long> _sentWallclockTimes = [];

    /// <summary>The fastest of the replies that were too slow.</summary>
    private StServerWallclock _slowSample;
    private long _sentTcpProbeTime;
    private bool _hasGivenUpTcpProbe;
    private long _nextTcpProbeTime;
    private long _nextUdpProbeTime;
    private double? _wallclockSyncStart;
    private double? _heldSince;

    public StServerWallclock Wallclock { get; set; }
    public StServerWallclock TCPWallclock { get; private set; }
    public StServerWallclock UDPWallclock { get; private set; }
    public WallClockSyncAnalyzer TCPWallClockAnalysis { get; private set; } = new();
    public WallClockSyncAnalyzer UDPWallClockAnalysis { get; private set; } = new();

    /// <summary>Rooms and matches turn it on. A redirect or the end of the session turns it off.</summary>
    public bool IsWallclockSyncEnabled
    {
        get;
        set
        {
            if (value && !field && !Wallclock.IsValid)
            {
                _wallclockSyncStart = Uptime;
                ResetWallclock();
            }
            field = value;
        }
    }

    public bool IsWallclockAvailable => Wallclock.IsValid;

    public float ElapsedFromWallclockSyncStart => (float)(Uptime - _wallclockSyncStart ?? 0);

    private bool IsWallclockSettled => Wallclock is { IsValid: true, IsQualifiedSample: true };

    public static long GetRealtimeSinceStartupInMs() => (long)(Uptime * 1000);

    public long GetServerWallClockTimestampInMs(EWallclockTimeType type) => (Wallclock.IsValid, type) switch
    {
        (true, EWallclockTimeType.kTimelineEnsured) => HeldWallclock.TimelineEsuredNowInMs,
        (true, EWallclockTimeType.kApproximatedTimeWithLatency) => HeldWallclock.ApproximatedNowInMs,
        _ => INVALID_WALLCLOCK_TIME,
    };

    public double GetServerWallClockTimestampInSec(EWallclockTimeType type) =>
        GetServerWallClockTimestampInMs(type) is var time and not INVALID_WALLCLOCK_TIME ? time * 0.001 : INVALID_WALLCLOCK_TIME;

    /// <summary>The server's clock. While the server is paused, the time stands still.</summary>
    private StServerWallclock HeldWallclock =>
        _heldSince is { } since ? Wallclock with { AppliedUptime = Wallclock.AppliedUptime + Uptime - since } : Wallclock;

    /// <summary>Stops or continues the clock when the game's own server pauses or continues.</summary>
    public void HoldWallclock(bool isHeld)
    {
        if (isHeld)
            _heldSince ??= Uptime;
        else
            (Wallclock, _heldSince) = (HeldWallclock, null);
    }

    public string GetWallclockSummary() => Wallclock.ToString();

    public bool CheckWaitingForTCPWallclockReply() => _sentTcpProbeTime != 0;

    public void ResetWallclock() => (TCPWallClockAnalysis, UDPWallClockAnalysis) = (new(), new());

    public void UnsetWallClockSynchronization()
    {
        _sentWallclockTimes.Clear();
        TCPWallClockAnalysis.Clear();
        UDPWallClockAnalysis.Clear();
        _slowSample = default;
    }

    /// <summary>Runs when the client leaves the server, because no probe will be answered any more.</summary>
    private void StopWallclockSync()
    {
        IsWallclockSyncEnabled = false;
        _sentTcpProbeTime = 0;
        _hasGivenUpTcpProbe = false;
        UnsetWallClockSynchronization();
    }

    private void TryUpdateWallClock()
    {
        var now = GetRealtimeSinceStartupInMs();
        if (!IsWallclockSyncEnabled || !IsSessionAvailable || IsRedirecting || IsWallclockSettled || now < 1)
            return;
        if (!Wallclock.IsValid && ElapsedFromWallclockSyncStart >= QUALIFY_THRESHOLD_SWITCH_INTERVAL_IN_SEC)
            Wallclock = _slowSample;
        if (CheckWaitingForTCPWallclockReply() && now > _sentTcpProbeTime + TcpProbePatienceInMs)
            (_sentTcpProbeTime, _hasGivenUpTcpProbe) = (0, true);
        if (!CheckWaitingForTCPWallclockReply() && now > _nextTcpProbeTime)
        {
            _sentTcpProbeTime = now;
            _nextTcpProbeTime = now + WALLCLOCK_SYNC_INTERVAL_WITH_TCP_IN_MS;
            _sentWallclockTimes.Add(now);
            TCPWallClockAnalysis.Push(now, 1);
            Send(new CSGetServerWallClock());
        }
        if (now > _nextUdpProbeTime)
        {
            _nextUdpProbeTime = now + WALLCLOCK_SYNC_INTERVAL_WITH_UDP_IN_MS;
            _sentWallclockTimes.Add(now);
            UDPWallClockAnalysis.Push(now, WALLCLOCK_SYNC_SEND_UDP_PACKET_AT_ONCE);
            for (var i = 0; i < WALLCLOCK_SYNC_SEND_UDP_PACKET_AT_ONCE; i++)
                SendNow(new CSUDPGetServerWallClock { client_sent_time = now }, TransportProtocol.kUdp);
        }
    }

    [PacketBind(MessageType.sc_get_server_wallclock)]
    private void OnPacketReceived(SCGetServerWallClock reply)
    {
        // This may be the late reply to a probe that the client had given up. Measured against the next probe, it would seem too fast.
        if (_hasGivenUpTcpProbe)
            _nextTcpProbeTime = GetRealtimeSinceStartupInMs() + WALLCLOCK_SYNC_INTERVAL_WITH_TCP_IN_MS;
        else if (CheckWaitingForTCPWallclockReply())
            TCPWallclock = TakeSample(TCPWallClockAnalysis, _sentTcpProbeTime, reply.current_time_in_ms);
        (_sentTcpProbeTime, _hasGivenUpTcpProbe) = (0, false);
    }

    [PacketBind(MessageType.sc_udp_get_server_wallclock)]
    private void OnPacketReceived(SCUDPGetServerWallClock reply) =>
        UDPWallclock = TakeSample(UDPWallClockAnalysis, reply.client_sent_time, reply.current_time_in_ms);

    private StServerWallclock TakeSample(WallClockSyncAnalyzer analysis, long sentTime, long serverTime)
    {
        analysis.TryComplete(sentTime, Uptime);
        var roundTrip = (GetRealtimeSinceStartupInMs() - sentTime) * 0.001f;
        var patience = Math.Clamp((int)(ElapsedFromWallclockSyncStart / QUALIFY_THRESHOLD_SWITCH_INTERVAL_IN_SEC), 0, 2);
        var sample = new StServerWallclock(true, roundTrip < QualifiedReplyRttThresholdInSec[patience], roundTrip, serverTime, sentTime * 0.001);
        if (!_sentWallclockTimes.Remove(sentTime) || IsWallclockSettled || roundTrip < 0 || Wallclock.IsValid && roundTrip > Wallclock.RoundTripTimeInSec)
            return sample;
        if (roundTrip > ACCEPTABLE_REPLY_RTT_THRESHOLD_IN_SEC)
        {
            if (!_slowSample.IsValid || roundTrip < _slowSample.RoundTripTimeInSec)
                _slowSample = sample;
            return sample;
        }
        if (sample.IsQualifiedSample)
            UnsetWallClockSynchronization();
        return Wallclock = sample;
    }
}
