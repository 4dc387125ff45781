/*
 * Keeps a MeridianItem for each stone in the view, keyed by its slot, and tells listeners when one
 * comes, changes or goes. The view callbacks drive it: an added object creates a stone, later
 * changes refill that same stone through Read, and a removed object takes it out. The dictionary
 * is updated before an event is raised, so listeners can redraw from it directly.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Records;
using Orrin.Framework.Objects;

namespace Orrin.Client.Features;

/// <summary>The bian stones in the player's acupoints.</summary>
public sealed class MeridianDataView() : DataViewListener(DataViewRecordNameDefine.VIEWPORT_MERIDIAN_BOX)
{
    /// <summary>Raised for a stone that was set, and for each stone when the role enters a scene.</summary>
    public Listeners<MeridianItem> meridianItemAdd { get; } = new();

    /// <summary>
    /// Raised after SaveExp, Level or a table row of a stone has changed. Other properties are
    /// updated without an event.
    /// </summary>
    public Listeners<MeridianItem> meridianItemChanged { get; } = new();

    /// <summary>
    /// Raised when the stone has already left the dictionary.
    /// </summary>
    public Listeners<MeridianItem> meridianItemRemove { get; } = new();

    /// <summary>The stones by their acupoints.</summary>
    public readonly SortedDictionary<int, MeridianItem> meridianPosItemDic = [];

    /// <summary>The stones with a soul, by the kind of soul.</summary>
    public Dictionary<int, List<MeridianItem>> InitSoulMeridainDic()
    {
        var souls = new Dictionary<int, List<MeridianItem>>();
        foreach (MeridianItem stone in meridianPosItemDic.Values)
        {
            // The key joins item id and quality without a separator: "Stone" with quality 3 finds
            // "Stone3". Stones without a row or a positive soul type are left out, so a group is
            // never empty.
            if (TemplateManager.GetTemplateData<BianstoneMainData>()?.Find($"{stone.itemID}{stone.color}") is not { SoulType: > 0 } row)
                continue;
            if (!souls.TryGetValue(row.SoulType, out List<MeridianItem>? stones))
                souls.Add(row.SoulType, stones = []);
            stones.Add(stone);
        }
        return souls;
    }

    /// <summary>
    /// Clears without raising meridianItemRemove.
    /// </summary>
    public override void on_create_view(IGameView view) => meridianPosItemDic.Clear();

    public override void on_delete_view() => meridianPosItemDic.Clear();

    public override void on_view_addObject(IGameObject obj, int index)
    {
        // The slot is set here because Read does not fill it.
        var stone = new MeridianItem { pos = index };
        Read(stone, obj);
        meridianPosItemDic[index] = stone;
        meridianItemAdd.Raise(stone);
    }

    public override void on_view_removeObject(IGameObject obj, int index)
    {
        if (meridianPosItemDic.Remove(index, out MeridianItem? stone))
            meridianItemRemove.Raise(stone);
    }

    /// <summary>
    /// Both branches read the whole stone again; they differ only in whether listeners are told.
    /// </summary>
    protected override void on_view_object_prop_changed(IGameObject obj, int index, string strName)
    {
        if (strName is "SaveExp" or "Level")
            ReadAgain(obj, index);
        else if (meridianPosItemDic.TryGetValue(index, out MeridianItem? stone))
            Read(stone, obj);
    }

    protected override void on_view_object_table_new_row(IGameObject obj, int index, GameTable table, int nRow) => ReadAgain(obj, index);

    protected override void on_view_object_table_value_changed(IGameObject obj, int index, GameTable table, int nRow) =>
        ReadAgain(obj, index);

    /// <summary>
    /// Passes the number of the row being removed on to RandomAttributes.Read. The other callers
    /// leave it at −1, for no row.
    /// </summary>
    protected override void on_view_object_table_remove_row(IGameObject obj, int index, GameTable table, int nRow) =>
        ReadAgain(obj, index, nRow);

    /// <summary>
    /// Refills the stone in place, so references that listeners hold stay current.
    /// </summary>
    private static void Read(MeridianItem stone, IGameObject obj, int leavingRow = -1)
    {
        stone.basePackage = obj.Int("BasePackage");
        stone.curExp = obj.Int("SaveExp");
        stone.totalLevel = obj.Int("Level");
        stone.itemID = obj.Text("Config");
        stone.itemUID = obj.Text("UniqueID");
        stone.color = obj.Int("ColorLevel");
        stone.TempExtractPakList = obj.Text("TempExtractPakList");
        stone.packageDic = RandomAttributes.Read(obj, leavingRow);
    }

    private void ReadAgain(IGameObject obj, int index, int leavingRow = -1)
    {
        // A change in a slot without a known stone is dropped without an event.
        if (!meridianPosItemDic.TryGetValue(index, out MeridianItem? stone))
            return;
        Read(stone, obj, leavingRow);
        meridianItemChanged.Raise(stone);
    }
}
