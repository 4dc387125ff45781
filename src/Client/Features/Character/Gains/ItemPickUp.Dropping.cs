using System.Globalization;
using System.Numerics;
using Orrin.Client.Presentation;
using Orrin.Client.Resources;
using Orrin.Engine.Tweens;
using Orrin.Framework.Values;

namespace Orrin.Client.Features.Character;

// What a monster or a box leaves: it is read, scattered, and flies to its place.
public sealed partial class ItemPickUp
{
    private const string UsualModel = "Prefabs/Effect/Model/EModel_ItemDrops_04";
    private const string Box = "box_drop";
    private const string Copper = "COPPER";
    private const double Apart = 0.2;
    private const double Flight = 0.6;
    private const float FlightHeight = 4;

    // Currencies by the names that drops give them.
    private static readonly Dictionary<string, string> s_money = new()
    {
        [Copper] = "CapitalCopper",
        ["FrontierScore"] = "FrontierScore",
        ["CapitalGuild"] = "CapitalGuild"
    };

    private static int s_count;

    /// <summary>Rises with each scene. What is still in the air when the player leaves doesn't land in the next one.</summary>
    private static int s_scene;

    /// <summary>Somebody has dropped something.</summary>
    public static void AddItemInfo(ValueList args)
    {
        if (!GetItemData(args, out List<PickUpData> drops, out bool isInRows))
            return;
        if (isInRows)
            drops = UtilTools.GetRandomList(drops);
        foreach (var (index, drop) in drops.Index())
        {
            drop.dropItemEndPos = isInRows ? InRows(drop, index) : UtilTools.GetRandomPosAndCanStand(drop.npcPos, 2, 8);
            LetFall(drop, index);
        }
    }

    /// <summary>Four lie side by side before the one who has left them, and the next four behind these.</summary>
    private static Vector3 InRows(PickUpData drop, int index) => UtilTools.GetBoxObjectPos(
        drop.npcPos, drop.cNpc.mFBX.OrNull()?.Rotation ?? Quaternion.Identity, z: 3 + (index / 4 * 2), x: 4 - (index % 4 * 2));

    /// <summary>Shows how things come that the player has got already.</summary>
    public static void AddItemInfo(List<PackDataViewBaseItem> items)
    {
        if (ObjectManager.mRole is not { } role)
            return;
        foreach (var (index, item) in items.Where(item => item.itemInfo is not null).Index())
        {
            LetFall(new()
            {
                strPickupIdent = $"{item.uniqueId}_{++s_count}",
                cNpc = role,
                npcPos = role.Position,
                iInfo = item.itemInfo!,
                amount = item.StackNumber,
                ColorLevel = item.itemInfo!.iColorLevel,
                isTrueDrop = false,
                dropItemEndPos = UtilTools.GetRandomPosAndCanStand(role.Position, 2, 8),
            }, index);
        }
    }

    /// <summary>Reads who has dropped what; false when that makes no sense.</summary>
    /// <param name="isInRows">What bosses and boxes leave lies in rows.</param>
    public static bool GetItemData(ValueList args, out List<PickUpData> list, out bool isInRows)
    {
        (list, isInRows) = ([], false);
        if (args.GetCount() < 2)
            return false;
        ObjectID id = args.GetObject(0);
        if (id.IsNull())
            LogSystem.LogError("objID.IsNull");
        if (id.IsNull() || ObjectManager.FindObject(id.ToString()) is not { } source)
            return false;

        bool isBox = args.GetString(1) == Box;
        isInRows = isBox || CNpcObject.bCheckBoss(source);
        for (int i = 2; i < args.GetCount(); i += 2)
            AddDrops(list, source, args.GetString(i), i + 1 < args.GetCount() ? args.GetInt32(i + 1) : 0, isBox);
        return true;
    }

    private static void AddDrops(List<PickUpData> list, CGameObject source, string key, int amount, bool isBox)
    {
        if (key == Copper && amount == 0)
            return;
        bool isMoney = s_money.TryGetValue(key, out string? money);
        string[] name = key.Split('-');
        if (UtilsProp.GetItemInfo(money ?? name[0], 0) is not { } item)
        {
            LogSystem.LogWarning("Nothing is known of what dropped: ", key);
            return;
        }

        bool hasOwnQuality = name.Length > 1 && (item.IsEquip || item.IsBianStone);
        int quality = hasOwnQuality ? TemplateUtilTools.IntParse(name[1]) : name.Length > 1 ? item.iColorLevel : 0;
        int parts = isBox && key == Copper ? Random.Shared.Next(18, 23) : 1;
        for (int part = 1; part <= parts; part++)
        {
            list.Add(new()
            {
                strPickupIdent = $"{source.mstrIdent}_{++s_count}",
                strConfig_ColorLevel = key,
                cNpc = source,
                npcPos = source.Position,
                iInfo = item,
                amount = amount / parts + (part == parts ? amount % parts : 0),
                ColorLevel = quality,
                bMoney = isMoney,
            });
        }
    }

    private static void LetFall(PickUpData drop, int index)
    {
        int scene = s_scene;
        TimerManager.AddDelayTimer(drop.strPickupIdent, index * Apart, _ =>
        {
            if (scene != s_scene)
                return;
            if (drop.bMoney)
                EffectControl.PlayPosEffect(GameConfigManager.GetStrVal("ItemDropEffect"), drop.npcPos, destroyTime: 0.8f);
            string model = drop.iInfo.resource.Length > 0 ? drop.iInfo.resource : UsualModel;
            ResourceManagerEx.LoadModel(model, LoadedWeight.Low, true, null, (body, _) => OnLoaded(drop, body, scene));
        });
    }

    private static void OnLoaded(PickUpData drop, Node? body, int scene)
    {
        if (body == null)
            return;
        if (scene != s_scene)
        {
            CacheObjects.DestoryPoolObject(body);
            return;
        }

        SoundControl.PlayObjectAudio(drop.cNpc.mFBX, drop.bMoney ? "CopperDrop" : "ItemDrop", false);
        ItemPickUp thing = body.GetOrAddComponent<ItemPickUp>();
        thing.Enabled = false;
        body.EulerAngles = new(0, Random.Shared.Next(360), 0);
        Vector3 start = drop.npcPos + new Vector3(0, 0.5f, 0), middle = (start + drop.dropItemEndPos) / 2;
        body.Position = start;
        body.TweenPath([start, middle with { Y = start.Y + FlightHeight }, drop.dropItemEndPos], Flight, isSmooth: true)
            .WithEase(Ease.SineOut).OnEnd(() =>
            {
                if (scene != s_scene)
                {
                    CacheObjects.DestoryPoolObject(body);
                    return;
                }
                thing.Lie(drop);
                if (drop.iInfo.IsEquip)
                    EffectControl.PlayPosEffect(
                        GameConfigManager.GetStrVal("ItemLight") + drop.ColorLevel.ToString("00", CultureInfo.InvariantCulture),
                        body.Position, destroyTime: 2);
            });
    }
}
