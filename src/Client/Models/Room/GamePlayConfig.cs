/*
 * Holds the choices for a custom room and tracks whether they differ from what was last synced.
 * The overloads of Set take values from another config, a list of settings or a server message.
 * The two message overloads end with UpdateSync, which stores the hash and time that NeedSync
 * compares. Local edits through Mode or the id properties leave that record alone, so they make
 * NeedSync true once the throttle interval has passed. CreateSendConfigMessage turns the current
 * choices into the request for the server.
 */
using Kiv.Tables.Match;
using static Kiv.Tables.Match.CustomConfigTableExtension;

namespace Kiv.Client.Models;

/// <summary>The settings of a custom room. The ids of times are indexes in the lists of the custom match table, or -1 if not set.</summary>
public sealed class GamePlayConfig
{
    public const float CONST_CSSYNC_THROTTLE_INTERVAL = 1;

    public GameMode ModeType { get; set; } = GameMode.GM_STANDARD_CUSTOM;

    /// <summary>0 means a random map.</summary>
    public int MapId { get; set; } = -1;
    public int SuperSkillCoolTimeId { get; set; } = -1;
    public int SkillCoolTimeId { get; set; } = -1;
    public int GamePlayTimeLv { get; set; } = -1;
    public string MapFilename { get; set; } = "";
    public byte[]? MapHash { get; set; }
    public int LastSyncHash { get; private set; }
    public float LastSyncTime { get; private set; }

    /// <summary>Setting another mode also selects its first map. The play time stays if the new mode offers it.</summary>
    public GameMode Mode
    {
        get => ModeType;
        set
        {
            // Without this return, assigning the current mode again would throw away the chosen
            // map and select the first one.
            if (value == ModeType)
                return;
            ModeType = value;
            SetMapId(value, InitMapId((int)value));
            GamePlayTimeLv = InitPlayTimeId((int)value, GamePlayTimeLv);
        }
    }

    public int MapeResourceId => MapId;

    /// <summary>Compare it with an older value to find out whether a setting has changed.</summary>
    public int ConfigHash => HashCode.Combine(ModeType, MapId, GamePlayTimeLv, SuperSkillCoolTimeId, SkillCoolTimeId);

    /// <summary>
    /// With a last sync at 10.0 s, a change at 10.4 s becomes due at 11.0 s. Further changes in
    /// between need no sync of their own, because only the current hash is compared.
    /// </summary>
    public bool NeedSync => ConfigHash != LastSyncHash && LastSyncTime + CONST_CSSYNC_THROTTLE_INTERVAL <= (float)Uptime.ElapsedSeconds;

    /// <summary>
    /// The copy is shallow, so both configs share the MapHash array.
    /// </summary>
    public GamePlayConfig Copy() => (GamePlayConfig)MemberwiseClone();

    /// <summary>
    /// The sync record is copied too, so NeedSync gives the same answer for both configs. Null
    /// changes nothing.
    /// </summary>
    public void Set(GamePlayConfig? other)
    {
        if (other == null)
            return;
        ModeType = other.ModeType;
        MapId = other.MapId;
        MapFilename = other.MapFilename;
        MapHash = other.MapHash;
        SuperSkillCoolTimeId = other.SuperSkillCoolTimeId;
        SkillCoolTimeId = other.SkillCoolTimeId;
        GamePlayTimeLv = other.GamePlayTimeLv;
        (LastSyncHash, LastSyncTime) = (other.LastSyncHash, other.LastSyncTime);
    }

    /// <summary>
    /// Settings missing from the list keep their values, and entries with other config ids are
    /// skipped.
    /// </summary>
    public void Set(IEnumerable<CustomMatchConfig> configs)
    {
        foreach (var config in configs)
        {
            switch ((EConfigType)config.config_id)
            {
                case EConfigType.kGamePlayTime: GamePlayTimeLv = config.config_index; break;
                case EConfigType.kSuperSkillCoolTimeRatio: SuperSkillCoolTimeId = config.config_index; break;
                case EConfigType.kSkillCoolTimeRatio: SkillCoolTimeId = config.config_index; break;
            }
        }
    }

    public void Set(SCMatchRoomJoined message)
    {
        Set(message.custom_config);
        // ModeType is assigned directly, since the Mode setter would also pick a map and a play
        // time and could replace the time just read. It must come before SetMapId, which looks the
        // map up under this mode.
        ModeType = message.game_mode;
        if (message.ShouldSerializemap_id())
        {
            MapHash = message.map_hash;
            if (message.map_id == CONST_RANDOMMAP_ID)
                MapId = CONST_RANDOMMAP_ID;
            else
                SetMapId(ModeType, message.map_id);
        }
        UpdateSync();
    }

    public void Set(SCMatchUpdateConfig message)
    {
        Set(message.configs);
        if (message.ShouldSerializegame_mode())
            ModeType = message.game_mode;
        if (message.ShouldSerializemap_id())
        {
            MapHash = message.map_hash;
            SetMapId(ModeType, message.map_id);
        }
        UpdateSync();
    }

    /// <summary>Ignores a map that the mode doesn't offer.</summary>
    public void SetMapId(GameMode mode, int mapId)
    {
        // Id and file name change together here; if the lookup finds no map, both stay.
        if (GetData((int)mode, mapId) is { } map)
            (MapId, MapFilename) = (mapId, map.JsonPath);
    }

    /// <summary>A message without a map asks for a random one.</summary>
    public CSMatchUpdateConfig CreateSendConfigMessage()
    {
        var message = new CSMatchUpdateConfig
        {
            game_mode = ModeType,
            configs =
            {
                new() { config_id = (int)EConfigType.kGamePlayTime, config_index = GamePlayTimeLv },
                new() { config_id = (int)EConfigType.kSuperSkillCoolTimeRatio, config_index = SuperSkillCoolTimeId },
                new() { config_id = (int)EConfigType.kSkillCoolTimeRatio, config_index = SkillCoolTimeId },
            },
        };
        if (MapsTable.GetTableRow(MapId) is { } map)
            message.map_id = map.ID;
        return message;
    }

    public void UpdateSync() => (LastSyncHash, LastSyncTime) = (ConfigHash, (float)Uptime.ElapsedSeconds);

    public override string ToString() =>
        $"[GameSettingInfo: map:{MapId}, time:{GamePlayTimeLv}, superskill:{SuperSkillCoolTimeId}, basicskill:{SkillCoolTimeId}, ";
}
