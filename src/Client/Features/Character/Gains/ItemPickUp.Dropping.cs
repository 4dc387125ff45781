/*
 * Turns a drop message, or a list of items already received, into PickUpData and throws each one
 * to its place on the ground. Both AddItemInfo methods choose the end position and call Drop,
 * which waits for the item's turn and loads its model; OnLoaded then runs the flight and hands the
 * drop to Land. Each drop remembers s_scene from its start and compares it after the delay, the
 * loading and the flight. Since DestroyAll raises that number, a drop begun in an earlier scene
 * stops at the next comparison, and a body already loaded is given back.
 */
using System.Globalization;
using System.Numerics;
using Orrin.Client.Presentation;
using Orrin.Client.Resources;
using Orrin.Engine.Tweens;
using Orrin.Framework.Values;

namespace Orrin.Client.Features.Character;

// Drops: read from messages or made for received items, and thrown to their positions on the ground.
public sealed partial class ItemPickUp
{
    private const string DefaultModel = "Prefabs/Effect/Model/EModel_ItemDrops_04";
    private const string Box = "box_drop";
    private const string Copper = "COPPER";
    private const double DropIntervalSeconds = 0.2;
    private const double FlightSeconds = 0.6;
    /// <summary>
    /// Height of the middle of the flight above its start, whatever the height of the landing
    /// place.
    /// </summary>
    private const float FlightHeight = 4;

    // Currency items by their names in drop messages.
    private static readonly Dictionary<string, string> s_currencies = new()
    {
        [Copper] = "CapitalCopper",
        ["FrontierScore"] = "FrontierScore",
        ["CapitalGuild"] = "CapitalGuild"
    };

    /// <summary>
    /// Appended to the id of the source or item, so that several drops from one source get
    /// different identifiers. These also name the delay timers and the name labels.
    /// </summary>
    private static int s_count;

    /// <summary>Counts the scenes, so that a drop in flight doesn't land in the next one.</summary>
    private static int s_scene;

    /// <summary>Handles a drop message.</summary>
    public static void AddItemInfo(ValueList args)
    {
        if (!GetItemData(args, out List<PickUpData> drops, out bool isInRows))
            return;
        if (isInRows)
            drops = UtilTools.GetRandomList(drops);
        // The index sets the delay of a drop and, in rows, also its place.
        foreach (var (index, drop) in drops.Index())
        {
            // In rows, index 5 is the second place of the second row: z is 3 + 2 = 5 and x is 4 -
            // 2 = 2. Other drops land at random places around the source where one can stand.
            drop.dropItemEndPos = isInRows ? RowPosition(drop, index) : UtilTools.GetRandomPosAndCanStand(drop.npcPos, 2, 8);
            Drop(drop, index);
        }
    }

    /// <summary>In rows of four in front of the source.</summary>
    private static Vector3 RowPosition(PickUpData drop, int index) => UtilTools.GetBoxObjectPos(
        drop.npcPos, drop.cNpc.mFBX.OrNull()?.Rotation ?? Quaternion.Identity, z: 3 + (index / 4 * 2), x: 4 - (index % 4 * 2));

