/*
 * Compares the whole argument list, so "--guest" with an extra word prints the usage; "match"
 * passes its options on.
 */
using Kiv;

return args switch
{
    [] => GameProgram.Play(isGuest: false),
    ["--guest"] => GameProgram.Play(isGuest: true),
    ["match", .. var options] => GameProgram.PlayMatch(options),
    ["tactics"] => GameProgram.PlayTactics(),
    ["monster-editor"] => GameProgram.EditMonsterMaps(),
    _ => GameProgram.Explain(args),
};
