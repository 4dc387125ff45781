using Orrin.Framework.Objects;

namespace Orrin.Client.Objects;

/// <summary>Hears a property of an object; null when the server's object is gone.</summary>
public delegate void BindCallBackDelelage(IGameSceneObject? sceneObj);

/// <summary>
/// Lets windows and features follow single properties of an object, also of one that is still to come. All of it ends with the scene, and for other
/// objects than the player's role when they leave.
/// </summary>
public static class BindPropManager
{
    // By identity and property. Arrays are replaced, never changed, so that a pass can go on while callbacks join and leave.
    private static readonly Dictionary<string, Dictionary<string, BindCallBackDelelage[]>> callBackTable = [];

    /// <summary>How many callbacks there are.</summary>
    public static int Count
    {
        get
        {
            int count = 0;
            foreach (var properties in callBackTable.Values)
            {
                foreach (var callBacks in properties.Values)
                    count += callBacks.Length;
            }
            return count;
        }
    }

    /// <summary>
    /// Calls back at each change of a property, the latest to join first. Joining twice counts once. False, with a note, when something is missing.
    /// </summary>
    /// <param name="FirstCall">Calls back now, too.</param>
    public static bool BindProp(CGameObject? mObj, string? prop, BindCallBackDelelage? callback, bool FirstCall)
    {
        if (mObj == null || callback == null || string.IsNullOrEmpty(prop))
        {
            LogSystem.Log("error:", mObj, "|", callback, "|", prop);
            return false;
        }
        BindProp(mObj.mstrIdent, prop, callback, FirstCall, mObj.mDataObject);
        return true;
    }

    /// <inheritdoc cref="BindProp(CGameObject?, string?, BindCallBackDelelage?, bool)"/>
    /// <param name="sceneObj">What the first call gets.</param>
    public static void BindProp(string strIdent, string prop, BindCallBackDelelage callback, bool FirstCall, IGameSceneObject? sceneObj)
    {
        if (!callBackTable.TryGetValue(strIdent, out var properties))
            callBackTable.Add(strIdent, properties = []);
        var joined = properties.GetValueOrDefault(prop, []);
        if (!joined.Contains(callback))
            properties[prop] = [.. joined, callback];
        if (FirstCall)
            callback(sceneObj);
    }

    /// <summary>False when it wasn't bound.</summary>
    public static bool UnBindProp(CGameObject? mObj, string prop, BindCallBackDelelage? callback) =>
        mObj != null && UnBindProp(mObj.mstrIdent, prop, callback);

    public static bool UnBindProp(string strIdent, string prop, BindCallBackDelelage? callback)
    {
        var joined = Find(strIdent, prop);
        if (callback == null || !joined.Contains(callback))
            return false;

        var properties = callBackTable[strIdent];
        properties[prop] = Array.FindAll(joined, one => one != callback);
        if (joined.Length == 1)
            properties.Remove(prop);
        if (properties.Count == 0)
            callBackTable.Remove(strIdent);
        return true;
    }

    /// <summary>Forgets who listens to an object.</summary>
    public static void UnBindAllProp(string strIdent) => callBackTable.Remove(strIdent);

    public static bool IsHaveBind(string strIdent) => callBackTable.ContainsKey(strIdent);

    /// <summary>Calls back as if the property had changed.</summary>
    public static void CallBackProp(CGameObject? mObj, string prop)
    {
        if (mObj == null)
            LogSystem.Log("CallBackProp: mObj is null");
        else
            CallBackProp(mObj.mstrIdent, prop, mObj.mDataObject);
    }

    /// <summary>An error of one callback is logged, and the others still hear.</summary>
    public static void CallBackProp(string strIdent, string prop, IGameSceneObject? sceneObj)
    {
        var joined = Find(strIdent, prop);
        for (int i = joined.Length - 1; i >= 0; i--)
        {
            if (!Find(strIdent, prop).Contains(joined[i]))
                continue;
            try
            {
                joined[i](sceneObj);
            }
            catch (Exception error)
            {
                Faults.Report(error, $"Callback of {prop}");
            }
        }
    }

    /// <summary>Forgets all who listen.</summary>
    public static void Clear() => callBackTable.Clear();

    private static BindCallBackDelelage[] Find(string strIdent, string prop) =>
        callBackTable.TryGetValue(strIdent, out var properties) ? properties.GetValueOrDefault(prop, []) : [];
}
