/*
 * Groups table objects into two sets, one small for the launch and one full. Each set gets a
 * function that creates its tables, not finished tables. Other code doesn't look a table up here:
 * once a table is registered, it is found through the static Get() of its own class, which holds
 * one instance per class.
 */
using Kiv.Tables.Chat;
using Kiv.Tables.Config;
using Kiv.Tables.Guides;
using Kiv.Tables.Paths;
using Kiv.Tables.Texts;

namespace Kiv.Tables;

/// <summary>The tables that no single part of the game owns: texts, settings, paths, chat and guides.</summary>
public static class SystemTables
{
    /// <summary>The tables that the launch needs before all others.</summary>
    public static TableSet BootSet { get; } = new(() => [new I18NBootupTable(), new ConfigHostByCountryTable()], PostProcess: []);

    /// <summary>
    /// I18NBootupTable and ConfigHostByCountryTable are in this set as well as in BootSet, as
    /// separate objects. Whichever object of a class registers last is the one that Get() returns,
    /// and unregistering the earlier one then leaves the later in place.
    /// </summary>
    public static TableSet Set { get; } = new(Create, PostProcess: []);

    /// <summary>
    /// Each call makes new objects. A table left out here isn't registered through this set, and
    /// callers of its Get() must then cope with null: BannedWordManager, for example, logs an error
    /// and stays uninitialized without its two word tables.
    /// </summary>
    private static TableDataBase[] Create() =>
    [
        new AutoEmojiTable(),
        new ChatBubbleEmojisTable(),
        new ChatChannelPreferencesTable(),
        new ChatEmoticonsTable(),
        new ChatSettingsCommandTable(),
        new ChatSettingsFixedPresetTable(),
        new ChatSettingsPresetTable(),
        new RefuseSettingsPresetTable(),
        new ConfigAssetBundleTable(),
        new ConfigAudioImportSettingsTable(),
        new ConfigAudioPresetsTable(),
        new ConfigColorsTable(),
        new ConfigDeviceSettingsTable(),
        new ConfigGlobalTable(),
        new ConfigHostByCountryTable(),
        new ConfigOfferwallTable(),
        new ConfigPopupFlowRuleTable(),
        new ConfigPriceProfileEditTable(),
        new ConfigSurveyTable(),
        new ConfigTextureImportPathTemplateTable(),
        new ConfigTextureImportSettingsTable(),
        new ConfigTexturePresetsTable(),
        new LocalPushTable(),
        new URLsTable(),
        new BeginnerInGameTipsTable(),
        new EncyclopediaContentsTable(),
        new EncyclopediaPagesTable(),
        new GameModeGuidePopupTable(),
        new GamePlayUITable(),
        new GrowthGuideTipsTable(),
        new LoadingTipsTable(),
        new LoadingTutorialsTable(),
        new SpeechTableTable(),
        new AnimatableSpriteTable(),
        new ResourcePathBubblesTable(),
        new ResourcePathDecorationUIsTable(),
        new ResourcePathParticlesTable(),
        new ResourcePathPlayerStatIconTable(),
        new ResourcePathProfileImagesTable(),
        new ResourcePathSoundClipsTable(),
        new ResourcePathUIsTable(),
        new I18NAllTable(),
        new I18NBootupTable(),
        new I18NMailTable(),
        new KivmbannedWordsClientTable(),
        new KivmbannedWordsVietnamClientTable(),
        new KivmreservedWordsClientTable(),
        new KivmreservedWordsVietnamClientTable(),
        new PelkrinNicknameCandidatesTable(),
    ];
}
