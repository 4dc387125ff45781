/*
 * Keeps the player's partners as the view reports them, and passes changes on to the role's
 * Companions. The view's callbacks name a partner by its index, while other code asks by id, so At
 * searches by index and Find by id. A partner has to be added before its properties or talent rows
 * can be stored, because callbacks for an unknown index are ignored. Stored data is updated before
 * listeners are told, so they read the new state. Without a role the data is still kept, but
 * nobody is notified.
 */
using Orrin.Client.Records;
using Orrin.Framework.Objects;

namespace Orrin.Client.Features.Partners;

/// <summary>The player's partners, with their progress, state and talents.</summary>
public sealed class PartnerDataView() : DataViewListener(DataViewRecordNameDefine.VIEWPORT_PARTNER)
{
    public const string PARTNERGIFTRECORD = "pet_talent_rec";
    public const int GiftSlots = 8;

    /// <summary>The property with a partner's power.</summary>
    internal const string Score = "PetScore";

    /// <summary>
    /// A change of a property outside this list is ignored, so a property that Read starts to use
    /// has to be added here too.
    /// </summary>
    private static readonly string[] s_properties = ["Config", "UniqueID", "Level", "StarLevel", "StepLevel",
        Companions.Work, Companions.WorkCD, Score];

    /// <summary>Each partner by its id.</summary>
    public readonly OrderedDictionary<string, PartnerDataViewObjectItem> dicPartnerDataViewObject = [];

    private static Companions? RoleCompanions => ObjectManager.mRole?.Get<Companions>();

    /// <summary>A talent that the partner has, or null.</summary>
    public PartnerGiftRecordItem? GetPartnerGiftByID(string partnerID, string giftID) =>
        GetPartnerGiftsByID(partnerID)?.Find(gift => gift.id == giftID);

    public int GetPartnerLevelByID(string partnerID) => Find(partnerID)?.level ?? 0;

    /// <summary>The states of the eight talent slots: 1 for an open one.</summary>
    public int[] GetPartnerSlotStateByID(string partnerID)
    {
        // Slots without a row stay 0, and so do all eight for an unknown partner. Three rows that
        // are open, open and closed give 1, 1, 0 and then five zeros. Take keeps a ninth row from
        // overrunning the array.
        int[] states = new int[GiftSlots];
        foreach (var (index, gift) in (GetPartnerGiftsByID(partnerID) ?? []).Take(GiftSlots).Index())
            states[index] = gift.slotState == PartnerGiftSlotType.UnLock ? 1 : 0;
        return states;
    }

    /// <summary>Null for a partner whom the player doesn't have.</summary>
    public List<PartnerGiftRecordItem>? GetPartnerGiftsByID(string partnerID) =>
        Find(partnerID) is { } partner ? [.. partner.dicGiftRecord.Values] : null;

    /// <summary>
    /// Also false for a partner whom the player doesn't have, since the null result doesn't equal
    /// true.
    /// </summary>
    public bool CheckGiftLocked(string partnerID) =>
        GetPartnerGiftsByID(partnerID)?.Exists(gift => gift.giftState == PartnerGiftStateType.Lock) == true;

    public override void on_create_view(IGameView view) => dicPartnerDataViewObject.Clear();

    public override void on_delete_view() => dicPartnerDataViewObject.Clear();

    public override void on_view_addObject(IGameObject obj, int index)
    {
        var partner = new PartnerDataViewObjectItem { partnerID = obj.Text("Config"), objIndex = index };
        dicPartnerDataViewObject[partner.partnerID] = partner;
        Read(partner, obj);
        // Both scores start equal, so a new partner doesn't appear to have gained power.
        partner.lastScore = partner.score;
        RoleCompanions?.OnPartnerViewAddObject(partner);
    }

    public override void on_view_removeObject(IGameObject obj, int index)
    {
        if (At(index) is not { } partner)
            return;
        dicPartnerDataViewObject.Remove(partner.partnerID);
        // The partner has already left the dictionary here, so Companions no longer finds it when
        // it looks for the fighter again.
        RoleCompanions?.OnPartnerViewRemoveObject(partner);
    }

