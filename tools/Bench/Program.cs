/*
 * Finds static methods marked with BenchAttribute by reflection and runs the chosen ones in order
 * of name, each with its own Report.
 */
using System.Reflection;
using Kiv.Bench;

var benches = (from type in Assembly.GetExecutingAssembly().GetTypes()
               from method in type.GetMethods(BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic)
               let bench = method.GetCustomAttribute<BenchAttribute>()
               where bench != null
               orderby bench.Name
               select (bench.Name, Run: method.CreateDelegate<Action<Report>>())).ToList();

// A name given twice runs once. Unknown names are ignored as long as another one matches.
var chosen = args is ["all"] ? benches : benches.Where(bench => args.Contains(bench.Name)).ToList();
if (chosen.Count == 0)
{
    Console.Error.WriteLine($"./bench all | NAME...\nNames: {string.Join(", ", benches.Select(bench => bench.Name))}");
    return 1;
}
foreach (var bench in chosen)
    bench.Run(new Report());
return 0;
