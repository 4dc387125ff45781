namespace Orrin.Client.Ui;

/// <summary>Calls methods of windows that may not be open yet.</summary>
public sealed partial class UIManager
{
    private static readonly Dictionary<string, List<PendingCall>> s_viewCalls = [];

    public delegate void OnCallView(PanelLogic pView, object?[] args);

    /// <summary>
    /// Calls a window now, or when it next opens. First its public method <paramref name="funcName"/> is called, if one is given, with the
    /// first argument, and then the callback. A callback that is already waiting isn't added again.
    /// </summary>
    public static void CallPanelFunc<T>(string panelName, string? funcName, OnCallView? callback, params object?[] args)
        where T : PanelLogic
    {
        var call = new PendingCall(funcName, callback, args);
        if (GetPanelScript(panelName) is T panel && panel.IsShow())
        {
            call.Run(panel);
            return;
        }

        if (!s_viewCalls.TryGetValue(panelName, out var calls))
            s_viewCalls[panelName] = calls = [];
        if (callback == null || !calls.Exists(other => other.Callback == callback))
            calls.Add(call);
    }

    public static void CallPanelFunc<T>(string? funcName, OnCallView? callback, params object?[] args) where T : PanelLogic =>
        CallPanelFunc<T>(typeof(T).Name, funcName, callback, args);

    public static void CallPanelFunc<T>(OnCallView callback, params object?[] args) where T : PanelLogic =>
        CallPanelFunc<T>(typeof(T).Name, null, callback, args);

    /// <summary>Makes the calls that have been waiting for a window.</summary>
    internal static void OnPanelOpenFunc(PanelLogic panel)
    {
        if (!s_viewCalls.Remove(panel.GetType().Name, out var calls))
            return;
        foreach (var call in calls)
            call.Run(panel);
    }

    private sealed record PendingCall(string? Function, OnCallView? Callback, object?[] Arguments)
    {
        public void Run(PanelLogic panel)
        {
            if (!string.IsNullOrEmpty(Function))
                panel.Node.Send(Function, Arguments is [var first, ..] ? first : null);
            Guard(() => Callback?.Invoke(panel, Arguments));
        }
    }
}
