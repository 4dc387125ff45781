using Orrin.Framework.Objects;

namespace Orrin.Client.Objects;

/// <summary>Hears a property of an object; null when the server's object is gone.</summary>
public delegate void BindCallBackDelelage(IGameSceneObject? sceneObj);

/// <summary>Lets windows and features follow single properties of an object. All of it ends with the scene.</summary>
public static class BindPropManager
{
    /// <summary>Calls back at each change of a property, the latest to join first. False, with a note, when something is missing.</summary>
    /// <param name="FirstCall">Calls back now, too.</param>
    public static bool BindProp(CGameObject? mObj, string? prop, BindCallBackDelelage? callback, bool FirstCall) => Unbuilt.Here(true);

    public static void BindProp(string strIdent, string prop, BindCallBackDelelage? callback, bool FirstCall, IGameSceneObject? sceneObj) =>
        Unbuilt.Here();

    /// <summary>False when it wasn't bound.</summary>
    public static bool UnBindProp(CGameObject? mObj, string prop, BindCallBackDelelage? callback) => Unbuilt.Here(false);

    public static bool UnBindProp(string strIdent, string prop, BindCallBackDelelage? callback) => Unbuilt.Here(false);

    /// <summary>Forgets who listens to an object.</summary>
    public static void UnBindAllProp(string strIdent) => Unbuilt.Here();

    /// <summary>Calls back as if the property had changed.</summary>
    public static void CallBackProp(CGameObject? mObj, string prop) => Unbuilt.Here();

    /// <summary>Forgets all who listen.</summary>
    public static void Clear() => Unbuilt.Here();
}
