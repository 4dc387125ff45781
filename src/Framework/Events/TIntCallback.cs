namespace Orrin.Framework.Events;

/// <summary>Listeners by id, each with a context that is passed back to it. They may be added and removed during a dispatch.</summary>
public class TIntCallback<T>
{
    private readonly Dictionary<int, LiveList<CallbackInfo>> _callbackInfos = [];

    public delegate void FnCallBack(int id, T arg, object? context);

    private sealed record CallbackInfo(FnCallBack Callback, object? Context);

    /// <summary>Adds a listener. Added twice, it is called twice and has to be removed twice.</summary>
    public void RegistListener(int id, FnCallBack callback, object? context = null)
    {
        if (!_callbackInfos.TryGetValue(id, out LiveList<CallbackInfo>? infos))
            _callbackInfos.Add(id, infos = new LiveList<CallbackInfo>());
        infos.Add(new CallbackInfo(callback, context));
    }

    public void RemoveListener(int id, FnCallBack callback)
    {
        if (_callbackInfos.TryGetValue(id, out LiveList<CallbackInfo>? infos))
            infos.Remove(info => info.Callback == callback);
    }

    /// <summary>
    /// Calls the listeners in the order in which they were added. False if the id never had any. An exception in one reaches the caller and
    /// skips the rest.
    /// </summary>
    public bool Dispatch(int id, T arg)
    {
        if (!_callbackInfos.TryGetValue(id, out LiveList<CallbackInfo>? infos))
            return false;
        foreach (CallbackInfo info in infos)
            info.Callback(id, arg, info.Context);
        return true;
    }
}
