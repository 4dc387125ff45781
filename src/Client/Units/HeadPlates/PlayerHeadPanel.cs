using Orrin.Client.Features.Team;
using Orrin.Client.MainView.Photos;
using Orrin.Client.Quests;
using Orrin.Client.Records;
using Orrin.Client.Resources;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Units;

/// <summary>
/// The plates above characters and items on the ground. The health bars at the top of the screen are in PlayerHeadPanel.Bars.cs. Plates are
/// stored by the objects' identities. <see cref="PlateClaim"/> decides which plates of a crowd are shown.
/// </summary>
public sealed partial class PlayerHeadPanel : PanelLogic
{
    /// <summary>The ids of NPCs without a plate.</summary>
    private static readonly string[] s_nameless =
        ["FuncNpc50301", "FuncNpc50302", "FuncNpc50303", "FuncNpc50304", "FuncNpc50305"];

    /// <summary>For each class of plates: its pool, and the layout's node from which they are copied.</summary>
    private static readonly Dictionary<Type, (string Pool, string Template)> s_plateClasses = new()
    {
        [typeof(PlayerHeadInfoItem)] = (PoolManagerUtils.PoolKey.Prefab_HeadInfoName, "PlayerName"),
        [typeof(NpcHeadInfoItem)] = (PoolManagerUtils.PoolKey.Prefab_HeadMonsterName, "MonsterName"),
        [typeof(HeadInfoItem)] = (PoolManagerUtils.PoolKey.Prefab_HeadNpcName, "NpcName"),
        [typeof(ItemHeadInfoItem)] = (PoolManagerUtils.PoolKey.Prefab_HeadInfoItemName, "ItemName"),
    };

    private readonly Dictionary<string, HeadInfoItem> _allNames = [];
    private readonly Dictionary<string, ItemHeadInfoItem> _items = [];
    private readonly HashSet<HeadInfoType> _hidden = [];
    private readonly List<PlateClaim> _claims = [];
    private Canvas? _canvas;
    private Camera? _mainCamera;

    /// <summary>Kinds of plates. Each can be hidden as a whole.</summary>
    public enum HeadInfoType
    {
        /// <summary>Monsters, escorted NPCs, NPCs that only have a name, and items on the ground.</summary>
        Other = 0,

        /// <summary>Other players, and the other NPCs.</summary>
        Player = 1,

        MainRole = 2,
    }

    /// <summary>All plates of the class <see cref="PlayerHeadInfoItem"/>, by identity. A new dictionary on each call.</summary>
    public IReadOnlyDictionary<string, PlayerHeadInfoItem> heroInfos =>
        _allNames.Values.OfType<PlayerHeadInfoItem>().ToDictionary(plate => plate.obj!.mstrIdent);

    /// <summary>Adds an object's plate, if it should have one.</summary>
    public void AddInfo(CGameObject? cobj)
    {
        if (cobj == null || _allNames.ContainsKey(cobj.mstrIdent) || !HasName(cobj))
            return;
        var plate = cobj switch
        {
            _ when CNpcObject.CObjAsCNpc(cobj)?.mNpcInfo!.NpcType is (int)CNpcObject.NpcType.NOMAL or (int)CNpcObject.NpcType.Elite
                or (int)CNpcObject.NpcType.ConvoyNpc =>
                TakeFromPool<NpcHeadInfoItem>(),
            _ when CNpcObject.IsOnlyShowName(cobj) => TakeFromPool<HeadInfoItem>(),
            _ => TakeFromPool<PlayerHeadInfoItem>(),
        };
        if (plate == null)
            return;
        _allNames.Add(cobj.mstrIdent, plate);
        plate.Open(false, cobj);
        plate.Node.Active = GetHIShowActive(plate.Kind);
    }

    public void RemoveInfo(string ident)
    {
        if (_allNames.Remove(ident, out var plate))
            ReturnToPool(plate);
    }

    public void ShowInfo(string ident) => ShowPlate(ident, true);

    public void HideInfo(string ident) => ShowPlate(ident, false);

    /// <summary>Shows a speech bubble above an object.</summary>
    public void AddTalkInfo(CGameObject? cobj, string content) => Find<HeadInfoItem>(cobj?.mstrIdent)?.ShowTalk(true, content);

    public void RemoveTalkInfo(string ident) => Find<HeadInfoItem>(ident)?.ShowTalk(false, "");

    /// <summary>Adds the name of an item on the ground.</summary>
    public void AddItemName(string ident, Node? item, string name)
    {
        RemoveItemName(ident);
        if (TakeFromPool<ItemHeadInfoItem>() is not { } label)
            return;
        _items.Add(ident, label);
        label.Open(item, name, !PhotoMode.bStartPhotoing && GetHIShowActive(HeadInfoType.Other));
    }

    public void RemoveItemName(string ident)
    {
        if (_items.Remove(ident, out var label))
            ReturnToPool(label);
    }

    public void RefreshName(string ident) => Find<HeadInfoItem>(ident)?.SetName();

    public void RefreshSlider(string ident) => Find<PlayerHeadInfoItem>(ident)?.SetSlider();

    /// <summary>Updates the colour of a player's name, for example when the role begins or ends a hunt for this player.</summary>
    public void UpdateWantedPinkHead(string name) =>
        _allNames.Values.OfType<PlayerHeadInfoItem>().FirstOrDefault(plate => plate.obj?.Name == name).OrNull()?.SetName();

    public void SetGuildDrinkBuff(string ident, int state, int type) => Find<PlayerHeadInfoItem>(ident)?.SetGuildDrinkState(state, type);

