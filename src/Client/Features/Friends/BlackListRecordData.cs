using static Orrin.Client.Features.Friends.FriendColumns;

namespace Orrin.Client.Features.Friends;

/// <summary>The players on the black list.</summary>
public sealed class BlackListRecordData()
    : FriendBaseRecordData(DataViewRecordNameDefine.BlackList, [Id, Name, Country, Job, Sex])
{
    public List<FriendRecordItem> GetBlackList() => [.. datas.Values];
}
