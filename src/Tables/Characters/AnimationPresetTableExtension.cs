using static Kiv.Tables.Characters.CharacterStatePresetsTable;

namespace Kiv.Tables.Characters;

/// <summary>Finds out which animation states a scene has to prepare. Each scene has a column in the table of presets.</summary>
public static class AnimationPresetTableExtension
{
    /// <summary>Reads one column. Names that don't exist are left out, and so is the state 0.</summary>
    public static List<TState> GetStateList<TState>(this CharacterStatePresetsTable table, Func<CharacterStatePresetsData, string> column)
        where TState : struct, Enum => Parse<TState>(table.Rows.Select(column));

    /// <inheritdoc cref="GetStateList{TState}(CharacterStatePresetsTable, Func{CharacterStatePresetsData, string})"/>
    public static List<TState> GetStateList<TState>(this VehicleStatePresetsTable table)
        where TState : struct, Enum => Parse<TState>(table.Rows.Select(row => row.Ingame));

    private static List<TState> Parse<TState>(IEnumerable<string> names) where TState : struct, Enum =>
        [.. names.Where(name => Enum.IsDefined(typeof(TState), name)).Select(Enum.Parse<TState>).Where(state => !state.Equals(default(TState)))];
}
