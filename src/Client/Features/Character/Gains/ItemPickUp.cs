using System.Numerics;
using Orrin.Client.Messages;
using Orrin.Client.Presentation;
using Orrin.Client.Resources;
using Orrin.Client.Units;

namespace Orrin.Client.Features.Character;

/// <summary>
/// A thing on the ground, which the player takes by coming close. This file holds what becomes of a single one;
/// ItemPickUp.Dropping.cs lets them fall.
/// </summary>
public sealed partial class ItemPickUp : Component
{
    private const float BagFullPause = 5;
    private const double OnItsWay = 1;

    /// <summary>While it runs, the player doesn't hear again that his bag is full.</summary>
    private const string FullTimer = "ItemPickUp";

    /// <summary>The things that can be taken.</summary>
    private static readonly List<ItemPickUp> s_lying = [];

    /// <summary>What was picked up a moment ago, and when: the server has yet to put it into the bag.</summary>
    private static readonly List<(string Id, double Time)> s_coming = [];

    private static int s_reach;

    /// <summary>The fight is won, or lost, and all that has fallen comes to the player by itself.</summary>
    private static bool s_comesAll;

    private PickUpData _drop = null!;
    private float _rest;
    private float _left;
    private bool _isTaken;

    /// <summary>The player has heard that there is no room for it.</summary>
    private bool _isRefused;

    /// <summary>Copper goes into the purse, and what the player owns already has its place.</summary>
    private bool NeedsRoom => _drop is { isTrueDrop: true, bMoney: false };

    public enum PickUpCode
    {
        PickSuccess = 0,
        PickBagFull = 1,
        PickDistanceOut = 2,
    }

    /// <summary>One thing that has dropped.</summary>
    public sealed class PickUpData
    {
        /// <summary>Unique while the game runs.</summary>
        public required string strPickupIdent { get; init; }

        /// <summary>How the server named it, which is how it is asked for.</summary>
        public string strConfig_ColorLevel { get; init; } = "";
        public required CGameObject cNpc { get; init; }
        public required ItemInfo iInfo { get; init; }
        public int amount { get; init; }
        public int ColorLevel { get; init; }
        public bool bMoney { get; init; }

        /// <summary>False for one that the player owns already: it only shows how he has got it.</summary>
        public bool isTrueDrop { get; init; } = true;
        public Vector3 npcPos { get; init; }
        public Vector3 dropItemEndPos { get; set; }
    }

    /// <summary>A scene begins: how far the player reaches in it.</summary>
    public static void SetPickupDistance(int iSceneId)
    {
        s_reach = GameConfigManager.GetIntVal("ItemPickupDistance");
        if (s_reach < 1)
            LogSystem.LogWarning("Nothing can be picked up: ItemPickupDistance is ", s_reach);
    }

    /// <summary>The player leaves the scene, and nothing that has dropped there comes along.</summary>
    public static void DestroyAll()
    {
        s_scene++;
        s_comesAll = false;
        TimerManager.Destroy(FullTimer);
        foreach (ItemPickUp thing in s_lying.ToArray())
            thing.Remove();
        s_lying.Clear();
    }

    /// <summary>The fight is over: the player gets whatever still lies there, however far away.</summary>
    public static void TakeAll() => s_comesAll = true;

    /// <summary>Takes the thing if the role is close enough, and has room for it.</summary>
    public PickUpCode TryPickUp(CGameObject pickRole)
    {
        Vector3 way = Node.Position - pickRole.Position;
        if (!s_comesAll && (s_reach < 1 || new Vector2(way.X, way.Z).Length() > s_reach))
            return PickUpCode.PickDistanceOut;
        if (NeedsRoom && !HasRoom())
            return TellOfFullBag();
        ItemPickup(pickRole);
        return PickUpCode.PickSuccess;
    }

