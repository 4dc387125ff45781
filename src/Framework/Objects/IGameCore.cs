using Orrin.Framework.Events;
using Orrin.Framework.Net;
using Orrin.Framework.Values;

namespace Orrin.Framework.Objects;

/// <summary>The object model and its connections, as game code uses them. Lookups return null if nothing is found.</summary>
public interface IGameCore
{
    void SetPlayerIdent(string ident);
    string GetPlayerIdent();
    IGameScene? GetCurrentScene();
    IGameSceneObject? GetCurrentPlayer();
    bool IsPlayer(string ident);
    IGameSceneObject? GetSceneObject(string ident);
    IGameView? GetView(string viewIdent);
    IGameViewObject? GetViewObject(string viewIdent, string itemIdent);
    int GetViewCount();

    /// <summary>Appends the identities of all views.</summary>
    void GetViewList(ValueList? list);

    /// <summary>Drops the scene, the views, roles and menus. False after an error.</summary>
    bool ResetGame();

    /// <summary>
    /// Handles everything that the main connection has received since the last call. Call it once per frame on the main thread.
    /// </summary>
    void Update();

    IClientNetwork? GetMainNet();
    void SetMainNet(IClientNetwork? net);
    bool SendMainMessage(IMessage msg);
    Requester GetMainRequester();

    /// <summary>An additional connection by number, or null. Its owner must call <see cref="IClientNetwork.Process"/>.</summary>
    IClientNetwork? GetExtraNet(int netId);

    void SetExtraNet(int netId, IClientNetwork? net);
    bool SendExtraMessage(int netId, IMessage msg);

    /// <summary>Adds a listener for a server message. It runs after that of the object model.</summary>
    void SetMainListener(int msgId, TIntCallback<IMessage>.FnCallBack callback, object? context = null);

    /// <summary>Adds a listener for a custom message. It receives the arguments without the id.</summary>
    void SetMainCustomListener(int customId, TIntCallback<ValueList>.FnCallBack callback, object? context = null);

    /// <summary>As <see cref="SetMainListener"/>, for an additional connection. Its messages don't change the object model.</summary>
    void SetExtraListener(int netId, int msgId, TIntCallback<IMessage>.FnCallBack callback, object? context = null);

    void SetExtraCustomListener(int netId, int customId, TIntCallback<ValueList>.FnCallBack callback, object? context = null);

    void RemoveMainListener(int msgId, TIntCallback<IMessage>.FnCallBack callback);
    void RemoveMainCustomListener(int customId, TIntCallback<ValueList>.FnCallBack callback);
    void RemoveExtraListener(int netId, int msgId, TIntCallback<IMessage>.FnCallBack callback);
    void RemoveExtraCustomListener(int netId, int customId, TIntCallback<ValueList>.FnCallBack callback);

    int GetRoleCount();
    RoleData? GetRole(int index);
    string? GetPropertyTableMd5();
    string? GetRecordTableMd5();
    int GetMenuCount();
    MenuData? GetMenu(int index);

    /// <summary>Writes the scene, the views and their contents into a text file.</summary>
    void DumpStat(string fileName);
}
