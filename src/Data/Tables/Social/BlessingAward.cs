/*
 * Finds the awards of a blessing by its type and condition value. TableSource calls Init on each
 * row as it reads the file, which splits the two source texts into ids and counts before any
 * look-up.
 */
using System.Linq;

namespace Orrin.Data.Tables;

public class BlessingAwardTpl : ITemplate<int>
{
    public short ID { get; set; }
    public long ConditionValue { get; set; }
    public int BlessingType { get; set; }
    [Derived] public string sendAwardID { get; set; } = "";
    [Derived] public string getAwardID { get; set; } = "";
    [Derived] public int sendAwardCount { get; set; }
    [Derived] public int getAwardCount { get; set; }
    [Source] public string SendAward { get; set; } = "";
    [Source] public string GetAward { get; set; } = "";

    public int GetKey() => ID;

    /// <summary>
    /// Parses only a text with exactly one colon: "Item2010001:5" gives that id and 5, while an
    /// empty text leaves "" and 0. A count that is no whole number throws a FormatException, which
    /// TableSource turns into a fault of the row.
    /// </summary>
    public void Init()
    {
        if (SendAward.Split(':').Length == 2)
            (sendAwardID, sendAwardCount) = TemplateUtilTools.ParseKeyNumber(SendAward);
        if (GetAward.Split(':').Length == 2)
            (getAwardID, getAwardCount) = TemplateUtilTools.ParseKeyNumber(GetAward);
    }
}

/// <summary>What a blessing brings to both sides.</summary>
[Asset("BlessingAward")]
public class BlessingAwardData : TemplateDict<int, BlessingAwardTpl>
{
    /// <summary>
    /// Scans the rows in stored order instead of using the key, so the first of several matches
    /// wins.
    /// </summary>
    public BlessingAwardTpl? GetTpl(short type, long conditionValue) =>
        data.FirstOrDefault(row => row.BlessingType == type && row.ConditionValue == conditionValue);
}
