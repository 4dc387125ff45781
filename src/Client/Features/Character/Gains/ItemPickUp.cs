using System.Numerics;
using Orrin.Client.Messages;
using Orrin.Client.Presentation;
using Orrin.Client.Resources;
using Orrin.Client.Units;

namespace Orrin.Client.Features.Character;

/// <summary>An item on the ground. ItemPickUp.Dropping.cs throws it there.</summary>
public sealed partial class ItemPickUp : Component
{
    private const float FullMessagePauseSeconds = 5;
    private const double ArrivalSeconds = 1;

    /// <summary>While this timer runs, the player isn't told again that the bag is full.</summary>
    private const string FullTimer = "ItemPickUp";

    private static readonly List<ItemPickUp> s_onGround = [];

    /// <summary>Items that were picked up a moment ago, and may not be in the bag yet.</summary>
    private static readonly List<(string Id, double Time)> s_arriving = [];

    private static int s_pickUpDistance;

    /// <summary>Whether items are picked up at any distance.</summary>
    private static bool s_isAnyDistance;

    private PickUpData _drop = null!;
    private float _secondsUntilReady;
    private float _secondsLeft;
    private bool _isTaken;

    /// <summary>The player needs no further message that the bag has no room for it.</summary>
    private bool _isReported;

    /// <summary>Currencies need no slot, nor do items that the player has already received.</summary>
    private bool NeedsRoom => _drop is { isTrueDrop: true, bMoney: false };

    public enum PickUpCode
    {
        PickSuccess = 0,
        PickBagFull = 1,
        PickDistanceOut = 2,
    }

    public sealed class PickUpData
    {
        /// <summary>Unique within the session.</summary>
        public required string strPickupIdent { get; init; }

        /// <summary>The server's name for the item, with which it is requested.</summary>
        public string strConfig_ColorLevel { get; init; } = "";
        public required CGameObject cNpc { get; init; }
        public required ItemInfo iInfo { get; init; }
        public int amount { get; init; }
        public int ColorLevel { get; init; }
        public bool bMoney { get; init; }

        /// <summary>False for an item that the player has already received. Picking it up sends no request.</summary>
        public bool isTrueDrop { get; init; } = true;
        public Vector3 npcPos { get; init; }
        public Vector3 dropItemEndPos { get; set; }
    }

    /// <summary>Reads the pick-up distance at the start of a scene.</summary>
    public static void SetPickupDistance(int iSceneId)
    {
        s_pickUpDistance = GameConfigManager.GetIntVal("ItemPickupDistance");
        if (s_pickUpDistance < 1)
            LogSystem.LogWarning("Nothing can be picked up: ItemPickupDistance is ", s_pickUpDistance);
    }

    /// <summary>Removes all items when the player leaves the scene.</summary>
    public static void DestroyAll()
    {
        s_scene++;
        s_isAnyDistance = false;
        TimerManager.Destroy(FullTimer);
        foreach (ItemPickUp item in s_onGround.ToArray())
            item.Remove();
        s_onGround.Clear();
    }

    /// <summary>Lets the role pick up items at any distance until it leaves the scene.</summary>
    public static void TakeAll() => s_isAnyDistance = true;

    public PickUpCode TryPickUp(CGameObject pickRole)
    {
        Vector3 offset = Node.Position - pickRole.Position;
        if (!s_isAnyDistance && (s_pickUpDistance < 1 || new Vector2(offset.X, offset.Z).Length() > s_pickUpDistance))
            return PickUpCode.PickDistanceOut;
        if (NeedsRoom && !HasRoom())
            return ReportFullBag();
        ItemPickup(pickRole);
        return PickUpCode.PickSuccess;
    }

    /// <summary>The item has landed. It can be picked up after a moment.</summary>
    internal void Land(PickUpData drop)
    {
        (_drop, _isTaken, _isReported) = (drop, false, false);
        _secondsLeft = GameConfigManager.GetFloatVal("itemDestroyTime");
        _secondsUntilReady = GameConfigManager.GetFloatVal("ItemPickupTime");
        Enabled = true;
        s_onGround.Add(this);
        UIManager.GetPanelScript<PlayerHeadPanel>()?.AddItemName(drop.strPickupIdent,
            Node.FindBelow("HeadPoint") ?? Node, GetSceneItemName(drop));
    }

