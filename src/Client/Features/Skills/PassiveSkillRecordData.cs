using Orrin.Client.Records;
using Orrin.Framework.Objects;

namespace Orrin.Client.Features;

/// <summary>The role's passive skills: its own, and those from mounts, guilds and souls.</summary>
public sealed class PassiveSkillRecordData()
    : RowRecordData<int, PassiveSkillRecordItem>(DataViewRecordNameDefine.PassivitySkillRecordName, cols: 3, static row => row.GetInt32(0))
{
    private const int MountSkillSource = 2;
    private const int GuildSkillSource = 3;

    private readonly OrderedDictionary<int, PassiveSkillInfo> _passiveSkillInfoDic = [];
    private readonly Dictionary<string, int> _mountSkillDic = [];
    private readonly Dictionary<string, int> _guildSkillDic = [];

    /// <summary>Raised for each of the role's own passive skills that is added to the table.</summary>
    public readonly Listeners<PassiveSkillInfo> passivitySkillUnLock = new();

    /// <summary>Raised with the id of one of the role's own passive skills that has changed.</summary>
    public readonly Listeners<int> passivitySkillModify = new();

    /// <summary>Raised with the id of a mount's skill that is new or has changed.</summary>
    public readonly Listeners<string> mountSkillUpgrade = new();

    /// <summary>Raised with the id of a guild's skill that is new or has changed.</summary>
    public readonly Listeners<string> guildSkillUpgrade = new();

    /// <summary>Raised when the server has reset the skills of the meridians.</summary>
    public readonly Listeners<PassiveSkillRecordData> resetPassiveSkill = new();

    public PassiveSkillInfo? GetPassiveSkillInfoByID(int id) => _passiveSkillInfoDic.GetValueOrDefault(id);

    public List<PassiveSkillInfo> GetPassiveSkillInfoList() => [.. _passiveSkillInfoDic.Values];

    public List<PassiveSkillInfo> GetPassiveSkillInfoListByType(int type) => [.. OfType(type)];

    public PassiveSkillInfo? GetPassiveSkillInfoByTypeAndIndex(int type, int index)
        => OfType(type).FirstOrDefault(info => info.passiveSkill.index == index);

    /// <summary>The level of a mount's skill; 0 without it.</summary>
    public int IsActiveMountSkill(string id) => _mountSkillDic.GetValueOrDefault(id);

    /// <summary>The level of a guild's skill; 0 without it.</summary>
    public int IsActiveGuildSkill(string id) => _guildSkillDic.GetValueOrDefault(id);

    public int GetGuildSkillLevel() => _guildSkillDic.Values.Sum();

    /// <summary>The skill points that the player has spent on a meridian.</summary>
    public int GetMeridianPoint(int type) => OfType(type)
        .SelectMany(info => Enumerable.Range(1, info.level).Select(level => LevelRow(info.passiveSkill.id, level)))
        .Sum(level => level?.costSkillPoint ?? 0);

    /// <summary>
    /// The meridian, from 0 to 2, on which the player has spent the most skill points; the first one if several are equal.
    /// </summary>
    public int GetMaxMerdianPoint() => Enumerable.Range(0, 3).MaxBy(GetMeridianPoint);

    /// <summary>The bonuses from a meridian's skills, by attribute. Only the first attribute of each skill counts.</summary>
    public Dictionary<string, int> GetProp(int type)
    {
        var totals = new Dictionary<string, int>();
        foreach (PassiveSkillInfo info in OfType(type))
        {
            if (LevelRow(info.passiveSkill.id, info.level) is { attrNames: [not "", ..] } level)
                totals[level.attrNames[0]] = totals.GetValueOrDefault(level.attrNames[0]) + level.attrValues[0];
        }
        return totals;
    }

    public override void OnRecordClear(GameTable table)
    {
        base.OnRecordClear(table);
        _passiveSkillInfoDic.Clear();
        _mountSkillDic.Clear();
        _guildSkillDic.Clear();
    }

    protected override void OnItemAdded(int key, PassiveSkillRecordItem item)
    {
        base.OnItemAdded(key, item);
        Update(key, item);
    }

    protected override void OnItemRemoved(int key, PassiveSkillRecordItem item)
    {
        base.OnItemRemoved(key, item);
        _passiveSkillInfoDic.Remove(key);
        _mountSkillDic.Remove(item.passiveSkillID);
        _guildSkillDic.Remove(item.passiveSkillID);
    }

    protected override void OnItemChanged(int key, PassiveSkillRecordItem item, int nCol)
    {
        base.OnItemChanged(key, item, nCol);
        Update(key, item);
    }

    private static PassiveSkillLvUpTemplate? LevelRow(int id, int level)
        => TemplateManager.GetTemplateData<PassiveSkillLvUpData>()?.GetPassivitySkillGradeInfo(id, level);

    private IEnumerable<PassiveSkillInfo> OfType(int type) => _passiveSkillInfoDic.Values.Where(info => info.passiveSkill.type == type);

    private void Update(int key, PassiveSkillRecordItem item)
    {
        switch (item.source)
        {
            case MountSkillSource:
                _mountSkillDic[item.passiveSkillID] = item.level;
                mountSkillUpgrade.Raise(item.passiveSkillID);
                break;
            case GuildSkillSource:
                _guildSkillDic[item.passiveSkillID] = item.level;
                guildSkillUpgrade.Raise(item.passiveSkillID);
                break;
            default:
                UpdateOwn(key, item);
                break;
        }
    }

    private void UpdateOwn(int key, PassiveSkillRecordItem item)
    {
        if (_passiveSkillInfoDic.TryGetValue(key, out PassiveSkillInfo? info))
        {
            (info.level, info.source) = (item.level, item.source);
            passivitySkillModify.Raise(key);
        }
        else if (ObjectManager.mRole?.Get<Skills>().GetPassivitySkill(key) is { } skill)
        {
            info = new PassiveSkillInfo(skill) { level = item.level, source = item.source };
            _passiveSkillInfoDic.Add(key, info);
            passivitySkillUnLock.Raise(info);
        }
    }
}

public struct PassiveSkillRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public readonly string passiveSkillID => $"{Values.Int(0)}";
    public readonly int level => Values.Int(1);

    /// <summary>1 for a soul's skill, 2 for a mount's, 3 for a guild's, 4 for a meridian's.</summary>
    public readonly int source => Values.Int(2, 4);
}
