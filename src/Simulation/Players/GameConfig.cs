namespace Kiv.Simulation.Players;

public static class GameConfig
{
    /// <summary>The highest number of players in a match.</summary>
    public const int MATCH_SLOT_COUNT = 16;

    /// <summary>The longest step of a match, in seconds. If a frame takes longer, the rest of its time is dropped.</summary>
    public const float StopMovingAfterInSec = 0.5f;

    public const float SEND_MOVE_INTERVAL_MIN = 0.03f;
    public const float SEND_MOVE_INTERVAL_MAX = 0.2f;

    /// <summary>How many times the client sends each request for a bubble by UDP, in case a packet is lost.</summary>
    public const int SEND_DUPLICATE_PUT_BUBBLE_COUNT = 2;

    /// <summary>How many seconds pass between two reports of the player's position to the server.</summary>
    public static float SendMoveIntervalInSec { get; set => field = Math.Clamp(value, SEND_MOVE_INTERVAL_MIN, SEND_MOVE_INTERVAL_MAX); } = 0.127f;

    /// <summary>Whether requests for bubbles also go by UDP. Otherwise they go only over the reliable connection.</summary>
    public static bool UseUdpPutBubble { get; set; } = true;

    /// <summary>Returns the levels with which a character starts, and the highest ones that the character can reach.</summary>
    /// <param name="grade">The player's grade of the character, counted from 1; 0 if grades don't count.</param>
    public static StPlayerCharInitInfo GetPlayerCharacterInfo(int type, int grade)
    {
        var row = CharacterTable.GetTableRow(type) ?? throw new ArgumentException("invalid player character type");
        var i = Math.Max(0, grade - 1);
        return new(type, row.MinBalloon[i], row.MaxBalloon[i], row.MinWater[i], row.MaxWater[i], row.MinSpeed[i], row.MaxSpeed[i]);
    }

    public static StPlayerCharInitInfo GetNPCCharacterInfo(int type)
    {
        var row = NPCsTable.GetTableRow(type) ?? throw new ArgumentException("invalid npc player type");
        return new(type, row.MinBalloon[0], row.MaxBalloon[0], row.MinWater[0], row.MaxWater[0], row.MinSpeed[0], row.MaxSpeed[0]);
    }

    public readonly record struct StPlayerCharInitInfo(
        int Index, int BubbleMin, int BubbleMax, int PowerMin, int PowerMax, int SpeedMin, int SpeedMax);
}