    protected override void OnFrame()
    {
        if (_isTaken || _drop is null)
            return;
        float time = (float)World.Clock.FrameTime;
        _secondsLeft -= time;
        if (_secondsLeft <= 0)
        {
            Remove();
            return;
        }

        _secondsUntilReady -= time;
        if (_secondsUntilReady < 0 && ObjectManager.mRole is { } role && role.mFBX != null)
            TryPickUp(role);
    }

    private static string GetSceneItemName(PickUpData drop)
    {
        string name = $"{UtilsProp.GetName(drop.iInfo)} x{drop.amount}";
        return drop.bMoney ? name : LabelTool.Quality(name, drop.ColorLevel);
    }

    /// <summary>Each item that is still to arrive in the bag may need a slot.</summary>
    private bool HasRoom()
    {
        s_arriving.RemoveAll(static item => World.Current.Clock.RealTime > item.Time + ArrivalSeconds);
        return Instance.Get<PackageDataView>()!.packageViewProp.FreePackBoxCount > s_arriving.Count
            || (FitsOnStack() && !s_arriving.Exists(item => item.Id == _drop.iInfo.strID));
    }

    private bool FitsOnStack() => !_drop.iInfo.IsEquip
        && Instance.Get<PackageDataView>()!.GetListByItemId(_drop.iInfo.strID).Exists(
            stack => stack.stackNumber + _drop.amount <= _drop.iInfo.iMaxAmount);

    /// <summary>
    /// Tells the player that the bag is full, once for all items within reach. The message waits while a window covers the world, since the
    /// player may be making room.
    /// </summary>
    private PickUpCode ReportFullBag()
    {
        if (_isReported || UIManager.IsWorldCovered)
            return PickUpCode.PickDistanceOut;
        _isReported = true;
        if (TimerManager.IsHaveTimer(FullTimer))
            return PickUpCode.PickDistanceOut;
        TimerManager.AddDelayTimer(FullTimer, FullMessagePauseSeconds, null);
        SystemText.ShowMsgTips(TextManager.GetUIString("ui_form_guild_17"), PromptType.Style.FAILED);
        return PickUpCode.PickBagFull;
    }

    private void ItemPickup(CGameObject pickRole)
    {
        _isTaken = true;
        if (NeedsRoom)
            s_arriving.Add((_drop.iInfo.strID, World.Clock.RealTime));
        if (_drop.isTrueDrop)
            GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_PICK_UP_DROP_ITEM, _drop.strConfig_ColorLevel, _drop.amount);
        PickUpData drop = _drop;
        int scene = s_scene;
        EffectControl.PlayEffect(GameConfigManager.GetStrVal("ItemPickupEffect"), Node.Position, pickRole, () =>
        {
            if (scene == s_scene)
                ShowReceived(drop, pickRole);
        });
        Remove();
    }

    private static void ShowReceived(PickUpData drop, CGameObject role)
    {
        SoundControl.PlayObjectAudio(role.mFBX, "ItemGet", false);
        EffectControl.PlayPosEffect(GameConfigManager.GetStrVal("ItemGet"), role.Position, destroyTime: 0.8f);
        if (drop.iInfo.itemType == (int)ItemInfoType.Capital)
            return;
        if (drop.isTrueDrop)
            ObjectManager.mRole?.Get<Gains>().AddDrop(drop.iInfo, drop.amount);
        if (ObjectManager.mRole?.mItemPickPanel.OrNull() is { } notices)
            notices.AddItem(drop.iInfo.strID, drop.amount, drop.ColorLevel);
    }

    private void Remove()
    {
        _isTaken = true;
        s_onGround.Remove(this);
        UIManager.GetPanelScript<PlayerHeadPanel>()?.RemoveItemName(_drop.strPickupIdent);
        Enabled = false;
        CacheObjects.DestoryPoolObject(Node);
    }
}
