/*
 * Keeps three records of a player: the ordered ids of the battle array, the places for helpers,
 * and the bonds. Prepare brings them in line with the tables and the player's level, and the
 * request handlers then change them. Tighten works out each bond's state and level from the
 * partners who have joined. Granted turns the partners' work and the formed bonds into attributes,
 * which is why changes to either end with a new count of the attributes. Seat refuses helpers and
 * Help refuses those seated, so that a partner does one or the other.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Partners;

/// <summary>The battle array, whose partners fight by turns; places for those who help from home; and the bonds between partners.</summary>
internal sealed class Places : IFeature
{
    /// <summary>
    /// Columns of the record of places, in the order in which Prepare adds them. An empty Holder
    /// marks a free place.
    /// </summary>
    private const int Slot = 0, Holder = 1, IsOpen = 2, OpensAt = 3;
    /// <summary>
    /// Columns of the record of bonds, whose column 0 is the bond's id. The numbers overlap with
    /// those for places, so each set fits only its own record.
    /// </summary>
    private const int Level = 1, State = 2, Together = 3;
    /// <summary>
    /// Values of a bond's State; 0 means that it can't be formed yet. Tighten compares with
    /// less-than, so the order of the numbers matters.
    /// </summary>
    private const int CanForm = 1, Formed = 2;

    /// <summary>The levels at which the places for helpers open.</summary>
    private static readonly int[] s_helpLevels = [6, 12, 20];

    public void Register(FeatureTable features)
    {
        features.OnNewRole(player => player.Set(ObjPropDefine.AutoWork, 0));
        features.OnArriving(Prepare);
        // A higher level can open a place, so the same preparation runs again on each change of
        // level.
        features.OnChange(ObjPropDefine.PropLevel, Prepare);
        On(CSPartnerMsg.PET_ARRAY_ON, (player, request) => Seat(player, request.Text()));
        On(CSPartnerMsg.PET_ARRAY_OFF, (player, request) => Unseat(player, request.Text()));
        On(CSPartnerMsg.PET_ARRAY_EXCHANGE, Exchange);
        // Stores any number other than 0 as 1.
        On(CSPartnerMsg.PET_AUTO_WORK_SELECT, (player, request) => player.Set(ObjPropDefine.AutoWork, request.Int() == 0 ? 0 : 1));
        On(CSPartnerMsg.PET_HELP_ON, Help);
        On(CSPartnerMsg.PET_HELP_OFF, (player, request) => EndHelp(player, request.Int()));
        On(CSPartnerMsg.PET_ACTIVATE_BOND, Form);
        features.OnCount(Granted);

        void On(CSPartnerMsg what, Action<Player, Request> answer) => features.On(CustomHeader.CLIENT_CUSTOMMSG_PET, what, answer);
    }

    /// <summary>A new partner takes a seat if there is one, and may complete a bond.</summary>
    public static void Join(Player player, string id)
    {
        // If the array is full, the newcomer simply gets no seat. He still counts for bonds, which
        // look at all who have joined.
        Seat(player, id);
        Tighten(player);
    }

    /// <summary>Looks which bonds can be formed now, and which have become closer.</summary>
    public static void Tighten(Player player)
    {
        Record bonds = player.Record(PartnerBondRecordID);
        PartnerBondLevelData levels = player.World.Tables.Get<PartnerBondLevelData>();
        foreach (PartnerBondTpl bond in player.World.Tables.Get<PartnerBondData>().GetAll())
        {
            Partner[] members = [.. Partner.All(player).Where(partner => bond.bondPetArray.Contains(partner.Id))];
            // A bond gets its row in Prepare; until then it is passed over.
            if (bonds.Find(0, bond.bondID) is not (>= 0 and int row))
                continue;
            if (bonds.Get<int>(row, Together) != members.Length)
                bonds.Set(row, Together, members.Length);
            // With 2 of 3 members, only the number is stored. The bond's state and level stay as
            // they were.
            if (members.Length < bond.bondPetArray.Length)
                continue;
            // Lifts 0 to CanForm and leaves a formed bond alone. Forming it is up to the player.
            if (bonds.Get<int>(row, State) < CanForm)
                bonds.Set(row, State, CanForm);
            int level = bonds.Get<int>(row, Level);
            if (bonds.Get<int>(row, State) != Formed)
                continue;
            // Climbs one level at a time while the table has a next level and every member meets
            // its condition. From level 1, if 2 and 3 are met but 4 isn't, the bond ends at 3.
            // Nothing here lowers a level.
            while (levels.GetBondLevelDataByBondIDAndLevel(bond.bondID, level + 1) is { } next
                && members.All(member => Meets(member, next.Condition)))
                level++;
            if (level != bonds.Get<int>(row, Level))
                bonds.Set(row, Level, level);
        }
        // Once, after all bonds, since Granted reads the levels stored above.
        Fights.Attributes.Count(player);
    }

    /// <summary>The next in the battle array who could fight, or null.</summary>
    public static Partner? NextFighter(Player player, string after) => player.Record(PartnerArrayRecord).Rows.Select(row => (string)row[0])
        .Where(id => id != after)
        .Select(id => Partner.Find(player, id)).FirstOrDefault(partner => partner is { Work: PartnerWorkState.NotInFight, IsRested: true });

    /// <summary>
    /// A condition such as "StarLevel,3" asks for at least 3 in that property of the item, and a
    /// missing property counts as 0. A condition that doesn't split into exactly two parts is taken
    /// as met.
    /// </summary>
    private static bool Meets(Partner partner, string condition) => condition.Split(',') is not [var what, var value]
        || partner.Item.Get(what, 0) >= TemplateUtilTools.IntParse(value);

    private static void Prepare(Player player)
    {
        Record places = player.Record(PartnerHelpRecord);
        // In an empty record the count already differs, so row 0 isn't read.
        if (places.Count != s_helpLevels.Length || places.Get<int>(0, OpensAt) != s_helpLevels[0])
        {
            places.Clear();
            // Places are numbered from 1, as requests name them: the second is added as place 2,
            // without a holder, closed, opening at level 12.
            foreach ((int index, int opensAt) in s_helpLevels.Index())
                places.Add(index + 1, "", 0, opensAt);
        }
        for (int row = 0; row < places.Count; row++)
        {
            // Places only ever open here. A player of level 12 has the first two, and the third
            // waits for level 20.
            if (places.Get<int>(row, IsOpen) == 0 && player.Level >= places.Get<int>(row, OpensAt))
                places.Set(row, IsOpen, 1);
        }

        Record bonds = player.Record(PartnerBondRecordID);
        foreach (PartnerBondTpl bond in player.World.Tables.Get<PartnerBondData>().GetAll().Where(bond => bonds.Find(0, bond.bondID) < 0))
            bonds.Add(bond.bondID, 0, 0, 0, $"{bond.bondPetArray.Length}");

        // Who has left, because the tables have changed, leaves his places too.
        Record seats = player.Record(PartnerArrayRecord);
        // Runs backwards, so that removing a row doesn't shift those still to be looked at.
        for (int row = seats.Count - 1; row >= 0; row--)
        {
            if (Partner.Find(player, seats.Get<string>(row, 0)) is null)
                seats.RemoveAt(row);
        }
        // Comes after the removal, so the fighter can take a seat that has just become free.
        if (Partner.Fighting(player) is { } fighter)
            SeatFighter(player, fighter.Id);
    }

    /// <summary>
    /// Silently does nothing if the partner hasn't joined, is helping, is seated already, or finds
    /// the array full. One who is fighting may be seated, which SeatFighter relies on.
    /// </summary>
    private static void Seat(Player player, string id)
    {
        Record seats = player.Record(PartnerArrayRecord);
        if (Partner.Find(player, id) is { Work: not PartnerWorkState.Helping } && seats.Find(0, id) < 0
            && seats.Count < player.World.Constant("PartnerArrayMaxCount"))
            seats.Add(id);
    }

    /// <summary>Whoever comes along has a seat: a free one, or that of the one who goes home for him, or else the last.</summary>
    public static void SeatFighter(Player player, string id)
    {
        Seat(player, id);
        Record seats = player.Record(PartnerArrayRecord);
        if (seats.Find(0, id) >= 0)
            return;
        // Looks for the partner who fights now, so the call belongs before the newcomer's work is
        // set to fighting; otherwise the newcomer himself could be found, who has no seat. The
        // result is -1 if nobody fights or the fighter isn't seated.
        int relieved = Partner.Fighting(player) is { } fighter ? seats.Find(0, fighter.Id) : -1;
        // In a full array of A, B and C with B fighting, D makes it A, D, C. With nobody fighting
        // it becomes A, B, D.
        seats.Set(relieved >= 0 ? relieved : seats.Count - 1, 0, id);
    }

    private static void Unseat(Player player, string id)
    {
        if (player.Record(PartnerArrayRecord).Find(0, id) is not (>= 0 and int row))
            return;
        // The row found above is used again afterwards, so sending a partner home must leave the
        // order of the array alone.
        Companions.SendHome(player, id);
        player.Record(PartnerArrayRecord).RemoveAt(row);
    }

    /// <summary>
    /// The request names first the partner who leaves and then the one who comes. The newcomer must
    /// be neither fighting nor helping, and takes over the same row, so the order of the others
    /// stays.
    /// </summary>
    private static void Exchange(Player player, Request request)
    {
        (string seated, string other) = (request.Text(), request.Text());
        Record seats = player.Record(PartnerArrayRecord);
        if (seats.Find(0, seated) < 0 || seats.Find(0, other) >= 0
            || Partner.Find(player, other) is not { Work: PartnerWorkState.NotInFight })
            return;
        Companions.SendHome(player, seated);
        seats.Set(seats.Find(0, seated), 0, other);
    }

    private static void Help(Player player, Request request)
    {
        (int place, string id) = (request.Int(), request.Text());
        Record places = player.Record(PartnerHelpRecord);
        // The place must exist, be open and be free, and the partner must have joined and be
        // neither helping nor seated.
        if (places.Find(Slot, place) is not (>= 0 and int row) || places.Get<int>(row, IsOpen) == 0
            || places.Get<string>(row, Holder).Length > 0
            || Partner.Find(player, id) is not { Work: not PartnerWorkState.Helping } partner
            || player.Record(PartnerArrayRecord).Find(0, id) >= 0)
            return;
        // Goes first, so that Helping is the work written last.
        Companions.SendHome(player, id);
        places.Set(row, Holder, id);
        partner.Item.Set("Work", (int)PartnerWorkState.Helping);
        Fights.Attributes.Count(player);
    }

    private static void EndHelp(Player player, int place)
    {
        Record places = player.Record(PartnerHelpRecord);
        // The partner to release is found through the place's holder; if there is none, nothing
        // changes.
        if (places.Find(Slot, place) is not (>= 0 and int row) || Partner.Find(player, places.Get<string>(row, Holder)) is not { } partner)
            return;
        places.Set(row, Holder, "");
        partner.Item.Set("Work", (int)PartnerWorkState.NotInFight);
        Fights.Attributes.Count(player);
    }

    private static void Form(Player player, Request request)
    {
        Record bonds = player.Record(PartnerBondRecordID);
        if (bonds.Find(0, request.Text()) is not (>= 0 and int row) || bonds.Get<int>(row, State) != CanForm)
            return;
        // Level and state must both be set before Tighten, which skips bonds that aren't formed
        // and starts its climb from the stored level. A new bond can therefore pass level 1 at
        // once.
        bonds.Set(row, Level, 1);
        bonds.Set(row, State, Formed);
        Tighten(player);
    }

    private static IEnumerable<PropPackNew> Granted(Player player)
    {
        PartnerPackages packages = Partner.Packages(player);
        foreach (Partner partner in Partner.All(player))
        {
            // Partners who neither fight nor help add nothing here.
            if (partner.Work == PartnerWorkState.InFight)
                yield return packages.Fight(partner.Growth);
            if (partner.Work == PartnerWorkState.Helping)
                yield return packages.Help(partner.Growth);
        }
        // The cells are unboxed as int, so these columns must be filled with int values.
        foreach (object[] bond in player.Record(PartnerBondRecordID).Rows.Where(row => (int)row[State] == Formed))
        {
            if (player.World.Tables.Get<PartnerBondLevelData>()
                .GetBondLevelDataByBondIDAndLevel((string)bond[0], (int)bond[Level]) is { } level
                && player.World.Tables.Get<PartnerAddPackageData>().Find(level.packageID) is { } pack)
                yield return pack;
        }
    }
}
