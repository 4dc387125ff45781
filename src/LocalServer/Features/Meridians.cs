/*
 * Keeps three linked parts of a player's meridians: a level raised by medicine, passive skills
 * bought with points, and stones set into acupoints that the skills open. Skill points aren't
 * booked one by one: UpdateSkillPoints works them out again from the role's level, the meridian
 * level and the learned skills, so it must follow a change to any of these. Stones draw their
 * attributes when they enter the bag, and carry them in a record through moves and extraction.
 * Handlers that alter bonuses finish with Attributes.Recalculate, which collects the packs from
 * GetAttributes.
 */
using System.Globalization;
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features;

/// <summary>
/// The player's meridians: their level, the passive skills on them, and the stones in their acupoints. When they are unlocked, the player
/// gets some items for them.
/// </summary>
internal sealed class Meridians : IFeature
{
    private const int AcupointCapacity = 50;
    private const int MeridianSkillType = 4;
    private const int PointsPerRoleLevel = 3;
    /// <summary>
    /// Marks attributes drawn for a new stone. Extraction leaves them alone and replaces those of
    /// the soul kind.
    /// </summary>
    private const int RandomAttributeKind = 0;
    private const int SoulAttributeKind = 1;
    private const string AttributesRecord = "random_pak_rec";
    /// <summary>
    /// Package ids joined by commas that wait for the player's choice, such as "101,205". Empty
    /// when nothing is waiting.
    /// </summary>
    private const string ExtractedProperty = "TempExtractPakList";
    private const string ResetItem = "Item2090004";

    private static readonly (string Id, int Count)[] s_gifts =
    [
        // The last three are stones, one for each meridian.
        ("Item2090001", 20), ("Item2090002", 3), (ResetItem, 1), ("BianStone11", 1), ("BianStone12", 1), ("BianStone13", 1),
    ];