    /// <summary>Lies down, and can be taken after a moment.</summary>
    internal void Lie(PickUpData drop)
    {
        (_drop, _isTaken, _isRefused) = (drop, false, false);
        _left = GameConfigManager.GetFloatVal("itemDestroyTime");
        _rest = GameConfigManager.GetFloatVal("ItemPickupTime");
        Enabled = true;
        s_lying.Add(this);
        UIManager.GetPanelScript<PlayerHeadPanel>()?.AddItemName(drop.strPickupIdent,
            Node.FindBelow("HeadPoint") ?? Node, GetSceneItemName(drop));
    }

    protected override void OnFrame()
    {
        if (_isTaken || _drop is null)
            return;
        float time = (float)World.Clock.FrameTime;
        _left -= time;
        if (_left <= 0)
        {
            Remove();
            return;
        }

        _rest -= time;
        if (_rest < 0 && ObjectManager.mRole is { } role && role.mFBX != null)
            TryPickUp(role);
    }

    private static string GetSceneItemName(PickUpData drop)
    {
        string name = $"{UtilsProp.GetName(drop.iInfo)} x{drop.amount}";
        return drop.bMoney ? name : LabelTool.Quality(name, drop.ColorLevel);
    }

    /// <summary>Each thing on its way into the bag may take a place there.</summary>
    private bool HasRoom()
    {
        s_coming.RemoveAll(static one => World.Current.Clock.RealTime > one.Time + OnItsWay);
        return Instance.Get<PackageDataView>()!.packageViewProp.FreePackBoxCount > s_coming.Count
            || (FitsOnStack() && !s_coming.Exists(one => one.Id == _drop.iInfo.strID));
    }

    private bool FitsOnStack() => !_drop.iInfo.IsEquip
        && Instance.Get<PackageDataView>()!.GetListByItemId(_drop.iInfo.strID).Exists(
            stack => stack.stackNumber + _drop.amount <= _drop.iInfo.iMaxAmount);

    /// <summary>
    /// However much lies around, the player hears of it once, and again when more has fallen. Not over a window: there he may be making
    /// room.
    /// </summary>
    private PickUpCode TellOfFullBag()
    {
        if (_isRefused || UIManager.IsWorldCovered)
            return PickUpCode.PickDistanceOut;
        _isRefused = true;
        if (TimerManager.IsHaveTimer(FullTimer))
            return PickUpCode.PickDistanceOut;
        TimerManager.AddDelayTimer(FullTimer, BagFullPause, null);
        SystemText.ShowMsgTips(TextManager.GetUIString("ui_form_guild_17"), PromptType.Style.FAILED);
        return PickUpCode.PickBagFull;
    }

    private void ItemPickup(CGameObject pickRole)
    {
        _isTaken = true;
        if (NeedsRoom)
            s_coming.Add((_drop.iInfo.strID, World.Clock.RealTime));
        if (_drop.isTrueDrop)
            GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_PICK_UP_DROP_ITEM, _drop.strConfig_ColorLevel, _drop.amount);
        PickUpData drop = _drop;
        int scene = s_scene;
        EffectControl.PlayEffect(GameConfigManager.GetStrVal("ItemPickupEffect"), Node.Position, pickRole, () =>
        {
            if (scene == s_scene)
                Arrive(drop, pickRole);
        });
        Remove();
    }

    private static void Arrive(PickUpData drop, CGameObject role)
    {
        SoundControl.PlayObjectAudio(role.mFBX, "ItemGet", false);
        EffectControl.PlayPosEffect(GameConfigManager.GetStrVal("ItemGet"), role.Position, destroyTime: 0.8f);
        if (drop.iInfo.itemType == (int)ItemInfoType.Capital)
            return;
        if (drop.isTrueDrop)
            ObjectManager.mRole?.Get<Gains>().Find(drop.iInfo, drop.amount);
        if (ObjectManager.mRole?.mItemPickPanel.OrNull() is { } notices)
            notices.AddItem(drop.iInfo.strID, drop.amount, drop.ColorLevel);
    }

    private void Remove()
    {
        _isTaken = true;
        s_lying.Remove(this);
        UIManager.GetPanelScript<PlayerHeadPanel>()?.RemoveItemName(_drop.strPickupIdent);
        Enabled = false;
        CacheObjects.DestoryPoolObject(Node);
    }
}
