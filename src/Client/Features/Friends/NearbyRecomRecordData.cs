/*
 * Gives named access to the rows of recommended players, keyed by column 0, the same value that
 * UID returns.
 */
using Orrin.Client.Records;

namespace Orrin.Client.Features.Friends;

/// <summary>Players whom the server recommends as friends, by their ids.</summary>
public sealed class NearbyRecomRecordData()
    : RowRecordData<string, NearbyRecomRecordItem>(DataViewRecordNameDefine.SystemRecommend, cols: 10, static row => row.GetString(0));

/// <summary>
/// The numbers are column positions and must follow the row's layout; 0 to 9 matches the 10 columns
/// declared above.
/// </summary>
public sealed class NearbyRecomRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public string UID => Values.Text(0);
    public string PlayerName => Values.Text(1);
    public int Level => Values.Int(2);
    public int Nation => Values.Int(3);
    public int Job => Values.Int(4);
    public int Sex => Values.Int(5);
    public int Power => Values.Int(6);
    public string GuildName => Values.Text(7);
    public int TeamID => Values.Int(8);
    public int VipLevel => Values.Int(9);
}