    protected override void on_view_object_prop_changed(IGameObject obj, int index, string strName)
    {
        if (!s_properties.Contains(strName) || At(index) is not { } partner)
            return;
        // Read overwrites the score, so the old one is taken first. If PetScore goes from 120 to
        // 150, lastScore becomes 120; a change of another property leaves lastScore as it is.
        int before = partner.score;
        Read(partner, obj);
        if (strName == Score)
            partner.lastScore = before;
        RoleCompanions?.OnPartnerPropChange(strName, partner.partnerID);
    }

    protected override void on_view_object_table_add(IGameObject obj, int index, GameTable table)
    {
        // Drops the talents of an earlier table, whose rows could otherwise remain beside the new
        // ones.
        if (IsGiftTable(table, index, out var partner))
            partner.dicGiftRecord.Clear();
    }

    protected override void on_view_object_table_new_row(IGameObject obj, int index, GameTable table, int nRow) =>
        ReadGift(index, table, nRow, static companions => companions.partnerGiftRecordAdd);

    protected override void on_view_object_table_value_changed(IGameObject obj, int index, GameTable table, int nRow) =>
        ReadGift(index, table, nRow, static companions => companions.partnerGiftRecordChange);

    protected override void on_view_object_table_remove_row(IGameObject obj, int index, GameTable table, int nRow)
    {
        if (!IsGiftTable(table, index, out var partner))
            return;

        // The rows after the removed row move up.
        var remaining = partner.dicGiftRecord
            .Where(gift => gift.Key != nRow)
            .Select(gift => (Row: gift.Key > nRow ? gift.Key - 1 : gift.Key, gift.Value)).ToArray();
        // The moved rows are already in an array, so clearing the dictionary doesn't lose them.
        // With rows 0 to 3 and row 1 removed, row 0 stays, 2 becomes 1 and 3 becomes 2.
        partner.dicGiftRecord.Clear();
        foreach (var (row, gift) in remaining)
            partner.dicGiftRecord[row] = gift;
        RoleCompanions?.partnerGiftRecordRemove.Raise((partner.partnerID, nRow));
    }

    private void ReadGift(int index, GameTable table, int nRow, Func<Companions, Listeners<(string PartnerId, int Row)>> listeners)
    {
        if (!IsGiftTable(table, index, out var partner))
            return;
        var row = new RecordItem(table.GetRow(nRow));
        // Serves new and changed rows alike: the whole entry is replaced, not edited.
        partner.dicGiftRecord[nRow] = new()
        {
            id = row.Text(0),
            giftState = (PartnerGiftStateType)row.Int(1),
            slotState = (PartnerGiftSlotType)row.Int(2)
        };
        if (RoleCompanions is { } companions)
            listeners(companions).Raise((partner.partnerID, nRow));
    }

    private static void Read(PartnerDataViewObjectItem partner, IGameObject obj)
    {
        partner.uniqueID = obj.Text("UniqueID");
        (partner.level, partner.starLevel, partner.stepLevel) = (obj.Int("Level"), obj.Int("StarLevel"), obj.Int("StepLevel"));
        partner.fightState = (PartnerWorkState)obj.Int(Companions.Work);
        // A rest time that can't be read counts as 0.
        partner.lastRestTime = obj.QueryPropInt64(Companions.WorkCD, out long rested) ? rested : 0;
        partner.score = obj.Int(Score);
    }

    private bool IsGiftTable(
        GameTable table, int index, [System.Diagnostics.CodeAnalysis.NotNullWhen(true)] out PartnerDataViewObjectItem? partner)
    {
        partner = table.GetName() == PARTNERGIFTRECORD ? At(index) : null;
        return partner is not null;
    }

    private PartnerDataViewObjectItem? Find(string partnerID) => dicPartnerDataViewObject.GetValueOrDefault(partnerID);

    /// <summary>
    /// Compares the index stored with the partner, because its position in the dictionary can
    /// differ after a removal.
    /// </summary>
    private PartnerDataViewObjectItem? At(int index) =>
        dicPartnerDataViewObject.Values.FirstOrDefault(partner => partner.objIndex == index);
}
