using Orrin.Client.Features.Character;
using Orrin.Client.Resources;

namespace Orrin.Client.Ui;

/// <summary>Pools of rows and cells for windows, by key.</summary>
public sealed partial class UIManager
{
    /// <summary>Makes a pool of a row that has its own layout, and then runs the action. Does nothing if the pool exists.</summary>
    public static void CreateUIPrefabPool<T>(string poolKey, Action? action = null) where T : SubPanelLogic, new()
    {
        if (PoolManagerUtils.HasPool(poolKey))
            return;
        ResourceManagerEx.LoadRes(ResourceDefine.UIPath, typeof(T).Name, loaded =>
        {
            if (CacheObjects.Instantiate(loaded[0]) is { } prefab)
                CreateUIPrefabPool<T>(poolKey, prefab, action);
        }, LoadedWeight.Low, TYPERES.ETE_PREFAB);
    }

    /// <summary>Makes a pool of a row that is part of a window's layout. The node moves from there into the pool.</summary>
    public static void CreateUIPrefabPool<T>(string poolKey, Node? prefab, Action? action = null) where T : SubPanelLogic, new()
    {
        if (prefab == null || PoolManagerUtils.HasPool(poolKey))
            return;
        prefab.GetOrAddComponent<T>();
        PoolManagerUtils.CreatePrefabPool(poolKey, prefab);
        action?.Invoke();
    }

    /// <summary>Takes a row from the pool, initialised but not open; null without a pool.</summary>
    public static T? PopPrefab<T>(string poolKey) where T : SubPanelLogic
    {
        if (PoolManagerUtils.PopPrefab(poolKey).OrNull()?.GetComponent<T>() is not { } item)
            return null;
        item.Init();
        return item;
    }

    /// <inheritdoc cref="PopPrefab{T}(string)"/>
    public static T? LoadCommonUIs<T>(string poolKey) where T : SubPanelLogic => PopPrefab<T>(poolKey);

    /// <summary>Closes a row and gives it back to the pool.</summary>
    public static void RecycleCommonUI<T>(string poolKey, Node? commonUIObj) where T : SubPanelLogic
    {
        if (commonUIObj == null)
            return;
        commonUIObj.GetComponent<T>()?.Close();
        PoolManagerUtils.PushPrefab(poolKey, commonUIObj);
    }

    /// <summary>Gives all rows back to the pool.</summary>
    public static void ClearUIPrefabPool(string poolKey) => PoolManagerUtils.ClearPools(poolKey);

    public static void DestroyPrefabPool(string poolKey) => PoolManagerUtils.DestoryPools(poolKey);

    /// <summary>A cell that shows an item, or an empty one; null while the pool is loading. The caller has to place it.</summary>
    public static NormalItem? CreateNormalItem(
        ItemInfo? itemInfo, long num = 0, Action? btnAction = null, int battleAbility = 0,
        string name = "", bool tip = false, int needNum = 0)
    {
        var item = LoadCommonUIs<NormalItem>(PoolManagerUtils.PoolKey.Prefab_NormalItem);
        if (itemInfo == null)
        {
            item.OrNull()?.Open();
            return item;
        }

        item.OrNull()?.Open(new NormalItem.NormalItemParam
        {
            itemInfo = itemInfo,
            battleAbility = battleAbility,
            btnAction = btnAction,
            name = name,
            num = num,
            showTip = tip,
            needCount = needNum,
        });
        return item;
    }

    private static void CreateAllUIPrefabPools() => CreateUIPrefabPool<NormalItem>(PoolManagerUtils.PoolKey.Prefab_NormalItem);
}
