/*
 * Checks a pool of scene objects with a definition that records what it makes and destroys. The
 * one test follows the stock through registration, filling, two loans, a return and a flush, and
 * compares the record with the life of the objects.
 */
using Kiv.Client.Util;
using Kiv.Engine.Scene;
using Xunit;

namespace Kiv.Client.Tests.Util;

public class PoolTests
{
    private sealed class Named(string name) : EngineObjectPool.ResourceDefine<SceneObject>
    {
        public string Name => name;
        public List<SceneObject> Made { get; } = [];

        /// <summary>
        /// Equality by name alone lets a fresh Named("drop") reach the stock of the registered one.
        /// </summary>
        public override bool EqualTo(EngineObjectPool.ResourceDefine other) => other is Named named && named.Name == name;

        public override void Destroy(object target) => Made.Remove((SceneObject)target);

        public override SceneObject Create()
        {
            Made.Add(new SceneObject(name));
            return Made[^1];
        }
    }

    [Fact]
    public void Equal_definitions_share_a_stock_that_a_flush_destroys()
    {
        using var program = new ClientHost();
        using var pool = EngineObjectPool.Create();
        Assert.Throws<InvalidProgramException>(() => pool.Alloc<SceneObject, Named>());
        var drops = new Named("drop");
        pool.RegisterResourceDefine(drops);
        pool.EnsureInstancesCached<SceneObject, Named>(3);
        // Three are in stock already, so asking for two adds none.
        pool.EnsureInstancesCached<SceneObject, Named>(2);
        Assert.Equal([false, false, false], drops.Made.Select(drop => drop.IsActive));

        var (stored, dropped) = (pool.Alloc<SceneObject, Named>(new Named("drop")), pool.Alloc<SceneObject, Named>());
        var kept = stored.Value!;
        Assert.True(kept.IsActive && drops.Made.Contains(kept));
        // kept returns to the stock here, so ending its own handle next leaves it alive, whereas
        // dropped was never stored and dies with its handle.
        stored.ToStorableDisposer(pool, drops).Dispose();
        stored.Dispose();
        dropped.Dispose();
        Assert.Equal((true, false), (kept.IsAlive(), dropped.Value.IsAlive()));

        pool.FlushPool();
        Assert.False(kept.IsAlive() || pool.CheckStockExists(drops));
    }
}
