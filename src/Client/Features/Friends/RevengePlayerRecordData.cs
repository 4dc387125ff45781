using Orrin.Client.Records;

namespace Orrin.Client.Features.Friends;

/// <summary>The players on whom the player has taken revenge today, by name.</summary>
public sealed class RevengePlayerRecordData()
    : RowRecordData<string, RevengePlayerRecordItem>(DataViewRecordNameDefine.revengePlayer, cols: 1, static row => row.GetString(0));

public struct RevengePlayerRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    /// <summary>The player's name, not a uid.</summary>
    public readonly string uid => Values.Text(0);
}
