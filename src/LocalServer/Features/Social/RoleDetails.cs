/*
 * Answers three requests about another role, named by the text of the request: its properties and
 * equipment, its mount, or its partners. Register ties each request to one method, which looks the
 * role up with Find, lays the result out as one flat array and sends it in a single callback. Each
 * answer starts with the number of its request and 1, 0, 0, 0, 0. The row and column counts of a
 * table come before its cells, so they must match the cells that follow.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Equipment;
using Orrin.LocalServer.Features.Partners;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Social;

/// <summary>Sends players the properties, equipment, mount and partners of another role.</summary>
internal sealed class RoleDetails : IFeature
{
    /// <summary>
    /// Must equal the number of values that Describe returns for a slot, because it is sent as the
    /// column count of the flattened equipment cells.
    /// </summary>
    private const int EquipmentColumns = 8;

    /// <summary>
    /// Works only as a filter: the rows go out in the order of role.Properties, and a property
    /// missing here is not sent.
    /// </summary>
    private static readonly string[] s_shownProperties =
    [
        ObjPropDefine.PropResource, ObjPropDefine.PropLevel, ObjPropDefine.PropNation, ObjPropDefine.PropBattleAbility,
        ObjPropDefine.PropWeapon, ObjPropDefine.PropCloth, ObjPropDefine.PropSoulWeapon, ObjPropDefine.PropSoulCloth, ObjPropDefine.PropHP,
        ObjPropDefine.PropMaxHP, ObjPropDefine.PropStr, ObjPropDefine.PropDex, ObjPropDefine.PropSta, ObjPropDefine.PropMinAttack,
        ObjPropDefine.PropMaxAttack, ObjPropDefine.PropDefend, ObjPropDefine.PropHit, ObjPropDefine.PropMiss, ObjPropDefine.PropCrit,
        ObjPropDefine.PropToug, ObjPropDefine.PropVipLevel, ObjPropDefine.MarkerSkinID, ObjPropDefine.StrenSuitPkg,
        ObjPropDefine.PropMaxGaintVal, ObjPropDefine.PropGaintDecHurtRate, ObjPropDefine.SuckBlood, ObjPropDefine.VersoInjure,
        ObjPropDefine.IncreaseInjure, ObjPropDefine.ReduceInjure, ObjPropDefine.IncreaseBlood, ObjPropDefine.ReduceCold,
        ObjPropDefine.CritBaseHarm, ObjPropDefine.IncreaseSkillLevel,
    ];

    public void Register(FeatureTable features)
    {
        features.On(CustomHeader.CLIENT_CUSTOMMSG_SNS_DATA, SNS_DATA_Em.SNS_DATA_REQUEST_FORM_RANK_LIST_PLAYER,
            (player, request) => Describe(player, request.Text()));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_SNS_DATA, SNS_DATA_Em.SNS_DATA_REQUEST_FORM_RANK_LIST_RIDE,
            (player, request) => SendMount(player, request.Text()));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_SNS_DATA, SNS_DATA_Em.SNS_DATA_REQUEST_FORM_RANK_LIST_PET,
            (player, request) => SendPartners(player, request.Text()));
    }

    /// <summary>The role of that name, or one in the player's scene that exists only there, such as a soldier in a battle.</summary>
    private static Player? Find(Player player, string name) =>
        player.World.Role(name) ?? player.Scene!.OtherRoles(player).FirstOrDefault(role => role.Name == name);

    /// <summary>Sends a single page with two tables: the properties and the equipment.</summary>
    private static void Describe(Player player, string name)
    {
        // An unknown name gets no answer here, while SendMount still replies.
        if (Find(player, name) is not { } role)
            return;
        // Keys and values alternate, so half the length is the row count: the four fixed pairs and
        // 20 matching properties make 48 values, sent as 24 rows of 2.
        object[] properties =
        [
            ObjPropDefine.PropName, new WideStr(role.Name), "GuildName", new WideStr(role.Guild), "Job", role.Career, "Sex", role.Sex,
            .. role.Properties
                .Where(property => s_shownProperties.Contains(property.Key))
                .SelectMany(static property => (object[])[property.Key, property.Value]),
        ];
        object[][] pieces = [.. EquipSlot.All(role).Select(Describe)];
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_SNS_DATA,
            [SNS_DATA_Em.SNS_DATA_REQUEST_FORM_RANK_LIST_PLAYER, 1, 0, 0, 0, 0, properties.Length / 2, 2, .. properties, 0, pieces.Length,
                EquipmentColumns, .. pieces.SelectMany(static piece => piece)]);
    }

    private static object[] Describe(EquipSlot slot) =>
    [
        Bag.IdOf(slot.Piece), slot.Quality,
        slot.Piece.Get("AddPackageModify", ""), slot.Piece.Get("SpecialPackage", ""), slot.Piece.Get("EquipStarLevel", 0), slot.Level,
        string.Join(',', Enumerable.Range(1, EquipSlot.GemSockets).Select(slot.Gem)), slot.Soul,
    ];

    private static void SendMount(Player player, string name)
    {
        // A traveller's own mount comes first; SkinOf is asked only when the role has no traveller
        // or the traveller's mount is null. An unknown name counts as no mount.
        string skin = Find(player, name) is { } other ? other.Traveller?.Mount ?? Mounts.SkinOf(other) : "";
        // Without a skin the table has zero rows and columns, otherwise one row of four cells.
        object[] mount = skin.Length == 0 ? [0, 0] : [1, 4, 0, skin, 1, 0];
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_SNS_DATA, [SNS_DATA_Em.SNS_DATA_REQUEST_FORM_RANK_LIST_RIDE, 1, 0, 0, 0, 0, .. mount]);
    }

    private static void SendPartners(Player player, string name)
    {
        if (Find(player, name) is not { } other)
            return;
        // Each partner gives eight values, matching the 8 sent below. Skills at level 0 are left
        // out, so skill 11 at level 3 and skill 12 at level 0 give "11:3".
        object[][] partners =
        [
            .. Partner.All(other).Select(static partner => (object[])
            [
                partner.Id, partner.Level, partner.Star, partner.Step, (int)partner.Work, partner.Item.Get("PetScore", 0),
                string.Join(',',
                    partner.OwnSkills.Where(skill => partner.LevelOf(skill) > 0).Select(skill => $"{skill}:{partner.LevelOf(skill)}")),
                string.Join(',', partner.Gifts.Rows.Select(static gift => (string)gift[0]).Where(static gift => gift.Length > 0)),
            ]),
        ];
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_SNS_DATA,
            [SNS_DATA_Em.SNS_DATA_REQUEST_FORM_RANK_LIST_PET, 1, 0, 0, 0, 0, partners.Length, 8,
                .. partners.SelectMany(static partner => partner)]);
    }
}
