/*
 * Mirrors the table of partner states, with one item per partner under the id in column 0. Items
 * read their columns through Values when asked, and the inherited id reads the same column as the
 * key.
 */
namespace Orrin.Client.Records;

/// <summary>What the player has of each partner.</summary>
public sealed class PartnerRecordDate()
    : RowRecordData<string, PartnerRecordItem>("pet_state_rec", cols: 6, static row => row.GetString(0))
{
    /// <summary>
    /// Copies the items into a new list, which later rows do not alter.
    /// </summary>
    public List<PartnerRecordItem> GetPartnerDataRecordList() => [.. datas.Values];

    public PartnerRecordItem? GetPartnerDataRecordItem(string partnerID) => GetValue(partnerID);
}

public sealed class PartnerRecordItem : PartnerBaseRecordItem
{
    public int state => Values.Int(1);

    public long curFriendShip => Values.Long(2);

    /// <summary>0 at the highest step.</summary>
    public long nextFriendShip => Values.Long(3);

    public int normalVisit => Values.Int(4);

    public int vipVisit => Values.Int(5);
}
