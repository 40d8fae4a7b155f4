using Kiv.Common;

namespace Kiv.Tables.Paths;

/// <summary>The monsters that appear on the boards of normal matches.</summary>
public sealed class AnimatableSpriteTable()
    : KeyedTable<AnimatableSpriteTable, int, AnimatableSpriteTable.AnimatableSpriteData>("AnimatableSprite", "vk_animatable_sprite.json", row => row.ID)
{
    private static readonly Dictionary<int, string> NoTriggers = [];
    private Dictionary<string, Dictionary<int, string>> _triggers = [];

    /// <summary>Returns which animation belongs to each state of a monster.</summary>
    public IReadOnlyDictionary<int, string> GetTriggers(AnimatableSpriteData sprite) => _triggers.GetOrDefault(sprite.StateDatas, NoTriggers)!;

    protected override void OnRowsReplaced() =>
        _triggers = Rows.Select(row => row.StateDatas).Distinct().ToDictionary(name => name, name =>
        {
            var states = new AnimatableSpriteStates(name);
            states.LoadBuiltInData();
            return states.Rows.ToDictionary(state => state.ID, state => state.TriggerName);
        });

    private sealed class AnimatableSpriteStates(string name)
        : KeyedTable<AnimatableSpriteStates, int, StateDatasData>(name, "", row => row.ID);

    public sealed class StateDatasData
    {
        public int ID { get; init; }
        public string TriggerName { get; init; } = "";
    }

    public sealed class AnimatableSpriteData
    {
        /// <summary>The id of a monster.</summary>
        public int ID { get; init; }
        /// <summary>The path below "Ingame/Map/forest/monster/".</summary>
        public string TemplatePath { get; init; } = "";
        /// <summary>The name of the table with the monster's states. It is in the same folder as this one.</summary>
        public string StateDatas { get; init; } = "";
    }
}
