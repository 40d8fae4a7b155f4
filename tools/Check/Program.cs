/*
 * Runs the content checks from the command line and gives the result as exit code: 0 for no
 * findings, 1 for some, 2 for an unknown name. The checks share one Findings, which is filled
 * after the tables are loaded and printed at the end. Findings go to standard output and summaries
 * to standard error, so the list can be piped alone.
 */
using System.Reflection;
using Kiv.Check;
using Kiv.Tables;

// A new check needs only the attribute on a static method. It must take a Findings and return
// nothing, or CreateDelegate throws at the start of every run.
var checks = (from type in Assembly.GetExecutingAssembly().GetTypes()
              from method in type.GetMethods(BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic)
              let check = method.GetCustomAttribute<CheckAttribute>()
              where check != null
              orderby check.Name
              select (check.Name, Run: method.CreateDelegate<Action<Findings>>())).ToList();

// Matches from four arguments on, so args[3..] holds at least one text.
if (args is ["text", var file, var key, _, ..])
{
    TextRows.Write(new Findings().Root, file, key, args[3..]);
    return 0;
}
var isStrict = args.Contains("--strict");
args = [.. args.Except(["--strict"])];
if (args.Except(checks.Select(check => check.Name)).Any())
{
    Console.Error.WriteLine($"./check [--strict] [NAME...]\nNames: {string.Join(", ", checks.Select(check => check.Name))}\n{TextRows.Usage}");
    return 2;
}
var findings = new Findings { IsStrict = isStrict };
findings.LoadTables();
// If a table can't be read, all checks that need its rows would report faults that there aren't.
if (!DataTableLoader.Instance.Tables.All(table => table.IsWhole || table.Faults.Count == 0))
{
    Console.Error.WriteLine("A table can't be read, so the other checks wait.");
    args = ["tables"];
}
// Without names, all checks run, in the order of their names.
foreach (var check in checks.Where(check => args.Length == 0 || args.Contains(check.Name)))
    check.Run(findings);
foreach (var message in findings.Messages)
    Console.WriteLine(message);
if (findings.Untranslated > 0)
    Console.Error.WriteLine($"{findings.Untranslated} texts have only English; --strict names them.");
Console.Error.WriteLine(findings.Count == 0 ? "Nothing wrong." : $"{findings.Count} to mend.");
return findings.Count == 0 ? 0 : 1;
