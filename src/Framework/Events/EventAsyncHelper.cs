using System.Collections.Concurrent;
using Orrin.Framework.Tools;

namespace Orrin.Framework.Events;

/// <summary>Carries work from any thread to the main thread.</summary>
public static class EventAsyncHelper
{
    private static readonly ConcurrentQueue<Action> s_actForwards = new();

    public static void Push(Action action) => s_actForwards.Enqueue(action);

    /// <summary>Runs what was pushed, and what that pushes. Main thread, once a frame.</summary>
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
