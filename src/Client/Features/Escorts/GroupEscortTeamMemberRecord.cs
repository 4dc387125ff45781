using Orrin.Client.Records;
using Orrin.Framework.Objects;

namespace Orrin.Client.Features;

/// <summary>The members' answers to the leader's escort, by name.</summary>
public sealed class GroupEscortTeamMemberRecord()
    : RowRecordData<string, GroupEscortTeamMemberRecordItem>(
        DataViewRecordNameDefine.GroupEscortTeamRecordName, cols: 3, static row => row.GetString(0))
{
    /// <summary>Raised at each change. If a single member leaves, the event comes before the member is removed from the list.</summary>
    public Listeners<GroupEscortTeamMemberRecord> GroupEscortMemberChangeCallBack { get; } = new();

    public GroupEscortTeamMemberRecordItem? QueryMemByName(string name) => GetValue(name);

    public override void OnRecordClear(GameTable table)
    {
        base.OnRecordClear(table);
        GroupEscortMemberChangeCallBack.Raise(this);
    }

    protected override void OnItemAdded(string key, GroupEscortTeamMemberRecordItem item)
    {
        base.OnItemAdded(key, item);
        GroupEscortMemberChangeCallBack.Raise(this);
    }

    protected override void OnItemRemoving(string key, GroupEscortTeamMemberRecordItem item) => GroupEscortMemberChangeCallBack.Raise(this);

    protected override void OnItemChanged(string key, GroupEscortTeamMemberRecordItem item, int nCol)
    {
        base.OnItemChanged(key, item, nCol);
        GroupEscortMemberChangeCallBack.Raise(this);
    }
}

public sealed class GroupEscortTeamMemberRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    /// <summary>The member's name.</summary>
    public string uid => Values.Text(0);

    /// <summary>0 no answer yet, 1 ready, 2 not ready.</summary>
    public int reply => Values.Int(1);

    /// <summary>1 is far away, 2 is offline.</summary>
    public int state => Values.Int(2);
}