    /// <summary>Lets items that the player has already received drop beside the role.</summary>
    public static void AddItemInfo(List<PackDataViewBaseItem> items)
    {
        if (ObjectManager.mRole is not { } role)
            return;
        // Items without data are filtered out before they are numbered, so they leave no gaps in
        // the delays.
        foreach (var (index, item) in items.Where(item => item.itemInfo is not null).Index())
        {
            Drop(new()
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

    /// <summary>Reads a drop message; false if it is invalid or its source is unknown.</summary>
    /// <param name="isInRows">Drops of bosses and boxes lie in rows.</param>
    public static bool GetItemData(ValueList args, out List<PickUpData> list, out bool isInRows)
    {
        (list, isInRows) = ([], false);
        // The message holds the source, the kind of drop, and then pairs of a key and an amount. A
        // last key without an amount counts as 0.
        if (args.GetCount() < 2)
            return false;
        ObjectID id = args.GetObject(0);
        // Only a null id is logged. An id whose object can't be found ends the reading silently.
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
        // Only copper is skipped at 0; other keys with that amount still drop.
        if (key == Copper && amount == 0)
            return;
        // A key is either a currency name or an item id, which a quality may follow after a
        // hyphen.
        bool isMoney = s_currencies.TryGetValue(key, out string? money);
        string[] name = key.Split('-');
        if (UtilsProp.GetItemInfo(money ?? name[0], 0) is not { } item)
        {
            LogSystem.LogWarning("Nothing is known of what dropped: ", key);
            return;
        }

        bool hasOwnQuality = name.Length > 1 && (item.IsEquip || item.IsBianStone);
        // For a key such as "sword-3", equipment and items with IsBianStone take the 3, while
        // other items take their own quality. A key without a suffix gives 0.
        int quality = hasOwnQuality ? TemplateUtilTools.IntParse(name[1]) : name.Length > 1 ? item.iColorLevel : 0;
        // Copper from a box is split into 18 to 22 piles, as the upper bound of Next is exclusive.
        int parts = isBox && key == Copper ? Random.Shared.Next(18, 23) : 1;
        // The last pile takes the remainder, so the sum stays exact: 100 in 18 piles makes 17 of 5
        // and one of 15.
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

    private static void Drop(PickUpData drop, int index)
    {
        int scene = s_scene;
        // Drops start one after another: index 0 without delay, index 3 after 0.6 seconds.
        TimerManager.AddDelayTimer(drop.strPickupIdent, index * DropIntervalSeconds, _ =>
        {
            if (scene != s_scene)
                return;
            if (drop.bMoney)
                EffectControl.PlayPosEffect(GameConfigManager.GetStrVal("ItemDropEffect"), drop.npcPos, destroyTime: 0.8f);
            string model = drop.iInfo.resource.Length > 0 ? drop.iInfo.resource : DefaultModel;
            ResourceManagerEx.LoadModel(model, LoadedWeight.Low, true, null, (body, _) => OnLoaded(drop, body, scene));
        });
    }

    private static void OnLoaded(PickUpData drop, Node? body, int scene)
    {
        if (body == null)
            return;
        // The scene may have changed while the model was loading; the body is then returned
        // without a sound or a flight.
        if (scene != s_scene)
        {
            CacheObjects.DestoryPoolObject(body);
            return;
        }

        SoundControl.PlayObjectAudio(drop.cNpc.mFBX, drop.bMoney ? "CopperDrop" : "ItemDrop", false);
        // A body from the pool may still carry the component of an earlier drop. It stays disabled
        // during the flight, until Land has given it the new drop and fresh times.
        ItemPickUp pickUp = body.GetOrAddComponent<ItemPickUp>();
        pickUp.Enabled = false;
        body.EulerAngles = new(0, Random.Shared.Next(360), 0);
        Vector3 start = drop.npcPos + new Vector3(0, 0.5f, 0), middle = (start + drop.dropItemEndPos) / 2;
        body.Position = start;
        // The path runs from just above the source over a raised middle point to the landing
        // place.
        body.TweenPath([start, middle with { Y = start.Y + FlightHeight }, drop.dropItemEndPos], FlightSeconds, isSmooth: true)
            .WithEase(Ease.SineOut).OnEnd(() =>
            {
                // DestroyAll can't remove a body in flight, because only Land adds it to
                // s_onGround, so the body is returned here.
                if (scene != s_scene)
                {
                    CacheObjects.DestoryPoolObject(body);
                    return;
                }
                pickUp.Land(drop);
                // Equipment lights up on landing. The quality completes the effect's name with two
                // digits, so 3 becomes "03".
                if (drop.iInfo.IsEquip)
                    EffectControl.PlayPosEffect(
                        GameConfigManager.GetStrVal("ItemLight") + drop.ColorLevel.ToString("00", CultureInfo.InvariantCulture),
                        body.Position, destroyTime: 2);
            });
    }
}
