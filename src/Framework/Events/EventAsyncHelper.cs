using System.Collections.Concurrent;
using Orrin.Framework.Tools;

namespace Orrin.Framework.Events;

/// <summary>Runs work from any thread on the main thread.</summary>
public static class EventAsyncHelper
{
    private static readonly ConcurrentQueue<Action> s_actForwards = new();

    public static void Push(Action action) => s_actForwards.Enqueue(action);

    /// <summary>Runs all pushed actions, and those that they push. Call it once per frame on the main thread.</summary>
    public static void OnUpdate()
    {
        while (s_actForwards.TryDequeue(out Action? action))
        {
            try
            {
                action();
            }
            catch (Exception exception)
            {
                LogSystem.LogError(exception);
            }
        }
    }
}