    public void Register(FeatureTable features)
    {
        features.OnNewRole(AddFirstStone);
        features.OnEntering(UpdateSkillPoints);
        features.OnChanged(ObjPropDefine.PropLevel, UpdateSkillPoints);
        // Fires for gained items of all sorts; DrawAttributes ignores those that aren't stones.
        features.OnItemGained((player, id, _) => DrawAttributes(player, id));
        features.AddAttributes(GetAttributes);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_PASSIVE_SKILL_UPGRADE, LearnSkill);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_RESET_PASSIVE_SKILL, (player, _) => ResetSkills(player));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_MERIDIAN, MeridianC2SMsg.MERIDIAN_C2S_SINGLE_ADD_EXP, TakeMedicine);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_MERIDIAN, MeridianC2SMsg.MERIDIAN_C2S_BIANSTONE_LEVEL_UP, UpgradeStone);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_MERIDIAN, MeridianC2SMsg.MERIDIAN_C2S_BIANSTONE_EXTRACT, ExtractAttributes);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_MERIDIAN, MeridianC2SMsg.MERIDIAN_C2S_EXTRACT_SAVE_PAK, ChooseExtracted);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_CONTAINER, PackageUpdateType.TOOL_BOX_SUBMSG_MOVEITEM, Move);
    }

    /// <summary>The first acupoint has its stone from the start.</summary>
    private static void AddFirstStone(Player player)
    {
        Container acupoints = player.Container(VIEWPORT_MERIDIAN_BOX, AcupointCapacity);
        if (player.World.Tables.Get<BianstoneData>().GetAll().FirstOrDefault() is { } stone)
        {
            Item set = acupoints.Put(1, [.. Bag.NewItemProperties(stone.strID, 1, quality: 1), ("Level", 1), ("SaveExp", 0)]);
            // This stone goes straight into the acupoint, and DrawAttributes looks only in the
            // bag, so its one attribute is added here.
            set.Record(AttributesRecord)
                .Add(player.World.Tables.Get<BianstoneRandomPakLibData>().GetAll()[0].MinPakId, RandomAttributeKind);
        }
    }

    private static int UnlockLevel(Player player) => player.World.Constant("MeridianLevel");

    private static int MeridianLevel(Player player) => player.Get(ObjPropDefine.PropMeridianLevel, 0);

    /// <summary>
    /// Calculates the remaining skill points: the earned ones less the cost of the skills. Unlocks the meridians first, if the player has
    /// reached their level.
    /// </summary>
    private static void UpdateSkillPoints(Player player)
    {
        if (player.Level < UnlockLevel(player))
            return;
        // Level 0 means not yet unlocked. Setting it to 1 makes sure that later calls don't give
        // the items again.
        if (MeridianLevel(player) == 0)
        {
            player.Set(ObjPropDefine.PropMeridianLevel, 1);
            player.Set(ObjPropDefine.MeridianExp, 0);
            foreach ((string id, int count) in s_gifts)
                Bag.Give(player, id, count);
        }
        // With an unlock level of 30, a role at level 32 and meridians at level 2, this is 3 * 3 +
        // 2 = 11 points.
        int earned = (PointsPerRoleLevel * (player.Level - UnlockLevel(player) + 1)) + MeridianLevel(player);
        // A skill at level 3 has cost the sum of its rows for levels 1, 2 and 3. A missing row
        // counts as 0.
        int spent = Learned(player).SelectMany(skill => Enumerable.Range(1, skill.Level)
            .Select(level => LevelRow(player, skill.Id, level)?.costSkillPoint ?? 0)).Sum();
        player.Set(ObjPropDefine.PropSkillPoint, Math.Max(0, earned - spent));
    }

    private static PassiveSkillLvUpTemplate? LevelRow(Player player, int skill, int level) =>
        player.World.Tables.Get<PassiveSkillLvUpData>().GetPassivitySkillGradeInfo(skill, level);

    private static bool IsStone(Player player, string id) => player.World.Tables.Get<BianstoneData>().Find(id) is not null;

    /// <summary>The skills of the meridians that the player has learned, and the one that every role has from the start.</summary>
    private static IEnumerable<(int Id, int Level)> Learned(Player player)
    {
        Record skills = player.Record(PassivitySkillRecordName);
        for (int row = 0; row < skills.Count; row++)
        {
            // The record is shared with passive skills of other types, which must neither cost
            // points here nor be removed by a reset.
            if (skills.Get<int>(row, 2) == MeridianSkillType)
                yield return (skills.Get<int>(row, 0), skills.Get<int>(row, 1));
        }
    }

    /// <summary>
    /// A skill that isn't learned gives the default pair, and so level 0.
    /// </summary>
    private static int LevelOf(Player player, int skill) => Learned(player).FirstOrDefault(known => known.Id == skill).Level;

    private static void LearnSkill(Player player, Request request)
    {
        int id = request.Int(), level = LevelOf(player, id) + 1;
        // The request is for the next level, so the row and the limits are those of that level.
        // Purse.Pay comes last because it takes the money: a missing earlier skill, too few points
        // or too low a level must refuse first.
        if (player.World.Tables.Get<SkillBaseData>().GetTemplate(player.Career)?.passiveSkills
                .Find(skill => skill.id == id) is not { } skill
            || level > skill.maxLv
            || LevelRow(player, id, level) is not { } step || player.Level < Math.Max(UnlockLevel(player), step.roleLimitLv)
            || player.Get(ObjPropDefine.PropSkillPoint, 0) < step.costSkillPoint
            || (step.preSkillId > 0 && LevelOf(player, step.preSkillId) < step.preSkillLv)
            || !Purse.Pay(player, (Currency)step.capitalType, step.capitalAmount))
            return;
        player.Record(PassivitySkillRecordName).Put(id, level, MeridianSkillType);
        // This is what deducts the points, as the new level now counts among the spent ones.
        UpdateSkillPoints(player);
        Attributes.Recalculate(player);
    }

    /// <summary>
    /// Removes the skills of the meridians, but sets the player's first one back to level 1. The stones go back into the bag.
    /// </summary>
    private static void ResetSkills(Player player)
    {
        Container acupoints = player.Container(VIEWPORT_MERIDIAN_BOX), bag = player.Container(VIEWPORT_ITEM_BOX);
        // The stones must all fit into the unlocked free slots before the reset item is taken.
        // With 60 slots, 20 of them locked and 35 items, 5 stones fit and 6 don't.
        if (bag.Capacity - bag.Get("LockedSize", 0) - bag.Items.Count < acupoints.Items.Count || !Bag.TakeItems(player, ResetItem, 1))
            return;
        foreach (Item stone in acupoints.Items.ToArray())
            acupoints.Move(stone.Slot, bag, bag.FreeSlot());
        Record skills = player.Record(PassivitySkillRecordName);
        int first = player.World.Tables.Get<SkillBaseData>().GetTemplate(player.Career)!.passiveSkills[0].id;
        // Copied first, because Learned reads the record lazily while the loop removes rows. Each
        // row is looked up again by id, since a removal shifts those behind it.
        foreach ((int id, _) in Learned(player).ToArray())
        {
            if (id == first)
                skills.Set(skills.Find(0, id), 1, 1);
            else
                skills.RemoveAt(skills.Find(0, id));
        }
        UpdateSkillPoints(player);
        Attributes.Recalculate(player);
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_SKILL_UPGRADE, CustomSkillSetupMsg.ESKILL_PASSIVE_SKILL_RESET_SUC);
    }

    private static void TakeMedicine(Player player, Request request)
    {
        string id = request.Text();
        var levels = player.World.Tables.Get<MeridianLevelData>();
        // Medicine is refused while the meridians are locked and at the last level, so none is
        // wasted there.
        if (player.World.Tables.Get<MeridianExpItemData>().Find(id) is not { } medicine || MeridianLevel(player) is 0
            || levels.Find(MeridianLevel(player) + 1) is null)
            return;
        Record uses = player.Record(UseMeridianItemRec);
        int used = uses.ValueOf(id, 1, 0);
        // An empty VipRight means no limit on uses. The item is taken last, after the limit has
        // been checked.
        if ((medicine.VipRight.Length > 0
            && used >= player.World.Tables.Get<VipRightData>().GetVipMaxTimes(medicine.VipRight, player.Get(ObjPropDefine.PropVipLevel, 0)))
            || !Bag.TakeItems(player, id, 1))
            return;
        uses.Put(id, used + 1);

        int exp = player.Get(ObjPropDefine.MeridianExp, 0) + medicine.AddExp, level = MeridianLevel(player);
        // One medicine can raise several levels, and the rest is kept. If levels 2 and 3 need 100
        // and 150, then 270 at level 1 leads to level 3 with 20 left. The loop stops at the last
        // level, where no next row exists.
        for (; levels.Find(level + 1) is { } next && exp >= next.NeedExp; level++)
            exp -= next.NeedExp;
        player.Set(ObjPropDefine.PropMeridianLevel, level);
        player.Set(ObjPropDefine.MeridianExp, exp);
        UpdateSkillPoints(player);
        Attributes.Recalculate(player);
    }

    // Stones

    private static TplBianStoneMain? RowOf(Player player, Item stone) =>
        player.World.Tables.Get<BianstoneMainData>().Find($"{Bag.IdOf(stone)}{stone.Get("ColorLevel", 0)}");

    /// <summary>
    /// An acupoint opens when the skill before it has reached its level. One that the career's
    /// template or the table doesn't know stays closed.
    /// </summary>
    private static bool IsAcupointOpen(Player player, int pos) =>
        player.World.Tables.Get<SkillBaseData>().GetTemplate(player.Career)?.meridians.Find(acupoint => acupoint.pos == pos) is { } acupoint
        && player.World.Tables.Get<AcupointData>().Find(acupoint.ID) is { } row && LevelOf(player, row.prevSkillId) >= row.prevSkillLv;

    /// <summary>Draws the attributes of a new stone in the bag. Better stones have more of them.</summary>
    private static void DrawAttributes(Player player, string id)
    {
        if (!IsStone(player, id))
            return;
        // An empty record marks a stone as new, so older stones with the same id keep what they
        // have. The copy guards the loop against changes to the bag.
        foreach (Item stone in player.Container(VIEWPORT_ITEM_BOX).Items
            .Where(item => Bag.IdOf(item) == id && item.Record(AttributesRecord).Count == 0).ToArray())
        {
            // The colour level is the number of draws: 3 gives three attributes, 0 gives none.
            foreach (int package in DrawPackages(player, library: 1, stone.Get("ColorLevel", 0)))
                stone.Record(AttributesRecord).Add(package, RandomAttributeKind);
            // Only stones with an extraction library get the two soul attributes as well.
            if (RowOf(player, stone) is { ExtractionLib: > 0 and var library })
            {
                foreach (int package in DrawPackages(player, library, 2))
                    stone.Record(AttributesRecord).Add(package, SoulAttributeKind);
            }
        }
    }

    private static int[] DrawPackages(Player player, int library, int count)
    {
        TplBianstoneRandomPakLib[] rows =
            [.. player.World.Tables.Get<BianstoneRandomPakLibData>().GetAll().Where(row => row.Libid == library)];
        // Each draw is independent, so the same package can come up twice. The library must have
        // rows, or First throws.
        return [.. Enumerable.Range(0, count).Select(_ =>
        {
            // A draw weighted by rate: with rates of 50, 30 and 20, a roll of 60 falls to 10 at
            // the first row and to -20 at the second, which is drawn. The lambda changes roll as
            // it goes along the rows.
            int roll = Random.Shared.Next(rows.Sum(row => row.RandomRate));
            TplBianstoneRandomPakLib drawn = rows.First(row => (roll -= row.RandomRate) < 0);
            // The drawn row covers a range of packages, both ends included.
            return Random.Shared.Next(drawn.MinPakId, int.Parse(drawn.MaxPakId, CultureInfo.InvariantCulture) + 1);
        })];
    }

    /// <summary>Puts a stone into an acupoint, or takes one out. Ignores other moves: <see cref="Bag"/> handles the same message.</summary>
    private static void Move(Player player, Request request)
    {
        // The four numbers must be read in this order: source container, its slot, target
        // container, its slot.
        var (from, slot, to, targetSlot) = (request.Int(), request.Int(), request.Int(), request.Int());
        bool hasMoved = (from, to) switch
        {
            (VIEWPORT_ITEM_BOX, VIEWPORT_MERIDIAN_BOX) => InsertStone(player, slot, targetSlot),
            (VIEWPORT_MERIDIAN_BOX, VIEWPORT_ITEM_BOX) => TakeOutStone(player, slot, targetSlot),
            _ => false,
        };
        if (hasMoved)
            Attributes.Recalculate(player);
    }

    private static bool InsertStone(Player player, int slot, int acupoint)
    {
        Container bag = player.Container(VIEWPORT_ITEM_BOX);
        // The comparison with true also refuses a stone without a row, for which Contains yields
        // null. The stone must fit the acupoint, the acupoint must be open, and the meridian level
        // must reach the stone's limit.
        if (bag[slot] is not { } stone || RowOf(player, stone)?.posList.Contains(acupoint) != true || !IsAcupointOpen(player, acupoint)
            || player.World.Tables.Get<BianstoneData>().Find(Bag.IdOf(stone))?.iLimitLevel > MeridianLevel(player))
            return false;
        bag.Move(slot, player.Container(VIEWPORT_MERIDIAN_BOX), acupoint);
        stone.Set("BindStatus", 1);
        return true;
    }

    /// <param name="slot">The slot in the bag; 0 for any.</param>
    private static bool TakeOutStone(Player player, int acupoint, int slot)
    {
        Container bag = player.Container(VIEWPORT_ITEM_BOX), acupoints = player.Container(VIEWPORT_MERIDIAN_BOX);
        if (slot == 0)
            slot = bag.FreeSlot();
        // Locked slots lie at the end: with 100 slots and 40 locked, the target must be between 1
        // and 60, and empty.
        if (acupoints[acupoint] is null || slot < 1 || slot > bag.Capacity - bag.Get("LockedSize", 0) || bag[slot] is not null)
            return false;
        acupoints.Move(acupoint, bag, slot);
        return true;
    }

    /// <summary>
    /// What a stone is worth as material: the experience of all levels it has reached, its saved
    /// rest and its row's own value. Level 2 with needs of 100 and 200, 30 saved and 50 from the
    /// row make 380.
    /// </summary>
    private static int ExperienceOf(Player player, Item stone) =>
        player.World.Tables.Get<BianstoneLevelData>().GetAll().Where(level => level.ID <= stone.Get("Level", 0)).Sum(level => level.NeedExp)
        + stone.Get("SaveExp", 0) + (RowOf(player, stone)?.AddExp ?? 0);

    private static void UpgradeStone(Player player, Request request)
    {
        int acupoint = request.Int(), count = request.Int();
        if (player.Container(VIEWPORT_MERIDIAN_BOX)[acupoint] is not { } target)
            return;
        var levels = player.World.Tables.Get<BianstoneLevelData>();
        int exp = target.Get("SaveExp", 0), level = target.Get("Level", 0), oldExp = exp;
        // The experience from the start of the current level to the last one. The loop stops once
        // this is reached, so that further stones aren't used up for nothing; the last one used
        // may still overshoot.
        int maxExp = levels.GetAll().Where(next => next.ID > level).Sum(static next => next.NeedExp);
        for (; count > 0 && request.RemainingCount > 0 && exp < maxExp; count--)
        {
            // An id that isn't in the bag or isn't a stone is skipped, but still uses up one of
            // the count.
            if (Bag.Find(player, request.Text()) is not { } usedStone || !IsStone(player, Bag.IdOf(usedStone)))
                continue;
            exp += ExperienceOf(player, usedStone);
            Bag.TakeFromStack(usedStone, 1);
        }
        // No stone was used, or the target was already full: the client gets no message of
        // success.
        if (exp == oldExp)
            return;
        for (; levels.Find(level + 1) is { } next && exp >= next.NeedExp; level++)
            exp -= next.NeedExp;
        target.Set("Level", level);
        target.Set("SaveExp", exp);
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_MERIDIAN, MeridianS2CMsg.MERIDIAN_S2C_BIANSTONE_LEVEL_UP_SUC);
        Attributes.Recalculate(player);
    }

    private static void ExtractAttributes(Player player, Request request)
    {
        // A stone with a waiting result can't be extracted again until the player has chosen. Both
        // stones need an extraction library, and the copper is taken last, when nothing else can
        // refuse.
        if (player.Container(VIEWPORT_MERIDIAN_BOX)[request.Int()] is not { } target || target.Get(ExtractedProperty, "").Length > 0
            || RowOf(player, target) is not { ExtractionLib: > 0 and var library }
            || Bag.Find(player, request.Text()) is not { } usedStone || RowOf(player, usedStone) is not { ExtractionLib: > 0 }
            || !Purse.Change(player, Currency.Copper, -player.World.Constant("StoneExtra")))
            return;
        Bag.TakeFromStack(usedStone, 1);
        // The result is only stored here. The stone's attributes stay as they are until
        // ChooseExtracted, while the used stone is already gone.
        string extracted = string.Join(',', DrawPackages(player, library, 2));
        target.Set(ExtractedProperty, extracted);
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_MERIDIAN, MeridianS2CMsg.MERIDIAN_S2C_BIANSTONE_EXTRACT_SUC, extracted);
    }

    private static void ChooseExtracted(Player player, Request request)
    {
        bool accepts = request.Int() == 1;
        if (player.Container(VIEWPORT_MERIDIAN_BOX)[request.Int()] is not { } stone
            || stone.Get(ExtractedProperty, "") is not { Length: > 0 } extracted)
            return;
        // Cleared for both answers, which allows the next extraction. A refusal keeps the old soul
        // attributes.
        stone.Set(ExtractedProperty, "");
        if (!accepts)
            return;
        Record packages = stone.Record(AttributesRecord);
        // Runs backwards, because removing a row moves the later ones up and a forward loop would
        // skip some.
        for (int row = packages.Count - 1; row >= 0; row--)
        {
            if (packages.Get<int>(row, 1) == SoulAttributeKind)
                packages.RemoveAt(row);
        }
        foreach (string package in extracted.Split(','))
            packages.Add(int.Parse(package, CultureInfo.InvariantCulture), SoulAttributeKind);
        Attributes.Recalculate(player);
    }

    /// <summary>The attributes from the level, the skills, the stones and their souls.</summary>
    private static IEnumerable<PropPackNew> GetAttributes(Player player)
    {
        TableSource tables = player.World.Tables;
        var packs = tables.Get<BianstoneAttributePackData>();
        if (tables.Get<MeridianLevelData>().Find(MeridianLevel(player)) is { } level && packs.Find(level.PropertyPak) is { } levelPack)
            yield return levelPack;
        foreach ((int id, int skillLevel) in Learned(player))
        {
            if (LevelRow(player, id, skillLevel) is { } step)
                yield return step.ToPack();
        }

        Item[] stones = [.. player.Container(VIEWPORT_MERIDIAN_BOX).Items];
        foreach (Item stone in stones)
        {
            // The level is added to the base package, so each level of a stone has its own pack.
            if (RowOf(player, stone) is { } main && packs.Find(main.BasePackage + stone.Get("Level", 0)) is { } stonePack)
                yield return stonePack;
            Record drawn = stone.Record(AttributesRecord);
            for (int row = 0; row < drawn.Count; row++)
            {
                if (Attributes.PackOf(player, drawn.Get<int>(row, 0)) is { } drawnPack)
                    yield return drawnPack;
            }
        }
        // Counts the stones of each soul type; type 0 means that a stone has none.
        foreach (var soul in stones.Select(stone => RowOf(player, stone)?.SoulType ?? 0).Where(soul => soul > 0).GroupBy(soul => soul))
        {
            // Each threshold that is reached counts, not just the highest: three stones of a type
            // with bonuses at 2, 3 and 5 yield those for 2 and 3.
            foreach (TplBianStone bonus in tables.Get<BianstoneSoulData>().GetAll()
                .Where(bonus => bonus.SoulType == soul.Key && bonus.SoulNum <= soul.Count()))
            {
                if (packs.Find(bonus.SoulPackageId) is { } soulPack)
                    yield return soulPack;
            }
        }
    }
}
