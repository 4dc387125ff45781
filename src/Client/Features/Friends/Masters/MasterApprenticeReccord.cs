/*
 * Keeps the rows of master, apprentices and graduates and answers questions about them. Rows are
 * keyed by uid, but the lookups by name search through the values. No column marks the master: it
 * is the member whose name equals the role's PropMasterName, so the checks for apprentices rule
 * that name out first. MAMemberInfoItem reads the columns of a row by position, and its Relation
 * tells trainee, official and graduate apart.
 */
using Orrin.Client.Features.Social;
using Orrin.Client.Records;

namespace Orrin.Client.Features.Friends;

/// <summary>The player's master, apprentices and graduates, by id.</summary>
public sealed class MasterApprenticeReccord()
    : RowRecordData<string, MAMemberInfoItem>(DataViewRecordNameDefine.MasterApprenticeReccord, cols: 14, static row => row.GetString(0))
{
    /// <summary>
    /// Read from the role each time, so it follows changes; empty without a role or a master.
    /// </summary>
    private static string MasterName => ObjectManager.mRole?.TextOf(ObjPropDefine.PropMasterName) ?? "";

    public List<MAMemberInfoItem> GetValueList() => [.. datas.Values];

    /// <summary>
    /// The argument is the uid, the key of the rows, despite the method's name.
    /// </summary>
    public MAMemberInfoItem? GetRecordItemByName(string uid) => GetValue(uid);

    /// <summary>All who haven't graduated, without the master.</summary>
    public List<MAMemberInfoItem> GetNotGList(string masterName)
        => [.. datas.Values.Where(member => member.name != masterName && member.Relation != MasterApprenticeRS.RELATION_GRADUATE)];

    public List<MAMemberInfoItem> GetApprentice() => GetNotGList(MasterName);

    /// <summary>
    /// Doesn't leave out the master, who is in the list while that bond is official.
    /// </summary>
    public List<MAMemberInfoItem> GetOfficeMAList()
        => [.. datas.Values.Where(member => member.Relation == MasterApprenticeRS.RELATION_OFFICIA)];

    public bool IsMyMasterOrApprentice(string uid) => HasKey(uid);

    public bool IsHasMaster() => MasterName != "";

    public bool IsApprentice(string name) => !IsMyMaster(name) && GetMAItem(name) is { Relation: not MasterApprenticeRS.RELATION_GRADUATE };

    /// <summary>Whether another player has graduated as the player's apprentice.</summary>
    public bool IsOfficialApprentice(string name) =>
        !IsMyMaster(name) && GetMAItem(name) is { Relation: MasterApprenticeRS.RELATION_GRADUATE };

    public bool IsMyMaster(string name) => name == MasterName;

    public MAMemberInfoItem? GetMAItem(string name) => datas.Values.FirstOrDefault(member => member.name == name);

    /// <summary>The member in the form that the lists of requests use.</summary>
    public MAApplyMemberInfo? GetMALocalItem(string name) => GetMAItem(name) is not { } member ? null : new MAApplyMemberInfo
    {
        uid = member.uid,
        name = member.name,
        sex = member.sex,
        job = member.job,
        lv = member.lv,
        nation = member.nation,
        fight = member.fight,
        guildName = member.guildName,
    };
}

public enum MasterApprenticeRS
{
    RELATION_TRAINEE = 0,
    RELATION_OFFICIA = 1,
    /// <summary>
    /// A former master has this state as well, so it means a graduated apprentice only together
    /// with a name other than MasterName.
    /// </summary>
    RELATION_GRADUATE = 2,
}

/// <summary>
/// The getters pick their values by index, so the numbers 0 to 13 have to match the order of the
/// record's 14 columns.
/// </summary>
public sealed class MAMemberInfoItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public string uid => Values.Text(0);
    public string name => Values.Text(1);
    public int lv => Values.Int(2);
    public int nation => Values.Int(3);
    public int job => Values.Int(4);
    public int sex => Values.Int(5);
    public int fight => Values.Int(6);
    public string guildName => Values.Text(7);

    /// <summary>0 while online, -1 if unknown, otherwise the time of the logout in seconds.</summary>
    public long offline => Values.Long(8);

    /// <summary>1 during a lesson.</summary>
    public int release => Values.Int(9);

    public int bApprenticeLevel => Values.Int(10);

    public int bSync => Values.Int(11);

    /// <summary>When the apprenticeship began, in seconds.</summary>
    public long apprenticeTime => Values.Long(12);

    public int relationShip => Values.Int(13);

    public Information Card => new(name, lv, guildName, sex, job) { Nation = nation, Power = fight };

    public MasterApprenticeRS Relation => (MasterApprenticeRS)relationShip;
}
