using Xunit.Sdk;
using Xunit.v3;

[assembly: Xunit.TestCollectionOrderer(typeof(Kiv.Tests.TestOrder))]
[assembly: Xunit.TestMethodOrderer(typeof(Kiv.Tests.TestOrder))]
[assembly: Xunit.TestCaseOrderer(typeof(Kiv.Tests.TestOrder))]

namespace Kiv.Tests;

/// <summary>
/// Runs tests in the order of their names. The default order depends on the checkout's path. So if one test disturbed another,
/// this would show only in somebody else's folder.
/// </summary>
public sealed class TestOrder : ITestCollectionOrderer, ITestMethodOrderer, ITestCaseOrderer
{
    public IReadOnlyCollection<T> OrderTestCollections<T>(IReadOnlyCollection<T> collections) where T : ITestCollection =>
        ByName(collections, collection => collection.TestCollectionDisplayName);

    public IReadOnlyCollection<T?> OrderTestMethods<T>(IReadOnlyCollection<T?> methods) where T : ITestMethod =>
        ByName(methods, method => method?.MethodName);

    public IReadOnlyCollection<T> OrderTestCases<T>(IReadOnlyCollection<T> cases) where T : ITestCase => ByName(cases, test => test.TestCaseDisplayName);

    private static List<T> ByName<T>(IEnumerable<T> all, Func<T, string?> name) => [.. all.OrderBy(name, StringComparer.Ordinal)];
}
