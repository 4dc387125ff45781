/*
 * Keeps a player's mount, skins and riding state, and answers the client's requests about them.
 * Entering or a change of unlocked functions leads to GiveHorse and GiveSkins, which add only what
 * is missing and can be repeated. Skins are rows of a player record in which one row is marked as
 * in use, and Mount takes its look and speed from that row. Riding itself is held in
 * PropActivatedRide, the id of the ridden skin or "" on foot, and it must change together with the
 * movement speed. MountTraining calls back into this class after a mount has gained a star or
 * step.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Equipment;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features;

/// <summary>
/// The mounts of players. A player gets a horse when the function is unlocked. It is faster than the role, and its look depends on its
/// skin. Its training is in <see cref="MountTraining"/>.
/// </summary>
public sealed class Mounts : IFeature
{
    private const int Capacity = 20;

    /// <summary>
    /// Kind of speed request that HandleSpeedUp accepts; others are ignored.
    /// </summary>
    private const int AutoWalkMessage = 1;
    private const float AutoWalkSpeed = Player.SpeedOnFoot * 1.4f;

    /// <summary>The player's skins: their ids, which one is in use, and whether the player has looked at them.</summary>
    private const string Skins = "ride_skin_rec";
    /// <summary>
    /// The numbers must match the order of the values that AddSkin passes to Record.Add.
    /// </summary>
    private const int IdColumn = 0, StateColumn = 1, SeenColumn = 2;
    /// <summary>
    /// Fills the place after the message number in answers, so that the values behind it keep their
    /// position.
    /// </summary>
    private const int UnusedAnswerValue = 0;

    public void Register(FeatureTable features)
    {
        features.OnEntering(GiveMountAndSkins);
        features.OnChanged(ObjPropDefine.PropFunctionState, GiveMountAndSkins);
        // A player may arrive from a scene that allowed riding, so the check is repeated once the
        // new scene is loaded.
        features.OnSceneLoaded(static player =>
        {
            if (!MayRide(player))
                Dismount(player);
        });
        // The packs of all owned skins count, not only those of the skin in use.
        features.AddAttributes(player => Owned(player).SelectMany(skin => PacksOf(player, skin)));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_RIDE, C2S_Mount_Sub_Msg.CS_MOUNT_SKIN_MSG_REQ, (player, _) => SendSkins(player));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_RIDE, C2S_Mount_Sub_Msg.CS_MOUNT_CHANGE_SKIN, ChangeSkin);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_RIDE, C2S_Mount_Sub_Msg.CS_RIDE_SKIN_UNLOCK, UnlockSkin);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_RIDE, C2S_Mount_Sub_Msg.CS_RIDE_CLEAR_SKIN_FLAG, MarkSkinAsSeen);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_RIDE, C2S_Mount_Sub_Msg.CS_MOUNT_MANUAL_UP_DOWN, Ride);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_SPEED_UP, HandleSpeedUp);
        // The property also changes when a player comes back to life, so the new value has to be
        // checked.
        features.OnChanged(ObjPropDefine.PropDead, static player =>
        {
            if (player.IsDead)
                Dismount(player);
        });
    }

    /// <summary>The mount that the player uses.</summary>
    public static Item? Of(Player player) =>
        Stable(player).Items.FirstOrDefault(static mount => mount.Get(ObjPropDefine.PropRideActived, 0) == 1);

    /// <summary>The id of the skin that the player's mount wears; "" for none.</summary>
    public static string SkinOf(Player player) =>
        player.Record(Skins) is var skins && FindUsedRow(skins) is >= 0 and var row ? skins.Get<string>(row, IdColumn) : "";

    public static void Answer(Player player, S2C_Mount_Sub_Msg message, bool hasSucceeded) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_RIDE, message, UnusedAnswerValue,
            hasSucceeded ? MountOptResult.MountOpt_Success : MountOptResult.MountOpt_Failed);

    /// <summary>Gives the free skins for the steps that the mount has reached: one for each step, in the order of the table.</summary>
    public static void GiveSkins(Player player)
    {
        if (Of(player) is not { } mount)
            return;
        string kind = Bag.IdOf(mount);
        // The step is used as a number of skins. At step 3 the first three free skins of this kind
        // of mount are earned; if the player has two of them, only the third is added.
        string[] earned = [.. AllSkins(player).Where(skin => skin.mountID == kind && skin.source == 0)
            .Take(mount.Get(ObjPropDefine.PropRideStep, 1))
            .Select(static skin => skin.id)];
        // Held in an array because the result is needed again after the skins are added. A lazy
        // query would then find nothing missing, and the update below would be skipped.
        string[] missing = [.. earned.Where(skin => player.Record(Skins).Find(IdColumn, skin) < 0)];
        foreach (string skin in missing)
            AddSkin(player, skin, isKnown: false);
        if (missing.Length > 0)
            UpdateSkins(player);
    }

    /// <summary>Gives the first horse to a player who has none.</summary>
    public static void GiveHorse(Player player)
    {
        // Any active mount ends the method, which makes repeated calls harmless to its training.
        // The horse is the first entry of the mount table.
        if (Of(player) is not null || player.World.Tables.Get<MountClientData>().GetAll().FirstOrDefault() is not { } mount)
            return;
        // PropRideActived must be 1, or Of wouldn't find the horse and GiveSkins below would do
        // nothing.
        Stable(player).Put(1,
            (ObjPropDefine.PropConfig, mount.id), (ObjPropDefine.PropScript, mount.script), (ObjPropDefine.PropRideActived, 1),
            (ObjPropDefine.PropRideLevel, mount.defaultLevel), (ObjPropDefine.PropRideStep, mount.defaultStep),
            (ObjPropDefine.PropRideStar, 0),
            (ObjPropDefine.PropUpgradeFeeding, MountTraining.FeedingForStar(player, mount.defaultStep)));
        player.Set(ObjPropDefine.PropCurFeeding, 0);
        GiveSkins(player);
    }

    private static Container Stable(Player player) => player.Container(DataViewRecordNameDefine.MOUNT, Capacity);

    private static void GiveMountAndSkins(Player player)
    {
        if (Functions.IsUnlocked(player, "Mount"))
            GiveHorse(player);
        // Stands outside the condition so that players who already have a mount also get free
        // skins they are still missing. Without a mount it returns at once.
        GiveSkins(player);
    }

    private static MountSkinClientTpl[] AllSkins(Player player) => player.World.Tables.Get<MountSkinClientData>().GetAll();

    private static IEnumerable<MountSkinClientTpl> Owned(Player player) =>
        AllSkins(player).Where(skin => player.Record(Skins).Find(IdColumn, skin.id) >= 0);

    /// <summary>
    /// Negative if no skin is in use.
    /// </summary>
    private static int FindUsedRow(Record skins) => skins.Find(StateColumn, (int)MountSkinState.Using);

    /// <summary>
    /// The attributes that a skin gives its owner, even if the mount doesn't use it. Its extra speed only counts while riding with it.
    /// </summary>
    private static IEnumerable<PropPackNew> PacksOf(Player player, MountSkinClientTpl skin) =>
        ((int[])[skin.addPackge, skin.actAddPackge]).Select(player.World.Tables.Get<MountAttributePackData>().Find).OfType<PropPackNew>();

    /// <summary>Adds a skin. The first one is used at once.</summary>
    /// <param name="isKnown">Whether the player has looked at it before.</param>
    private static void AddSkin(Player player, string skin, bool isKnown)
    {
        // Read before the row is added, since the count is never 0 afterwards. The first skin also
        // counts as seen, because it is put to use without the player choosing it.
        bool isFirst = player.Record(Skins).Count == 0;
        player.Record(Skins).Add(skin, isFirst ? (int)MountSkinState.Using : (int)MountSkinState.NoUsing, isFirst || isKnown ? 1 : 0);
    }

    /// <summary>
    /// Needed after a skin is added or changed: owned skins feed the attributes, and the client
    /// gets the whole list anew.
    /// </summary>
    private static void UpdateSkins(Player player)
    {
        Attributes.Recalculate(player);
        SendSkins(player);
    }

    private static void SendSkins(Player player)
    {
        Record skins = player.Record(Skins);
        // The rows are flattened into one list of id, state and seen flag, with the number of
        // skins in front. Two skins give a message of 3 + 6 = 9 values.
        IEnumerable<object> rows = Enumerable.Range(0, skins.Count)
            .SelectMany(row => (object[])[skins.Get<string>(row, IdColumn), skins.Get<int>(row, StateColumn),
                skins.Get<int>(row, SeenColumn)]);
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_RIDE,
            [S2C_Mount_Sub_Msg.SC_MOUNT_SKIN_MSG_RES, UnusedAnswerValue, skins.Count, .. rows]);
    }

    private static void ChangeSkin(Player player, Request request)
    {
        Record skins = player.Record(Skins);
        int chosen = skins.Find(IdColumn, request.Text());
        if (chosen >= 0)
        {
            // Every row is written, so that the old skin loses its mark and only the chosen one is
            // in use. FindUsedRow returns a single row and relies on this.
            for (int row = 0; row < skins.Count; row++)
                skins.Set(row, StateColumn, (int)(row == chosen ? MountSkinState.Using : MountSkinState.NoUsing));
            skins.Set(chosen, SeenColumn, 1);
            UpdateSkins(player);
        }
        // An unowned skin changes nothing and is answered as failed. On success the client gets
        // the new list before this answer.
        Answer(player, S2C_Mount_Sub_Msg.SC_MOUNT_CHANGE_SKIN, chosen >= 0);
    }

    private static void UnlockSkin(Player player, Request request)
    {
        string id = request.Text();
        Record skins = player.Record(Skins);
        // A skin can be bought if it isn't owned yet, has a price with items, and the skin it
        // builds on, if there is one, is owned. Refusals here and at the payment send no answer
        // from this method.
        if (skins.Find(IdColumn, id) >= 0
            || player.World.Tables.Get<MountSkinUnlockData>().GetUnlockSkin(id) is not { unlockItems.Length: > 0 } price
            || (price.preSkinId.Length > 0 && skins.Find(IdColumn, price.preSkinId) < 0))
            return;
        // The fee is one text that holds both the currency's number and the amount.
        var (currency, amount) = TemplateUtilTools.ParseKeyNumber(price.unlockFee);
        if (Price.Pay(player, (Currency)TemplateUtilTools.IntParse(currency), amount, price.unlockItems) != Payment.Done)
            return;
        // The player has just picked this skin, so it is added as seen. It is put to use only if
        // it is the first one.
        AddSkin(player, id, isKnown: true);
        UpdateSkins(player);
        Answer(player, S2C_Mount_Sub_Msg.SC_RIDE_SKIN_UNLOCK, hasSucceeded: true);
    }

    private static void MarkSkinAsSeen(Player player, Request request)
    {
        // Ids of skins that the player doesn't own are ignored.
        if (player.Record(Skins).Find(IdColumn, request.Text()) is >= 0 and var row)
            player.Record(Skins).Set(row, SeenColumn, 1);
    }

    private static void Ride(Player player, Request request)
    {
        // 0 asks to ride and any other value to get off. Getting off has no conditions; riding is
        // refused during a jail term or while the player's escort cart carries them.
        if (request.Int() != 0)
            Dismount(player);
        else if (!Prison.JailTerms.Refuses(player) && Escorts.Trip.Of(player)?.Cart.Carries(player) != true)
            Mount(player);
    }

    /// <summary>Lets the player ride. A player who rides already changes to the current skin.</summary>
    private static void Mount(Player player)
    {
        if (player.IsDead || player.Get(ObjPropDefine.PropFightState, 0) == 1 || !MayRide(player)
            || player.World.Tables.Get<MountSkinClientData>().Find(SkinOf(player)) is not { } skin)
            return;
        // The speed is always worked out from the speed on foot, so riding again or with another
        // skin doesn't add up. A skin with speedAdd 30 gives 1.3 times the speed on foot, plus the
        // extra speed of its packs. Dividing by 100f keeps the fraction.
        float speedBonus = PacksOf(player, skin).Sum(static pack => pack.RunSpeedAdd);
        player.Set(ObjPropDefine.PropMoveSpeed, (Player.SpeedOnFoot * (1 + (skin.speedAdd / 100f))) + speedBonus);
        player.Set(ObjPropDefine.PropActivatedRide, skin.id);
    }

    /// <summary>Whether players may ride in the scene.</summary>
    private static bool MayRide(Player player) =>
        player.Scene is { } scene && player.World.Tables.Get<MountShowTimeData>().canMountScenes.Contains(scene.Number);

    /// <summary>On automatic walks in the first scenes, players without a mount run faster.</summary>
    private static void HandleSpeedUp(Player player, Request request)
    {
        if (request.Int() != AutoWalkMessage)
            return;
        // The second number is 1 to start the faster walk. Dead players, players with a mount and
        // scenes outside the list count as a request to stop.
        bool isAutoWalking = request.Int() == 1 && !player.IsDead && Of(player) is null
            && TemplateUtilTools.Numbers(player.World.Tables.Get<GameConfigData>().Find("NewComerScene")?.Value ?? "").Contains(
                player.Scene!.Number);
        // The speed only switches between these two values: starting requires exactly the speed on
        // foot, stopping exactly the automatic speed. A repeated request does nothing, and any
        // other speed, such as that of a ride, is left alone.
        if (player.Speed == (isAutoWalking ? Player.SpeedOnFoot : AutoWalkSpeed))
            player.ChangeSpeed(isAutoWalking ? AutoWalkSpeed : Player.SpeedOnFoot);
    }

    public static void Dismount(Player player)
    {
        // Callers needn't know whether the player rides. Without this check, a death or a scene
        // change would also reset the speed of a player on foot.
        if (player.Get(ObjPropDefine.PropActivatedRide, "").Length == 0)
            return;
        player.Set(ObjPropDefine.PropMoveSpeed, Player.SpeedOnFoot);
        player.Set(ObjPropDefine.PropActivatedRide, "");
    }
}
