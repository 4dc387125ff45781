using Orrin.Framework.Events;
using Orrin.Framework.Net;
using Orrin.Framework.Values;

namespace Orrin.Framework.Objects;

/// <summary>What game code sees of the object model and its connections. Look-ups answer null for what isn't there.</summary>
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

    /// <summary>Drops scene, views, roles and menus; false when something went wrong on the way.</summary>
    bool ResetGame();

    /// <summary>Handles what the server sent since the last call. Main thread, once a frame.</summary>
    void Update();

    IClientNetwork? GetMainNet();
    void SetMainNet(IClientNetwork? net);
    bool SendMainMessage(IMessage msg);
    Requester GetMainRequester();

    /// <summary>A connection beside the main one, by its number, or null. Whoever has set it also has it processed.</summary>
    IClientNetwork? GetExtraNet(int netId);

    void SetExtraNet(int netId, IClientNetwork? net);
    bool SendExtraMessage(int netId, IMessage msg);

    /// <summary>Adds a listener for a server message; it runs after the object model has taken the message.</summary>
    void SetMainListener(int msgId, TIntCallback<IMessage>.FnCallBack callback, object? context = null);

    /// <summary>Adds a listener for a custom message, which hears its arguments without the id.</summary>
    void SetMainCustomListener(int customId, TIntCallback<ValueList>.FnCallBack callback, object? context = null);

    /// <summary>As <see cref="SetMainListener"/>, for a connection beside the main one. The object model takes nothing from that.</summary>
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

    /// <summary>Writes the scene, the containers and all that is in them into a text file.</summary>
    void DumpStat(string fileName);
}
