/*
 * Keeps a dictionary from identity to object and writes the identity and its hash into each object
 * that it stores, so that object and key agree. Lookups, removal and swapping go through
 * GetObject, which treats an empty identity like an unknown one. Removing and clearing run the
 * optional callback while the object is still listed; swapping doesn't, because nothing leaves the
 * dictionary.
 */
using Orrin.Framework.Tools;
using Orrin.Framework.Values;

namespace Orrin.Framework.Objects;

/// <summary>Server objects by identity.</summary>
public class GameObjectManager
{
    private readonly Dictionary<string, IGameObject> _dictObject = [];

    /// <summary>Called for each object just before its removal.</summary>
    public Action<IGameObject>? OnRemoveObject { get; set; }

    /// <summary>Adds the object under the identity. False if either is missing or the identity is taken.</summary>
    public virtual bool AddObject(string ident, IGameObject? obj)
    {
        if (string.IsNullOrEmpty(ident) || obj == null)
        {
            SysLogHelper.OnLog(EmLogType.EM_LOG_EXCEPTION, "obj or ident null");
            return false;
        }

        SetIdentity(obj, ident);
        if (_dictObject.TryAdd(ident, obj))
            return true;
        SysLogHelper.OnLog(EmLogType.EM_LOG_EXCEPTION, "AddObject error: dictory contains key");
        return false;
    }

    public bool RemoveObject(string ident)
    {
        if (GetObject(ident) is not { } obj)
            return false;
        // The callback runs before the entry goes, so it can still find the object by its
        // identity. If it throws, the object stays listed.
        OnRemoveObject?.Invoke(obj);
        return _dictObject.Remove(ident);
    }

    public IGameObject? GetObject(string ident) => string.IsNullOrEmpty(ident) ? null : _dictObject.GetValueOrDefault(ident);

    public bool FindObject(string ident) => GetObject(ident) != null;

    public int ObjectCount() => _dictObject.Count;

    public void GetObjectKeys(ValueList? list)
    {
        foreach (string ident in _dictObject.Keys)
            list?.AddString(ident);
    }

    public List<IGameObject> GetObjectList() => [.. _dictObject.Values];

    public void Foreach(Func<string, IGameObject, bool> visit)
    {
        // A visitor returns true to stop the walk and false to go on. It must not add objects,
        // since that invalidates the enumerator.
        foreach ((string ident, IGameObject obj) in _dictObject)
        {
            if (visit(ident, obj))
                return;
        }
    }

    public void ClearObjects()
    {
        foreach (IGameObject obj in _dictObject.Values)
            OnRemoveObject?.Invoke(obj);
        _dictObject.Clear();
    }

    /// <summary>Moves the first object to the second identity, and the object there, if any, to the first.</summary>
    public bool SwapIdent(string first, string second)
    {
        if (string.IsNullOrEmpty(second) || GetObject(first) is not { } moved)
            return false;

        IGameObject? other = GetObject(second);
        // With a→X and b→Y, Y is stored under a and X under b, each overwriting the old entry. If
        // b is free, a is removed first, or X would stay listed under both.
        if (other == null)
            _dictObject.Remove(first);
        else
            Store(other, first);
        Store(moved, second);
        return true;
    }

    private void Store(IGameObject obj, string ident)
    {
        SetIdentity(obj, ident);
        _dictObject[ident] = obj;
    }

    private static void SetIdentity(IGameObject obj, string ident)
    {
        obj.SetIdent(ident);
        obj.SetHash(Values.Tools.GetHashValueCase(ident));
    }
}
