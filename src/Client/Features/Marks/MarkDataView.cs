using Orrin.Client.Records;
using Orrin.Framework.Objects;

namespace Orrin.Client.Features;

/// <summary>
/// The player's marks. Their levels and refined attributes are kept in the rows of <see cref="MarkData"/> and
/// <see cref="MarkPropGrowData"/>.
/// </summary>
public sealed class MarkDataView() : DataViewListener(DataViewRecordNameDefine.MarkViewID)
{
    private const string RefinedTable = DataViewRecordNameDefine.MarkConciseRecord;

    /// <summary>Raised with the row of a mark that is new or has changed.</summary>
    public Listeners<Mark> markNewAddCallBack { get; } = new();

    /// <inheritdoc cref="markNewAddCallBack"/>
    public Listeners<Mark> markModifyCallBack { get; } = new();

    /// <summary>Raised with the row of a mark that has gained a level, or whose level is above 1 when it is first read.</summary>
    public Listeners<Mark> markLvUpCallBack { get; } = new();

    /// <summary>The level of the mark that was read last.</summary>
    public int markLevel { get; private set; }

    private static MarkPropGrowData? Growth => TemplateManager.GetTemplateData<MarkPropGrowData>();

    /// <summary>Reads all marks again, and raises the events as if each had just changed.</summary>
    public void QueryData() => View?.GetObjectList().ForEach(Read);

    public Attri? GetAttrByType(MarkPropGrowInfo? propInfo, int level, string attrName)
        => propInfo?.attrDic.GetValueOrDefault(level)?.Find(attribute => attribute.type == MarkPropGrowData.getAttType(attrName));

    /// <summary>The power that the player has gained by refining the marks.</summary>
    public int GetMarkTotalPower() => (TemplateManager.GetTemplateData<MarkData>()?.GetAll() ?? []).Where(mark => mark.isHave)
        .SelectMany(mark => Growth?.GetMarkPropById(mark.id)?.attrDic.GetValueOrDefault(mark.level) ?? [])
        .Sum(attribute => (int)(attribute.value * GetPropRateByName(attribute.propName)));

    public float GetPropRateByName(string name) => TemplateManager.GetTemplateData<RoleBattleAbilityData>()?.Find(name)?.rate ?? 0;

    public override void on_create_view(IGameView view) => ResetMarkState();

    public override void on_delete_view() => ResetMarkState();

    public override void on_view_addObject(IGameObject obj, int index) => Read(obj);

    protected override void on_view_object_prop_changed(IGameObject obj, int index, string strName) => Read(obj);

    protected override void on_view_object_table_new_row(IGameObject obj, int index, GameTable table, int nRow) => Read(obj);

    protected override void on_view_object_table_value_changed(IGameObject obj, int index, GameTable table, int nRow) => Read(obj);

    private void ResetMarkState()
    {
        markLevel = 0;
        foreach (Mark mark in TemplateManager.GetTemplateData<MarkData>()?.GetAll() ?? [])
            mark.Reset();
        Growth?.ResetMarkValue();
    }

    private void ReadRefined(Mark mark, IGameObject obj)
    {
        for (int row = 0; row < obj.GetTableRows(RefinedTable); row++)
        {
            if (obj.QueryTableString(RefinedTable, row, 0, out string name) && obj.QueryTableInt(RefinedTable, row, 1, out int value)
                && GetAttrByType(Growth?.GetMarkPropById(mark.id), mark.level, name) is { } attribute)
                attribute.value = value;
        }
    }

    private void Read(IGameObject obj)
    {
        if (TemplateManager.GetTemplateData<MarkData>()?.GetTemplate(obj.Text("Config")) is not { } mark)
            return;

        mark.isHave = true;
        mark.isNew = obj.Int("IsLook") == 0;
        markLevel = obj.Int("Level");
        bool hasGrown = mark.level < markLevel;
        mark.level = Math.Max(mark.level, markLevel);
        ReadRefined(mark, obj);
        if (hasGrown)
            markLvUpCallBack.Raise(mark);
        markNewAddCallBack.Raise(mark);
        markModifyCallBack.Raise(mark);
    }
}
