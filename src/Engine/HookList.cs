namespace Orrin.Engine;

/// <summary>The components that override one of the given hooks, in order of first activation. It may change while it runs.</summary>
internal sealed class HookList(HookKinds kinds)
{
    private readonly List<Component?> _components = [];
    private int _gaps;
    private int _running;

    public void Add(Component component)
    {
        if ((component.Hooks & kinds) != 0)
            _components.Add(component);
    }

    public void Remove(Component component)
    {
        if ((component.Hooks & kinds) == 0)
            return;
        int index = _components.IndexOf(component);
        if (index < 0)
            return;
        _components[index] = null;
        _gaps++;
    }

    public void Run() => Run(kinds);

    /// <summary>Calls one hook on all live components. Components that are added meanwhile are called from the next time on.</summary>
    public void Run(HookKinds hook)
    {
        _running++;
        int count = _components.Count;
        for (int i = 0; i < count; i++)
            if (_components[i] is { IsLive: true } component)
            {
                if (FrameCosts.IsOn)
                    Measure(component, hook);
                else
                    component.Call(hook);
            }

        _running--;
        if (_running == 0 && _gaps > 0)
            RemoveGaps();
    }

    private static void Measure(Component component, HookKinds hook)
    {
        var lap = FrameCosts.Begin();
        component.Call(hook);
        lap.End(component.GetType().Name);
    }

    private void RemoveGaps()
    {
        _components.RemoveAll(static component => component is null);
        _gaps = 0;
    }
}
