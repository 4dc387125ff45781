/*
 * Answers three requests about somebody given by name: his properties and worn pieces, his mount,
 * and his partners. Players are looked up in the world and described from their real equipment;
 * for a traveller, the mount comes from the rules and the pieces are worked out from his job and
 * level. Every answer is one flat list of values, in which a table is written as its number of
 * rows, its number of columns and then its cells. The counts must match the cells, or what follows
 * is read wrongly.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Equipment;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Social;

/// <summary>Tells players of one another, and of those who only travel about: who somebody is, what he wears, and what he rides.</summary>
internal sealed class Portraits : IFeature
{
    /// <summary>
    /// The number of values that Describe gives for a slot and PiecesOf for a traveller's piece.
    /// All three must change together.
    /// </summary>
    private const int ColumnsOfPiece = 8;

    /// <summary>
    /// Properties outside this list aren't copied from the body. Name, guild, job and sex are added
    /// separately in Tell.
    /// </summary>
    private static readonly string[] Shown =
    [
        ObjPropDefine.PropResource, ObjPropDefine.PropLevel, ObjPropDefine.PropNation, ObjPropDefine.PropBattleAbility, ObjPropDefine.PropWeapon, ObjPropDefine.PropCloth,
        ObjPropDefine.PropSoulWeapon, ObjPropDefine.PropSoulCloth, ObjPropDefine.PropHP, ObjPropDefine.PropMaxHP, ObjPropDefine.PropStr, ObjPropDefine.PropDex, ObjPropDefine.PropSta,
        ObjPropDefine.PropMinAttack, ObjPropDefine.PropMaxAttack, ObjPropDefine.PropDefend, ObjPropDefine.PropHit, ObjPropDefine.PropMiss, ObjPropDefine.PropCrit, ObjPropDefine.PropToug,
        ObjPropDefine.PropVipLevel, ObjPropDefine.MarkerSkinID, ObjPropDefine.StrenSuitPkg,
    ];

    public void Register(FeatureTable features)
    {
        features.On(CustomHeader.CLIENT_CUSTOMMSG_SNS_DATA, SNS_DATA_Em.SNS_DATA_REQUEST_FORM_RANK_LIST_PLAYER, (player, request) => Describe(player, request.Text()));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_SNS_DATA, SNS_DATA_Em.SNS_DATA_REQUEST_FORM_RANK_LIST_RIDE, (player, request) => TellMount(player, request.Text()));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_SNS_DATA, SNS_DATA_Em.SNS_DATA_REQUEST_FORM_RANK_LIST_PET, (player, request) => TellPartners(player, request.Text()));
    }

    private static void Describe(Player player, string name)
    {
        // Players come first. A traveller is described only while his body is in the asker's
        // scene, since the properties are read from it; otherwise no answer is sent. PiecesOf
        // picks his piece with the highest level limit for each equipment type: at level 37 it
        // gets quality 4 and strengthening 9, both by whole division.
        if (player.World.Players.FirstOrDefault(other => other.Name == name) is { } other)
            Tell(player, other, other.Name, other.Job, other.Sex, [.. EquipSlot.All(other).Select(Describe)]);
        else if (TravellerOf(player, name) is { } traveller && player.Scene!.Bodies.FirstOrDefault(body => body.Get(ObjPropDefine.PropName, "") == name) is { } body)
            Tell(player, body, name, traveller.Job, traveller.Sex, PiecesOf(player, traveller));
    }

    /// <summary>In one page: a table of properties, and one of the worn pieces.</summary>
    private static void Tell(Player player, Body body, string name, int job, int sex, object[][] pieces)
    {
        // Names and values alternate, so each entry must add exactly two. The four fixed pairs and
        // three shown properties make 14 values, sent as 7 rows of 2.
        object[] properties =
        [
            ObjPropDefine.PropName, new WideStr(name), "GuildName", new WideStr(body.Get(ObjPropDefine.PropGuildName, "")), "Job", job, "Sex", sex,
            .. body.Properties.Where(property => Shown.Contains(property.Key)).SelectMany(static property => (object[])[property.Key, property.Value]),
        ];
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_SNS_DATA,
            [SNS_DATA_Em.SNS_DATA_REQUEST_FORM_RANK_LIST_PLAYER, 1, 0, 0, 0, 0, properties.Length / 2, 2, .. properties, 0, pieces.Length, ColumnsOfPiece, .. pieces.SelectMany(static piece => piece)]);
    }

    /// <summary>
    /// One row for a worn piece, in the same column order as in PiecesOf. The gems share a single
    /// column, joined by commas.
    /// </summary>
    private static object[] Describe(EquipSlot slot) =>
    [
        Bag.IdOf(slot.Piece), slot.Quality, slot.Piece.Get("AddPackageModify", ""), slot.Piece.Get("SpecialPackage", ""), slot.Piece.Get("EquipStarLevel", 0), slot.Level,
        string.Join(',', Enumerable.Range(1, EquipSlot.Gems).Select(slot.Gem)), slot.Soul,
    ];

    /// <summary>Travellers wear what suits their job and level.</summary>
    private static object[][] PiecesOf(Player player, Traveller traveller) =>
    [
        .. player.World.Tables.Get<EquipClientData>().GetAll()
            .Where(piece => piece.iLimitLevel <= traveller.Level && $"{piece.iClasslimit}".Contains($"{traveller.Job}", StringComparison.Ordinal))
            .GroupBy(static piece => piece.strEquipType)
            .Select(slot => (object[])[slot.MaxBy(static piece => piece.iLimitLevel)!.strID, 1 + (traveller.Level / 10), "", "", 0, traveller.Level / 4, ",,,", ""]),
    ];

    private static void TellMount(Player player, string name)
    {
        // Taken from the traveller's rules, so he needn't be near. A player of the same name
        // overrides it below.
        string skin = TravellerOf(player, name)?.Mount ?? "";
        if (player.World.Players.FirstOrDefault(other => other.Name == name) is { } other)
            skin = Mounts.SkinOf(other);
        // Without a skin, or without anybody of that name, the answer is an empty table of 0 rows.
        // Otherwise it is one row of the four cells after the 1 and the 4.
        object[] mount = skin.Length == 0 ? [0, 0] : [1, 4, 0, skin, 1, 0];
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_SNS_DATA, [SNS_DATA_Em.SNS_DATA_REQUEST_FORM_RANK_LIST_RIDE, 1, 0, 0, 0, 0, .. mount]);
    }

    private static void TellPartners(Player player, string name)
    {
        // Partners are known for players only, so a traveller's name gets no answer, unlike in
        // TellMount.
        if (player.World.Players.FirstOrDefault(other => other.Name == name) is not { } other)
            return;
        // Eight values for each partner, matching the 8 sent as the column count below.
        object[][] partners =
        [
            .. other.Container(DataViewRecordNameDefine.VIEWPORT_PARTNER).Items.Select(static partner => (object[])
                [partner.Get(ObjPropDefine.PropConfig, ""), partner.Get("Level", 1), partner.Get("StarLevel", 1), partner.Get("StepLevel", 0), partner.Get("Work", 0), partner.Get("PetScore", 0), "", ""]),
        ];
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_SNS_DATA,
            [SNS_DATA_Em.SNS_DATA_REQUEST_FORM_RANK_LIST_PET, 1, 0, 0, 0, 0, partners.Length, 8, .. partners.SelectMany(static partner => partner)]);
    }

    /// <summary>
    /// Searches the rules, not the world, so a match doesn't prove that the traveller is present.
    /// Describe therefore looks for his body as well.
    /// </summary>
    private static Traveller? TravellerOf(Player player, string name) => player.World.Rules.Get<Travellers>().GetAll().FirstOrDefault(traveller => traveller.Name == name);
}
