/*
 * Reads the black list's rows, whose five columns leave an item's other fields at their defaults.
 */
using static Orrin.Client.Features.Friends.FriendColumns;

namespace Orrin.Client.Features.Friends;

public sealed class BlackListRecordData()
    : FriendBaseRecordData(DataViewRecordNameDefine.BlackList, [Id, Name, Country, Job, Sex])
{
    public List<FriendRecordItem> GetBlackList() => [.. datas.Values];
}
