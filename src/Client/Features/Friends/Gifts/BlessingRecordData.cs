using Orrin.Client.Records;

namespace Orrin.Client.Features.Friends;

/// <summary>Blessings to send or to take, in the server's order.</summary>
public abstract class BlessingRecordData(string tableName)
    : RowRecordData<string, BlessingRecordItem>(tableName, cols: 5,
        static row => $"{row.GetString(0)}|{row.GetInt32(3)}|{row.GetInt32(4)}")
{
    /// <summary>The index by which the server knows a blessing; the number of blessings if it is gone.</summary>
    public int GetDataIndex(BlessingRecordItem item) =>
        RowOf($"{item.Name}|{item.Type}|{item.BlessValue}") is >= 0 and var row ? row : Count;
}

public sealed class SendBlessingRecordData() : BlessingRecordData(DataViewRecordNameDefine.SendBless);

public sealed class GetBlessingRecordData() : BlessingRecordData(DataViewRecordNameDefine.GetBless);

public sealed class BlessingRecordItem : IRecordItem
{
    /// <summary>The <see cref="Type"/> of blessings for a level. The others are for power.</summary>
    public const int LevelType = 0;

    public RecordItem Values { get; set; }

    public string Name => Values.Text(0);
    public int Job => Values.Int(1);
    public int Sex => Values.Int(2);
    public int Type => Values.Int(3);
    public int BlessValue => Values.Int(4);

    public BlessingAwardTpl? Award => TemplateManager.GetTemplateData<BlessingAwardData>()?.GetTpl((short)Type, BlessValue);

    /// <summary>The word for level or power.</summary>
    public string Milestone => TextManager.GetUIString(Type == LevelType ? "FriendPanel_Title_Level" : "PlayerMainPanel_PowerUp");
}