    /// <summary>Shows or hides whole kinds of plates.</summary>
    public void SetAllHIAvtive(bool mainRole, bool player, bool other)
    {
        SetHeadInfoActive(HeadInfoType.MainRole, mainRole);
        SetHeadInfoActive(HeadInfoType.Player, player);
        SetHeadInfoActive(HeadInfoType.Other, other);
    }

    public void SetHeadInfoActive(HeadInfoType type, bool show)
    {
        if (show ? _hidden.Remove(type) : _hidden.Add(type))
            RefreshHeadInfo(type);
    }

    /// <summary>Shows all plates of a kind, also those that were hidden one by one, unless the kind is hidden.</summary>
    public void RefreshHeadInfo(HeadInfoType type)
    {
        bool show = GetHIShowActive(type);
        foreach (var plate in _allNames.Values)
            if (plate.Kind == type)
                plate.Node.Active = show;
        if (type == HeadInfoType.Other)
            foreach (var label in _items.Values)
                label.Node.Active = show;
    }

    public bool GetHIShowActive(HeadInfoType type) => !_hidden.Contains(type);

    protected override void OnInit()
    {
        _canvas = Node.GetComponent<Canvas>();
        foreach (var (pool, template) in s_plateClasses.Values)
            PoolManagerUtils.CreatePrefabPool(pool, Need(template));
        InitBars();
    }

    protected override void OnOpen(params object?[] showParams)
    {
        GameSceneManager.mSceneChanged.Add(this, _ => HideBars());
        foreach (var cobj in ObjectManager.mObjects.Values)
            cobj.AddObjName();
    }

    protected override void OnRole(CRoleObject role) => role.Get<Teams>().teamMemberRecordData.Changed.Add(this, OnTeamChanged);

    protected override void OnClose(bool forceClose)
    {
        foreach (string ident in _allNames.Keys)
            RemoveInfo(ident);
        foreach (string ident in _items.Keys)
            RemoveItemName(ident);
        foreach (var (pool, _) in s_plateClasses.Values)
            PoolManagerUtils.DestoryPools(pool);
    }

    /// <summary>
    /// Places the plates after the animations and the usual movement of the camera. Mounts and camera transitions that were activated after
    /// this panel run even later in the frame: then plates can be off their heads.
    /// </summary>
    protected override void OnLateFrame()
    {
        if (_mainCamera == null)
            _mainCamera = World.FindByTag("MainCamera")?.GetComponent<Camera>();
        if (_canvas == null || _mainCamera == null)
            return;
        foreach (var label in _items.Values)
            if (label.Node.Active)
                label.UpdateUI(_mainCamera, _canvas);
        PlacePlates(_mainCamera, _canvas);
    }

    private void PlacePlates(Camera camera, Canvas canvas)
    {
        var screen = Node.Area!.Rect;
        var blocked = FindBlockedAreas(canvas);
        _claims.Clear();
        foreach (var plate in _allNames.Values)
        {
            if (!plate.Node.Active)
                continue;
            plate.UpdateUI(camera, canvas);
            _claims.Add(plate.UpdateClaim(camera, screen, blocked));
        }

        double seconds = World.Clock.RealFrameTime;
        PlateClaim.Resolve(_claims, blocked, seconds);
        foreach (var plate in _allNames.Values)
            if (plate.Node.Active)
                plate.ApplyClaim(seconds);
    }

    /// <summary>Whether an object has a name. Things to gather only have one while a quest needs them.</summary>
    private static bool HasName(CGameObject cobj) => CNpcObject.CObjAsCNpc(cobj)?.mNpcInfo is not { } row
        || row.Script != "SafeAreaNpc" && !s_nameless.Contains(row.ID)
        && (row.NpcType != (int)CNpcObject.NpcType.CollectedNPC
            || ObjectManager.mRole?.Get<QuestLog>().collectItem.Contains(row.ID) == true);

    /// <summary>Team members have names in another colour.</summary>
    private void OnTeamChanged(RecordChange<string, TeamMemeberRecordItem> news)
    {
        if (news.Mode != RecordMode.UPDATE)
            UpdateWantedPinkHead(news.Key);
    }

    private void ShowPlate(string ident, bool isShown)
    {
        if (Find<PlayerHeadInfoItem>(ident) is { } plate)
            plate.Node.Active = isShown && GetHIShowActive(HeadInfoType.Player);
    }

    [LiveResult]
    private T? Find<T>(string? ident)
    where T : HeadInfoItem => ident != null && _allNames.TryGetValue(ident, out var plate) ? (plate as T).OrNull() : null;

    /// <summary>Takes a plate from its pool, and initializes it on first use.</summary>
    [LiveResult]
    private T? TakeFromPool<T>() where T : SubItemLogic, new()
    {
        if (PoolManagerUtils.PopPrefab(s_plateClasses[typeof(T)].Pool).OrNull() is not { } node)
            return null;
        node.SetParent(Need(typeof(T) == typeof(ItemHeadInfoItem) ? "LowerContent" : "HeadContent"), keepWorldPlacement: false);
        node.Layer = Node.Layer;
        if (node.GetComponent<T>() is { } known)
            return known;
        T made = node.AddComponent<T>();
        made.Init();
        return made;
    }

    private static void ReturnToPool(SubItemLogic plate)
    {
        plate.Close();
        PoolManagerUtils.PushPrefab(s_plateClasses[plate.GetType()].Pool, plate.Node);
    }
}
