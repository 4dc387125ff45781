/*
 * Holds the player's battle array, helper slots and bonds in three records, and derives attributes
 * from them. UpdateRecords creates or repairs the rows on entering and on a change of level,
 * before the handlers for client requests rely on them. Other features come in through AddPartner
 * when a partner joins and UpdateBonds when one gains a star. Who fights or helps is stored as
 * "Work" on the partner's item, not in the array, so StartHelp and EndHelp must change slot and
 * item together. GrantedAttributes reads the result whenever attributes are computed.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Partners;

/// <summary>The battle array, whose partners replace each other in fights, the slots for helpers, and the bonds between partners.</summary>
internal sealed class Roster : IFeature
{
    /// <summary>
    /// Columns for the helper slots; UpdateRecords must add its values in this order. SlotColumn
    /// holds the number that clients send, which isn't the row's index.
    /// </summary>
    private const int SlotColumn = 0, HolderColumn = 1, IsOpenColumn = 2, OpensAtColumn = 3;
    /// <summary>
    /// Columns for the bonds, after the bond's id in column 0. A fifth value, the number of
    /// partners the bond needs, is written as text when the row is added.
    /// </summary>
    private const int LevelColumn = 1, StateColumn = 2, MembersColumn = 3;
    /// <summary>
    /// States of a bond, which begins at 0. UpdateBonds moves it to CanForm, and only the player's
    /// request in FormBond moves it to Formed.
    /// </summary>
    private const int CanForm = 1, Formed = 2;

    /// <summary>The player levels that open the slots for helpers.</summary>
    private static readonly int[] s_helperSlotLevels = [6, 12, 20];

    public void Register(FeatureTable features)
    {
        features.OnNewRole(player => player.Set(ObjPropDefine.AutoWork, 0));
        features.OnEntering(UpdateRecords);
        // Needed because helper slots open by level while the player is in the game.
        features.OnChanged(ObjPropDefine.PropLevel, UpdateRecords);
        On(CSPartnerMsg.PET_ARRAY_ON, (player, request) => AddToArray(player, request.Text()));
        On(CSPartnerMsg.PET_ARRAY_OFF, (player, request) => RemoveFromArray(player, request.Text()));
        On(CSPartnerMsg.PET_ARRAY_EXCHANGE, Exchange);
        On(CSPartnerMsg.PET_AUTO_WORK_SELECT, (player, request) => player.Set(ObjPropDefine.AutoWork, request.Int() == 0 ? 0 : 1));
        On(CSPartnerMsg.PET_HELP_ON, StartHelp);
        On(CSPartnerMsg.PET_HELP_OFF, (player, request) => EndHelp(player, request.Int()));
        On(CSPartnerMsg.PET_ACTIVATE_BOND, FormBond);
        features.AddAttributes(GrantedAttributes);

        // Fixes the header that these partner messages share, so that each line above names just
        // its message and handler.
        void On(CSPartnerMsg message, Action<Player, Request> handler) => features.On(CustomHeader.CLIENT_CUSTOMMSG_PET, message, handler);
    }

    /// <summary>Adds a new partner to the battle array if there is room, and updates the bonds.</summary>
    public static void AddPartner(Player player, string id)
    {
        // May leave the array as it is when there is no room, while the bonds are updated either
        // way.
        AddToArray(player, id);
        UpdateBonds(player);
    }

    /// <summary>Updates which bonds can be formed, and the levels of the bonds that the player has formed.</summary>
    public static void UpdateBonds(Player player)
    {
        Record bonds = player.Record(PartnerBondRecordID);
        PartnerBondLevelData levels = player.World.Tables.Get<PartnerBondLevelData>();
        foreach (PartnerBondTpl bond in player.World.Tables.Get<PartnerBondData>().GetAll())
        {
            // Counts partners who have joined, whether or not they are in the array.
            Partner[] members = [.. Partner.All(player).Where(partner => bond.bondPetArray.Contains(partner.Id))];
            if (bonds.Find(0, bond.bondID) is not (>= 0 and int row))
                continue;
            // Written only if it differs, so an unchanged bond causes no write; the level below is
            // handled the same way.
            if (bonds.Get<int>(row, MembersColumn) != members.Length)
                bonds.Set(row, MembersColumn, members.Length);
            // An incomplete bond goes no further: with 1 of 2 partners it stores the 1 and keeps
            // its state.
            if (members.Length < bond.bondPetArray.Length)
                continue;
            if (bonds.Get<int>(row, StateColumn) < CanForm)
                bonds.Set(row, StateColumn, CanForm);
            int level = bonds.Get<int>(row, LevelColumn);
            // A bond that can be formed but isn't stays at level 0 until FormBond sets it to 1.
            if (bonds.Get<int>(row, StateColumn) != Formed)
                continue;
            // Tests the next level, not the current one, so the loop ends at the last level whose
            // condition all members meet, or where the table ends. A bond at level 2 whose members
            // miss the condition for 3 stays at 2.
            while (levels.GetBondLevelDataByBondIDAndLevel(bond.bondID, level + 1) is { } next
                && members.All(member => Meets(member, next.Condition)))
                level++;
            if (level != bonds.Get<int>(row, LevelColumn))
                bonds.Set(row, LevelColumn, level);
        }
        Fights.Attributes.Recalculate(player);
    }

    /// <summary>The first other partner of the battle array who can fight, or null.</summary>
    public static Partner? NextFighter(Player player, string excluded) => player.Record(PartnerArrayRecord).Rows
        .Select(row => (string)row[0])
        .Where(id => id != excluded)
        .Select(id => Partner.Find(player, id)).FirstOrDefault(partner => partner is { Work: PartnerWorkState.NotInFight, IsRested: true });

    /// <summary>
    /// The condition has the form "property,minimum". With "Level,10", a partner of level 10 passes
    /// and one of level 9 doesn't; text without exactly one comma sets no condition.
    /// </summary>
    private static bool Meets(Partner partner, string condition) => condition.Split(',') is not [var property, var value]
        || partner.Item.Get(property, 0) >= TemplateUtilTools.IntParse(value);

    private static void UpdateRecords(Player player)
    {
        Record slots = player.Record(PartnerHelpRecord);
        // The rows are built anew if their number or the first level differs from
        // s_helperSlotLevels. The number is tested first, which keeps an empty record from being
        // read.
        if (slots.Count != s_helperSlotLevels.Length || slots.Get<int>(0, OpensAtColumn) != s_helperSlotLevels[0])
        {
            slots.Clear();
            // The index starts at 0 and the slot numbers at 1, so the level 6 belongs to slot 1
            // and 20 to slot 3.
            foreach ((int index, int opensAt) in s_helperSlotLevels.Index())
                slots.Add(index + 1, "", 0, opensAt);
        }
        for (int row = 0; row < slots.Count; row++)
        {
            // Only closed slots are tested, and an open one isn't closed again by this loop.
            if (slots.Get<int>(row, IsOpenColumn) == 0 && player.Level >= slots.Get<int>(row, OpensAtColumn))
                slots.Set(row, IsOpenColumn, 1);
        }

        Record bonds = player.Record(PartnerBondRecordID);
        // Adds only bonds that have no row yet, so formed bonds keep their state and level.
        foreach (PartnerBondTpl bond in player.World.Tables.Get<PartnerBondData>().GetAll().Where(bond => bonds.Find(0, bond.bondID) < 0))
            bonds.Add(bond.bondID, 0, 0, 0, $"{bond.bondPetArray.Length}");

        // Partners that the tables no longer contain leave the battle array.
        Record array = player.Record(PartnerArrayRecord);
        // Going from the end keeps the indexes of the remaining rows valid after each removal.
        for (int row = array.Count - 1; row >= 0; row--)
        {
            if (Partner.Find(player, array.Get<string>(row, 0)) is null)
                array.RemoveAt(row);
        }
        // The current fighter should hold a slot of the array. This waits until outdated partners
        // are gone, as they might have filled it.
        if (Partner.Fighting(player) is { } fighter)
            AddFighterToArray(player, fighter.Id);
    }

    /// <summary>
    /// Leaves the array unchanged for an unknown partner, a helper, one already listed, or when the
    /// maximum is reached. With a maximum of 3, a third id is added and a fourth isn't.
    /// </summary>
    private static void AddToArray(Player player, string id)
    {
        Record array = player.Record(PartnerArrayRecord);
        if (Partner.Find(player, id) is { Work: not PartnerWorkState.Helping } && array.Find(0, id) < 0
            && array.Count < player.World.Constant("PartnerArrayMaxCount"))
            array.Add(id);
    }

    /// <summary>
    /// Adds a fighting partner to the battle array: in a free slot, or in that of the current fighter, or else in the last one.
    /// </summary>
    public static void AddFighterToArray(Player player, string id)
    {
        AddToArray(player, id);
        Record array = player.Record(PartnerArrayRecord);
        // Covers both an id just added and one that was there before; replacing is only for a
        // newcomer who found no room.
        if (array.Find(0, id) >= 0)
            return;
        // Must run while the previous fighter still has the work InFight, since his slot is the
        // one to reuse. If no fighter is found in the array, -1 leads to the last slot.
        int replaced = Partner.Fighting(player) is { } fighter ? array.Find(0, fighter.Id) : -1;
        array.Set(replaced >= 0 ? replaced : array.Count - 1, 0, id);
    }

    private static void RemoveFromArray(Player player, string id)
    {
        if (player.Record(PartnerArrayRecord).Find(0, id) is not (>= 0 and int row))
            return;
        // The partner goes home before his row is removed, so a fighter doesn't go on fighting
        // without a slot.
        Companions.SendHome(player, id);
        player.Record(PartnerArrayRecord).RemoveAt(row);
    }

    private static void Exchange(Player player, Request request)
    {
        (string leaving, string joining) = (request.Text(), request.Text());
        Record array = player.Record(PartnerArrayRecord);
        // Refuses a partner who is in the array already, which would list him twice, and one whose
        // work is anything but NotInFight.
        if (array.Find(0, leaving) < 0 || array.Find(0, joining) >= 0
            || Partner.Find(player, joining) is not { Work: PartnerWorkState.NotInFight })
            return;
        Companions.SendHome(player, leaving);
        // The row is looked up again after the partner has gone home, and overwritten rather than
        // removed, so the joining partner inherits the position that NextFighter goes by.
        array.Set(array.Find(0, leaving), 0, joining);
    }

    private static void StartHelp(Player player, Request request)
    {
        (int slot, string id) = (request.Int(), request.Text());
        Record slots = player.Record(PartnerHelpRecord);
        // A slot takes one helper, and the partner must first leave the array to become one. The
        // cheaper tests on the slot come before the search for the partner.
        if (slots.Find(SlotColumn, slot) is not (>= 0 and int row) || slots.Get<int>(row, IsOpenColumn) == 0
            || slots.Get<string>(row, HolderColumn).Length > 0
            || Partner.Find(player, id) is not { Work: not PartnerWorkState.Helping } partner
            || player.Record(PartnerArrayRecord).Find(0, id) >= 0)
            return;
        Companions.SendHome(player, id);
        // The slot's holder and the partner's work are two halves of one fact: EndHelp finds the
        // partner by the holder, and the attributes go by the work.
        slots.Set(row, HolderColumn, id);
        partner.Item.Set("Work", (int)PartnerWorkState.Helping);
        Fights.Attributes.Recalculate(player);
    }

    private static void EndHelp(Player player, int slot)
    {
        Record slots = player.Record(PartnerHelpRecord);
        // Stops if the slot is unknown or its holder isn't a partner of the player, and then
        // changes neither slot nor item.
        if (slots.Find(SlotColumn, slot) is not (>= 0 and int row)
            || Partner.Find(player, slots.Get<string>(row, HolderColumn)) is not { } partner)
            return;
        slots.Set(row, HolderColumn, "");
        partner.Item.Set("Work", (int)PartnerWorkState.NotInFight);
        // The partner no longer helps, so his pack for helping has to drop out of the attributes.
        Fights.Attributes.Recalculate(player);
    }

    private static void FormBond(Player player, Request request)
    {
        Record bonds = player.Record(PartnerBondRecordID);
        // Refuses a bond whose partners aren't complete and one that is formed already, which
        // would otherwise fall back to level 1.
        if (bonds.Find(0, request.Text()) is not (>= 0 and int row) || bonds.Get<int>(row, StateColumn) != CanForm)
            return;
        bonds.Set(row, LevelColumn, 1);
        bonds.Set(row, StateColumn, Formed);
        // Raises the new bond from level 1 as far as its members allow, and recalculates the
        // attributes, so no separate call is needed here.
        UpdateBonds(player);
    }

    private static IEnumerable<PropPackNew> GrantedAttributes(Player player)
    {
        PartnerPackages packages = Partner.Packages(player);
        // The work decides which pack a partner adds, and both packs depend on his growth, that is
        // his id, level, step and star.
        foreach (Partner partner in Partner.All(player))
        {
            if (partner.Work == PartnerWorkState.InFight)
                yield return packages.Fight(partner.Growth);
            if (partner.Work == PartnerWorkState.Helping)
                yield return packages.Help(partner.Growth);
        }
        foreach (object[] bond in player.Record(PartnerBondRecordID).Rows.Where(row => (int)row[StateColumn] == Formed))
        {
            // The bond's level leads to a package id, and that to the pack. If either lookup finds
            // nothing, the bond adds nothing and the loop goes on.
            if (player.World.Tables.Get<PartnerBondLevelData>()
                .GetBondLevelDataByBondIDAndLevel((string)bond[0], (int)bond[LevelColumn]) is { } level
                && player.World.Tables.Get<PartnerAddPackageData>().Find(level.packageID) is { } pack)
                yield return pack;
        }
    }
}
